/*
 * Drives windows and tables that concern players: gems for visiting a page, a chosen face, another
 * player's profile and the list of achievements. The tests act as a player would, with clicks and
 * changes of focus, and let frames pass before they check windows, the save or the cloud. Those
 * that need a cloud start a CloudFixture first, since CloudGame takes its address.
 */
#include "CloudGame.h"
#include "backend/auth/BackendUser.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "shell/windows/WindowManager.h"
#include "social/achievements/Achievements.h"
#include "social/friends/WJoinPage.h"
#include "social/friends/WProfile.h"

namespace {

std::string TextOf(const char* path) { return World::FindByName(path)->GetBelow<Text>(true)->text; }

}  // namespace

TEST_CASE_FIXTURE(Game, "Who comes back from the game's page gets ten gems, once") {
  Core::Instance()->Init();
  const int& gems = SaveManager::privateData().totalGems;
  // Both visits share one save, so a total of 10 after the second shows that the gift wasn't paid
  // again.
  for (int visit = 0; visit < 2; ++visit) {
    auto* page = Windows().ShowWindow("AllScene/WJoinPage")->Get<WJoinPage>();
    Frames(0.3f);
    page->OnFocus(true);  // without having been there
    page->OnButtonClick("go");
    page->OnFocus(false);
    page->OnFocus(true);
    // Focus that comes twice in a row must not pay twice either.
    page->OnFocus(true);
    Frames(0.5f);
    CHECK(gems == 10);
    CHECK_FALSE(Windows().CurrentActiveWindow());
  }
}

TEST_CASE("A face that was chosen is seen by others") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Windows().ShowWindow("Title/WChangeProfilePicture");
  game.Frames(0.3f);
  World::FindByName("animal7_face")->Get<Button>()->Click();
  World::FindByName("Save")->Get<Button>()->Click();
  game.Frames(0.3f);
  CHECK(game.Read("users/$uid/public/o") == "animal7_face");
}

TEST_CASE("A profile shows what the cloud knows of a player, and closes when nothing comes") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // A player's own id is refused.
  CHECK_FALSE(WProfile::Open({.userId = BackendManager::User()->UserId}));
  REQUIRE(WProfile::Open({.userId = "nobody", .playerName = "Theo <b>"}));
  game.Frames(0.3f);
  CHECK(TextOf("Title") == "Theo <b>");
  game.Frames(10);
  CHECK(Windows().IsWindowCurrentlyActive("WInfo"));
}

TEST_CASE("Achievements have five steps, each with a prize") {
  RunStateBase::ResetAll();
  REQUIRE(Achievements::Instance().Rows().size() == 7);
  for (const AchievementsRow& row : Achievements::Instance().Rows()) {
    CHECK(row.Target.size() == 5);
    CHECK(row.Reward.size() == 5);
  }
  CHECK(Achievements::Instance().GetRow("row5")->TextureName == "Decor Collector");
  CHECK_FALSE(Achievements::Instance().GetRow("row8"));
  // Seven rows counted from 0 end at 6, so 7 finds nothing.
  CHECK_FALSE(Achievements::Instance().GetRow(7));
}
