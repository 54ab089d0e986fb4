/*
 * Plays through what surrounds a level's end: giving up, the price of going on, gifts for those
 * who lose, the picking and paying of boosters, and the first picture after a win. One fixture
 * starts the whole game; the tests then write straight into the saved player data, open windows by
 * name and click their buttons. Outcomes are read from that data, the active window or scene, and
 * the report log. Windows and scene changes need frames to run before they can be checked.
 */
#include "GameFixture.h"
#include "backend/config/ABTestManager.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/lives/LifeManager.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Image.h"
#include "engine/Scenes.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/ReportLog.h"
#include "session/LevelKind.h"
#include "session/levelend/EarnedCoins.h"
#include "session/levelend/GivingUp.h"
#include "session/levelend/WFreeMoves.h"
#include "session/levelend/WLevelFailed.h"
#include "session/levelend/WonLevelNews.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/title/StartGame.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"

namespace {

// The references are bound before the constructor's body runs, so StartGame and Init have to fill
// the same objects, not replace them. record is taken from player and must stay declared below it.
// The booster counts are zeroed last, which leaves a test just the boosters it gives itself.
struct Player : Game {
  Player() {
    StartGame();
    Core::Instance()->Init();
    Frames(0.1f);
    record.currentAmulet.assign(7, 0);
  }
  bool IsOpen(const char* window) const { return Windows().IsWindowCurrentlyActive(window); }
  SceneObject* Open(const char* window) {
    Windows().CloseAllWindow();
    SceneObject* opened = Windows().ShowWindow(window);
    Frames(0.3f);
    return opened;
  }

  PlayerData& player = SaveManager::playerData();
  PrivateData& record = player.privateData;
  LevelData& level = *LevelData::Instance();
};

}  // namespace

TEST_CASE_FIXTURE(Player, "Going on costs more each time, and half as much again where that is tried out") {
  // The second list is one and a half times the first: 28 becomes 42, and 80 becomes 120.
  const std::vector<int> costs{28, 38, 58, 80}, tried{42, 57, 87, 120};
  const auto ask = [] {
    std::vector<int> asked;
    for (int tier = 0; tier < 4; ++tier) asked.push_back(WLevelFailed::GetCost(tier));
    return asked;
  };
  CHECK(ask() == costs);
  ABTests().SetValue("level_fail_gem_cost", "1");
  CHECK(ask() == tried);
}

TEST_CASE_FIXTURE(Player,
                  "Who gives up is offered another try, every third time with a booster, and goes home without lives") {
  GivingUp::Confirm(false);
  CHECK(IsOpen("WRetryLevel"));
  CHECK(record.oneShotFailed);
  record.oneShotFailed = false;
  GivingUp::Confirm(true);
  CHECK_FALSE(record.oneShotFailed);
  record.currentAmulet[4] = 1;
  player.publicData.currentLevelPlayed = 28;
  // This is the third loss, as the call with true counted too. The one booster owned is at index
  // 4, and the offer puts it among the used ones without a tap.
  GivingUp::Confirm(false);
  CHECK(IsOpen("WUseBoosterOffer"));
  CHECK(level.usedBoosterID.size() == 1);
  CHECK(level.currentLevelFailCount == 3);
  CHECK(player.consecutiveFailCount == 3);
  player.publicData.currentLevelPlayed = 14;
  CHECK_FALSE(level.CheckUseBoosterOffer());  // it is still locked

  LifeManager::Instance().ReducesLives(LifeManager::MaxLives);
  GivingUp::Confirm(false);
  Frames(3);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
  CHECK(IsOpen("WMoreLives"));
}

TEST_CASE_FIXTURE(Player, "Endless lives may end before the next try: then it costs nothing, and lives are offered") {
  player.publicData.currentLevelPlayed = 20;
  record.currentAmulet[4] = 2;
  // The lives have to go before the endless minute is added, since ReducesLives takes nothing
  // while lives are endless.
  LifeManager::Instance().ReducesLives(LifeManager::MaxLives);
  LifeManager::Instance().AddInfiniteLife(1);
  GivingUp::Confirm(false);
  REQUIRE(IsOpen("WRetryLevel"));
  SceneObject* window = Windows().CurrentActiveWindow();
  Frames(0.3f);
  window->FindBelow("Booster Double Drill")->Get<Button>()->Click();
  // No frames run between this jump and the tap on Play, so the open window gets no update that
  // could tell it the endless minute is over.
  Clock::SetUtcNow(Clock::UtcNow().AddMinutes(2));
  window->Find("Play")->Get<Button>()->Click();
  Frames(3);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
  CHECK(IsOpen("WMoreLives"));
  CHECK(record.currentAmulet[4] == 2);
}

TEST_CASE_FIXTURE(Player, "The film brings more to those who lost often") {
  struct Case {
    int failures;
    std::vector<std::string> gifts;
  };
  // The names are compared in the order of the children. At seven losses the list grows no longer;
  // "Five Moves" takes the place of "Two Moves".
  const Case cases[] = {{0, {"Two Moves"}},
                        {2, {"Two Moves", "Plus 1", "Drill"}},
                        {4, {"Two Moves", "Plus 1", "Drill", "Plus 2", "Battery"}},
                        {7, {"Five Moves", "Plus 1", "Drill", "Plus 2", "Battery"}}};
  for (const Case& test : cases) {
    CAPTURE(test.failures);
    player.consecutiveFailCount = test.failures;
    std::vector<std::string> shown;
    for (const SceneObject* gift : Open("Game/WFreeMoves")->Find("Gifts")->Children())
      if (gift->IsActive()) shown.push_back(gift->name);
    CHECK(shown == test.gifts);
  }
}

TEST_CASE_FIXTURE(Player, "Boosters are picked before a level, and only the picked ones are paid, once") {
  player.publicData.currentLevelPlayed = 21;  // batteries are locked
  // Index 4 is the drill, which goes from 2 to 1 below. The bomb is used too but keeps its count,
  // being free until its end date, and the three at index 6 stay because the battery can't be
  // picked.
  record.currentAmulet = {0, 0, 0, 0, 2, 1, 3};
  record.infiniteBombEndDate = Clock::UtcNow().AddMinutes(10);
  SceneObject* window = Open("Decor/WHeadStartBooster");
  const auto item = [&](const std::string& name) { return window->FindBelow("Booster Double " + name); };
  const auto shows = [&](const char* name, const char* part) { return item(name)->Find(part)->IsActive(); };
  const auto tap = [&](const char* name) { item(name)->Get<Button>()->Click(); };
  CHECK(shows("Drill", "Count BG"));
  CHECK(shows("Bomb", "Picked"));
  CHECK(shows("Battery", "Locked Icon"));
  tap("Drill");
  tap("Bomb");  // stays: it is free
  tap("Battery");
  CHECK(shows("Drill", "Picked"));
  CHECK(shows("Bomb", "Picked"));
  CHECK_FALSE(shows("Battery", "Picked"));
  tap("Drill");
  CHECK_FALSE(shows("Drill", "Picked"));
  tap("Drill");

  Button* play = window->Find("Play")->Get<Button>();
  play->Click();
  // The second click comes before any frame has run, when the window is still there. It must
  // neither take another drill nor send a second report.
  play->Click();
  Frames(0.3f);
  CHECK(record.currentAmulet == std::vector{0, 0, 0, 0, 1, 1, 3});
  CHECK(level.usedBoosterID.size() == 2);
  CHECK(level.GetLevelSpendingData(LevelSpendingType::HeadStartBooster) == 2);
  CHECK(ReportLog::Count("analytics", "Use Headstart Boosters") == 1);
}

TEST_CASE_FIXTURE(Player, "A level is paid at once, and when it can't be played all of it comes back at once") {
  record.currentAmulet[4] = 2;
  record.lives = 5;
  SaveManager::SaveGame();
  // What each save finds on the disk is what the next start would.
  outside->canSave = [] {
    // Life, booster and hasBegunLevel have to reach the disk together: 4 lives and 1 drill with
    // the flag, 5 and 2 without it. A save between two of these steps would fail here.
    const auto saved = SaveManager::LoadGame();
    CHECK(saved->privateData.lives == (saved->hasBegunLevel ? 4 : 5));
    CHECK(saved->privateData.currentAmulet[4] == (saved->hasBegunLevel ? 1 : 2));
    return true;
  };
  level.usedBoosterID = level.ownBoosters = {*BoosterData::Find("Double_Drill")};
  LevelKind::Begin();
  Frames(0.1f);
  CHECK(record.currentAmulet[4] == 1);
  LevelKind::Undo();
  Frames(0.1f);
  // The check looks at the file as it was before the save, so one more save is needed to look at
  // what Undo wrote.
  SaveManager::SaveGame();
  CHECK(record.currentAmulet[4] == 2);
  CHECK(record.lives == 5);
  CHECK(level.usedBoosterID.empty());
}

TEST_CASE_FIXTURE(Player, "Who plays before the window has opened hears no lesson about its buttons in the level") {
  player.publicData.currentLevelPlayed = 21;
  DialogueManager& dialogues = Dialogues();
  Open("Decor/WHeadStartBooster");
  REQUIRE(dialogues.IsShowing());
  dialogues.EndDialogue();
  Frames(1);
  // With this cleared the lesson is due again. ShowWindow is called directly because Open would
  // wait 0.3, and by then the lesson is showing, as the first half proves.
  record.dialogueShowed.clear();
  SceneObject* window = Windows().ShowWindow("Decor/WHeadStartBooster");
  Frames(0.1f);
  window->Find("Play")->Get<Button>()->Click();
  Frames(1);
  CHECK_FALSE(dialogues.IsShowing());
}

TEST_CASE_FIXTURE(Player, "Without one left it is sold; what is free no longer is dropped") {
  player.publicData.currentLevelPlayed = 30;
  record.infiniteBombEndDate = Clock::UtcNow().AddMinutes(1);
  SceneObject* window = Open("Decor/WHeadStartBooster");
  SceneObject* bomb = window->FindBelow("Booster Double Bomb");
  CHECK(bomb->Find("Picked")->IsActive());
  Clock::SetUtcNow(Clock::UtcNow().AddMinutes(2));
  // The free time has run out and the fixture left no bombs, so the pick is dropped and the next
  // tap leads to the shop.
  Frames(1.2f);
  CHECK_FALSE(bomb->Find("Picked")->IsActive());
  bomb->Get<Button>()->Click();
  CHECK(IsOpen("WBuyBoosters"));
  CHECK_FALSE(bomb->Find("Picked")->IsActive());
}

TEST_CASE_FIXTURE(Player, "The first picture after a won level shows the client, the stars and the coins") {
  SessionInfo::current = std::make_shared<SessionInfo>();
  SceneObject* result = Templates::Make("Level/End")->FindBelow("Result");
  // No frames follow, so stars, client and coins must be filled in by the activation itself. A
  // client without a picture has to be hidden.
  result->SetActive(true);
  const auto* news = result->Get<WonLevelNews>();
  CHECK(news->starBox->text != "");
  CHECK((news->client->sprite || !news->client->object->IsActive()));
  CHECK(result->GetBelow<EarnedCoins>(true)->text->text == "55");
}
