/*
 * Runs the whole game in a folder of its own and lets a pilot tap, wait and look around the home
 * screen. Where a tap can't bring about a situation, the tests write into the save, the pop-up
 * queue or the managers and often load the home scene again, since much is decided on arrival. The
 * cases cover the order of pop-ups, the buttons and their places at several window sizes, choosing
 * furniture, star boxes, downloaded rooms, races and the booster shop. A wait before a check that
 * something is absent gives it time to appear wrongly.
 */
#include <array>
#include <set>

#include "Folder.h"
#include "Testing.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/ABTestManager.h"
#include "board/GameStatus.h"
#include "economy/lives/LifeManager.h"
#include "economy/offers/BoosterShopManager.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "engine/World.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "pilot/Pilot.h"
#include "services/AdPlaceholder.h"
#include "services/LocalNotificationManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButtons.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/home/LevelStar.h"
#include "vaza/rooms/RoomUtilities.h"

namespace {

// Somebody who knows the story is at home.
struct AtHome {
  AtHome() {
    pilot.PlayGame();
    pilot.Tap("Background");
    pilot.See("Play");
  }
  // Stands in the destructor so that it covers each case built on this fixture; pilot and folder
  // still exist when it runs.
  ~AtHome() { CHECK(World::Faults() == 0); }
  static DecorSceneController& Home() { return *DecorSceneController::Find(); }

  // Declared before the pilot, which is given its path: members are built in this order and
  // destroyed in reverse, so the folder outlasts the game that uses it.
  const Folder folder;
  Pilot pilot{folder.path, folder.path};
};

// Just the pointer is captured, so the text must live until the window opens. The callers pass
// string literals.
void Queue(const char* text) {
  DecorSceneController::popUpActionList->emplace_back(Core::Instance(),
                                                      [text] { Windows().ShowInfo({.message = text}); });
}

}  // namespace

TEST_CASE_FIXTURE(AtHome, "what comes up at home comes one after the other, until a level begins") {
  for (const char* text : {"first", "second", "third"}) Queue(text);
  Core::Instance()->LoadScene(SceneID::DecorScene);
  pilot.See("WInfo", "first");
  pilot.Wait(1);
  // Two texts are still queued, so the round of pop-ups can't count as finished.
  CHECK_FALSE(Home().HasCompleteCheckPopup());
  pilot.SeeGone("WInfo", "second");
  pilot.Tap("WInfo/Positive");
  pilot.See("WInfo", "second");
  // The level starts while the second text is still open; that window has to go, and the third
  // must not follow.
  Home().PlayM3();
  Home().PlayM3();  // a second tap doesn't pay a second life
  pilot.See("Moves");
  pilot.SeeGone("WInfo");
  // One life is paid; a second payment would leave 3.
  CHECK(LifeManager::Instance().CurrentLives() == 4);
  CHECK(DecorSceneController::popUpActionList->empty());
}

TEST_CASE_FIXTURE(AtHome, "when enough has come up at home, the rest waits for the next visit") {
  // Loads home, reads the given texts in order and returns how many entries are left. The queue
  // belongs to the class and not to one scene, which is how the third text lasts until the next
  // visit.
  const auto visit = [&](const std::vector<const char*>& expected) {
    Core::Instance()->LoadScene(SceneID::DecorScene);
    for (const char* text : expected) {
      pilot.See("WInfo", text);
      pilot.Tap("WInfo/Positive");
    }
    pilot.HearNews();
    return DecorSceneController::popUpActionList->size();
  };
  for (const char* text : {"first", "second", "third"}) Queue(text);
  CHECK(visit({"first", "second"}) == 1);
  CHECK(visit({"third"}) == 0);
}

TEST_CASE_FIXTURE(AtHome, "what a slow cloud brings late comes up as soon as nothing else is read") {
  pilot.HearNews();
  Windows().ShowInfo({.message = "opened by the player"});
  Queue("late");
  // Time for the late text to push itself in front of the open window, which it must not do.
  pilot.Wait(1);
  pilot.SeeGone("WInfo", "late");
  pilot.Tap("WInfo/Positive");
  pilot.See("WInfo", "late");
}

TEST_CASE_FIXTURE(AtHome, "whoever chooses furniture or looks at the room isn't interrupted by what comes late") {
  pilot.HearNews();
  // Two ways to be busy at home. Escape ends either, and the text that was held back has to come
  // up then without a reload.
  for (const char* place : {"Sofa Marker", "Observe"}) {
    pilot.Tap(place);
    Queue("late");
    pilot.Wait(2);
    pilot.SeeGone("WInfo");
    pilot.Press("Escape");
    pilot.See("WInfo", "late");
    pilot.Tap("WInfo/Positive");
    // The window must be gone before the next pass, or its tap would meet the old text.
    pilot.SeeGone("WInfo");
  }
}

TEST_CASE_FIXTURE(AtHome, "a click on a reminder leads to what it was about, also when the game was left at home") {
  pilot.HearNews();
  // The second pass makes sure that the first click left nothing behind that would swallow another
  // one.
  for (int click = 0; click < 2; ++click) {
    Notifications().NotificationClickHandler(static_cast<int>(LocalNotificationID::SpinWheel));
    pilot.See("WFortuneWheel");
    Windows().CloseAllWindow();
    pilot.SeeGone("WFortuneWheel");
  }
}

TEST_CASE_FIXTURE(AtHome, "a race's result that comes after enough windows waits for the next visit") {
  pilot.HearNews();
  const auto race = std::make_shared<TournamentData>(
      Tournaments(), TournamentSetting{.endDate = outside->now().AddDays(-1), .id = "race"});
  race->myTournamentData = UserTournamentData{.rank = 7, .room = "r1|Gold"};
  Tournaments().tournamentDataDict["race"] = race;
  Windows().ShowInfo({.message = "the third window"});
  // Counts three windows as read for this visit before the result arrives. Closing the open one
  // must then bring no tournament window.
  HomePopUp::Read(3);
  Tournaments().MyTournamentDataChanged(*race);
  pilot.Tap("WInfo/Positive");
  pilot.Wait(2);
  pilot.SeeGone("WTournament");
}

TEST_CASE_FIXTURE(AtHome, "while the player leaves the room nothing new comes up") {
  bool isAtHome = true;
  Queue("first");
  // Opens nothing, but notes whether a scene was being loaded when its turn came. It refers to a
  // local variable, so it has to run before the test ends; the empty queue at the end shows that
  // it did.
  DecorSceneController::popUpActionList->emplace_back(Core::Instance(),
                                                      [&isAtHome] { isAtHome = !Core::Instance()->isLoadingScene; });
  Core::Instance()->LoadScene(SceneID::DecorScene);
  pilot.See("WInfo", "first");
  // The room is left with the first text still open. If its closing let the queue go on at once,
  // the entry above would run during loading and set isAtHome to false.
  Core::Instance()->LoadScene(SceneID::DecorScene);
  pilot.Wait(3);
  CHECK(DecorSceneController::popUpActionList->empty());
  CHECK(isAtHome);
}

TEST_CASE_FIXTURE(AtHome, "what comes up at home waits for the end of an ad") {
  Queue("news");
  // The ad opens as soon as the scene is there, so it is in place when the queue would begin.
  Core::Instance()->LoadScene(SceneID::DecorScene, {.then = [] { AdPlaceholder::Open(false); }});
  pilot.See("Ad Placeholder");
  pilot.Wait(2);
  // The entry is still queued, so it hasn't opened unseen behind the ad either.
  CHECK(DecorSceneController::popUpActionList->size() == 1);
  pilot.Tap("Ad Placeholder/CloseButton");
  pilot.See("WInfo", "news");
}

TEST_CASE_FIXTURE(AtHome, "who never wanted lessons finds the room open") {
  SaveManager::playerData().skipTutorial = true;
  // Dialogue 0 counts as unseen again, and skipTutorial has to outweigh that.
  SaveManager::privateData().dialogueShowed.at(0) = false;
  Core::Instance()->LoadScene(SceneID::DecorScene);
  pilot.See("Sofa Marker");
}

TEST_CASE_FIXTURE(AtHome, "while a look is chosen, another window size doesn't bring the other pieces' marks back") {
  pilot.Furnish("LIVING_ROOM", 3);
  pilot.Give("2000 money");
  pilot.HearNews();
  pilot.Wait(1);
  pilot.Tap("Coffee_Table Marker");
  pilot.See("Confirm");
  pilot.SeeGone("Rug Marker");
  // The new size lays the screen out anew, and that must not switch on marks that were hidden for
  // the choice.
  pilot.Resize(1300, 900);
  pilot.Wait(1);
  pilot.SeeGone("Rug Marker");
  pilot.Tap("Back");
  // The mark returns once the choice is left, which shows that it was hidden for the choice and
  // not missing altogether.
  pilot.See("Rug Marker");
}

TEST_CASE_FIXTURE(AtHome, "a bought piece appears out of nothing, and stands upright however hastily it is changed") {
  pilot.Tap("Sofa Marker");
  pilot.Tap("Confirm");
  const auto* sofa = World::FindByName("sofa_piece_0")->Get<SpriteRenderer>();
  // Straight after the purchase the piece is less than half visible; a second and a half later it
  // has to be fully there.
  CHECK(sofa->color.a < 0.5f);
  pilot.Wait(1.5);
  CHECK(sofa->color.a == 1);
  pilot.Give("100 money");
  for (const char* look : {"Look 2", "Look 1"}) {
    pilot.Tap("Room/sofa");
    pilot.Tap(look);
    pilot.Poke("Confirm");
    pilot.Wait(2);
    // The piece is scaled while it changes. Whatever the hurried taps interrupted, its height must
    // settle at 1.
    CHECK(sofa->object->LocalScale().y == doctest::Approx(1).epsilon(0.01));
  }
}

TEST_CASE_FIXTURE(AtHome, "a button acts only while nothing is open, and hides when it would open nothing") {
  Home().OnButtonClicked("settings");
  // The settings are already open, so this second click must do nothing.
  Home().OnButtonClicked("star_box");
  CHECK(Windows().IsWindowCurrentlyActive("WSettings"));
  pilot.Tap("WSettings/CloseButton");
  pilot.SeeGone("WSettings");
  pilot.SeeGone("Ranking");
  // With no window open Escape asks whether to leave; with one open it would have closed that
  // instead.
  pilot.Press("Escape");
  pilot.See("WInfo", "Do you want to leave the game?");
}

TEST_CASE_FIXTURE(AtHome,
                  "a window that takes the whole screen sends the buttons away, and they come back by themselves") {
  const auto showsButtons = [] { return Home().rightPanel->IsIn(); };
  Windows().ShowWindow("Decor/WBonus");
  pilot.Wait(1);
  CHECK_FALSE(showsButtons());
  // Opened and closed on top of the bonus window. The buttons must stay away after it, because the
  // bonus still fills the screen.
  Windows().ShowWindow("AllScene/WSettings");
  Windows().CloseActiveWindow();
  pilot.Wait(1);
  CHECK_FALSE(showsButtons());
  Windows().CloseActiveWindow();
  pilot.Wait(1);
  CHECK(showsButtons());
}

TEST_CASE_FIXTURE(AtHome, "a button that opens later shows grey ten levels ahead and tells when") {
  // These are static because the button's functions capture nothing, and because the button lives
  // on after the test.
  static bool isHeld, isOpened;
  static const HomeButton button({.name = "Fair",
                                  .isWanted = [] { return isHeld; },
                                  .tap = [] { isOpened = true; },
                                  .opensAt = 12,
                                  .title = "spin"});
  isHeld = true;
  int& levels = SaveManager::publicData().currentLevelPlayed;
  // Reports whether the button's own action ran. The click goes straight to the controller, so it
  // also tests a button that can't be seen.
  const auto press = [&](int won) {
    levels = won;
    Core::Instance()->LoadScene(SceneID::DecorScene);
    pilot.Wait(3);
    Windows().CloseAllWindow();
    isOpened = false;
    Home().OnButtonClicked("Fair");
    return isOpened;
  };
  // The button opens at 12: one level won is eleven short, and it stays hidden; two are ten short,
  // and it shows in grey.
  CHECK_FALSE(press(1));
  CHECK_FALSE(Home().buttons->Get("Fair")->IsActive());
  CHECK_FALSE(press(2));
  // Twelve levels have to be won first, so the one the player is about to play is 13.
  pilot.See("Tooltip Text", "Unlocks at level 13");
  pilot.See("Tooltip Title Text", "Spin");
  CHECK(press(12));
  // The button stays among the home buttons for the rest of the run; being unwanted keeps it out
  // of other tests.
  isHeld = false;
}

TEST_CASE_FIXTURE(AtHome, "however many buttons stand in a column, each can be tapped, on any screen") {
  static bool isHeld;
  static int taps;
  const auto stall = [](const char* name) {
    return HomeButton({.name = name,
                       .isWanted = [] { return isHeld; },
                       .tap = [] { ++taps; },
                       .label = [] { return HomeButton::Label("Stall"); }});
  };
  static const std::array names{"Stall 1", "Stall 2", "Stall 3", "Stall 4", "Stall 5", "Stall 6"};
  // Nothing reads this array. Making the buttons is what adds them to home, and they must stay
  // alive for that.
  [[maybe_unused]] static const std::array stalls{stall(names[0]), stall(names[1]), stall(names[2]),
                                                  stall(names[3]), stall(names[4]), stall(names[5])};
  isHeld = true;
  taps = 0;
  for (const int width : {1200, 1600, 2000}) {
    pilot.Resize(width, 900);
    Core::Instance()->LoadScene(SceneID::DecorScene);
    pilot.Wait(3);
    const auto shownWith = [](const char* name) {
      // Counts the visible objects in the column where the named button stands.
      return std::ranges::count_if(Home().buttons->Get(name)->Parent()->Children(), &SceneObject::IsActive);
    };
    CHECK(shownWith("Star Box") == 4);  // the sides share them
    CHECK(shownWith("Shop") >= 4);
    // A button that lay under another couldn't be tapped, and its tap would be missing from the
    // total below.
    for (const char* name : names) pilot.Tap(name);
    pilot.Tap("Play");
    pilot.See("WHeadStartBooster");
  }
  // Six stalls on three screens make 18 taps.
  CHECK(taps == 18);
  isHeld = false;
}

TEST_CASE_FIXTURE(AtHome, "the deal for each hundredth level stays open, once") {
  SaveManager::publicData().currentLevelPlayed = 100;
  const WindowManager& windows = Windows();
  // Closes what comes up, until the deal does.
  const auto comesUp = [&] {
    Core::Instance()->LoadScene(SceneID::DecorScene);
    // Escape closes whatever comes before the deal; after twenty rounds without it the search
    // gives up.
    for (int seconds = 0; seconds < 20 && !windows.IsWindowCurrentlyActive("WLuckyDeal1"); ++seconds) {
      pilot.Press("Escape");
      pilot.Wait(1);
    }
    // Two more seconds show that the deal stays, and isn't closed or covered by what follows.
    pilot.Wait(2);
    return windows.IsWindowCurrentlyActive("WLuckyDeal1");
  };
  CHECK(comesUp());
  CHECK_FALSE(comesUp());
}

TEST_CASE_FIXTURE(AtHome, "each star box takes its number of stars, and a full one no more") {
  LevelStar& stars = LevelStar::Instance();
  PrivateData& player = SaveManager::privateData();
  for (const int target : {3, 3, 4, 5, 6, 7, 7, 7}) {
    CHECK(stars.BoxTarget() == target);
    for (int won = 0; won < target; ++won) stars.IncreaseCounter(1);
    CHECK(stars.HasReachedBoxTarget());
    // One star too many. It counts for the player's total but not for the box, and the next box
    // must not begin with it.
    stars.IncreaseCounter(1);
    CHECK(stars.BoxProgress() == target);
    stars.StartNextBox();
  }
  // The targets add up to 42, and each of the eight boxes got one star beyond its target.
  CHECK(player.totalStars == 42 + 8);

  // A bonus star comes on top, unless the box is full by then.
  player.boxTargetLevel = 0;
  stars.shouldEarnBonusStar = true;
  stars.IncreaseCounter(1);
  CHECK(stars.BoxProgress() == 2);
  stars.shouldEarnBonusStar = true;
  // The box of three holds 2. This star fills it, so the bonus star finds no room and the progress
  // stays at 3.
  stars.IncreaseCounter(1);
  CHECK(stars.BoxProgress() == 3);
}

// The wall opens later than the sofa.
TEST_CASE_FIXTURE(AtHome, "a tap on furniture that can't be chosen yet leads home, not into an empty room") {
  const auto category = [](const char* name) { return DecorData::Instance().CategoryIndexOf(0, name); };
  const auto isHomeBack = [&] {
    // The panels slide, so they get a second to arrive before their places are read.
    pilot.Wait(1);
    return Home().topPanel->IsIn() && Home().bottomPanel->IsIn() && !Home().decorShopManager->backPanel->IsIn();
  };
  Home().decorController->OnDecorItemTouch(category("Sofa"));
  pilot.Wait(1);
  REQUIRE(Home().decorShopManager->decorShopPanel->IsActive());
  REQUIRE_FALSE(Home().topPanel->IsIn());
  // The choice of the sofa is open, with home's panels away. The wall can't be chosen, so the shop
  // must close and the panels return.
  Home().decorController->OnDecorItemTouch(category("Wall"));
  CHECK_FALSE(Home().decorShopManager->decorShopPanel->IsActive());
  CHECK(isHomeBack());

  // The same from the second state in which the panels are away, looking at the room.
  Home().OnButtonClicked("observe");
  pilot.Wait(2);
  REQUIRE_FALSE(Home().topPanel->IsIn());
  Home().decorController->OnDecorItemTouch(category("Wall"));
  CHECK(isHomeBack());

  Home().OnButtonClicked("sketch");
  pilot.Wait(1);
  // One Escape closes the sketch, and the question about leaving the game must not come up in its
  // place.
  pilot.Press("Escape");
  CHECK_FALSE(Windows().CurrentActiveWindow());
}

// Each with all buttons that a player may have there at once.
TEST_CASE_FIXTURE(AtHome, "buttons hide no mark of a piece of furniture and little of its outline, on any screen") {
  const auto boxOf = [](const SceneObject& object) {
    // Buttons are measured in canvas units and furniture in world units. This helper and the next
    // bring both to screen coordinates, so that their boxes can be compared.
    return Box::Around(object.Position() * Camera::canvasUnits, object.Rect()->Size());
  };
  const auto onScreen = [](const std::string& place, Vector2 size) {
    return Box::Around(Camera::Main()->ToScreen(Utilities::ToVector2(place)), size);
  };
  // In the own room, where that programme is held, for newcomers.
  const std::set<std::string_view> elsewhere{"Furniture", "Submit", "Loyalty", "Special Offer", "Mini Tournament"};
  const auto& buttons = *Home().buttons;
  for (const auto& [width, height] : {std::pair(1600, 900), {1200, 900}, {2000, 900}}) {
    pilot.Resize(width, height);
    pilot.Wait(1.1f);
    // Switches on all buttons that can stand in this room together, whatever the save says, to
    // test the most crowded screen.
    for (const HomeButton::Looks& looks : HomeButton::All())
      buttons.Get(looks.name)->SetActive(!elsewhere.contains(looks.name));
    pilot.Wait(0.02f);  // they move into their places
    for (const auto& [room, rows] : DecorData::Instance().Data)
      for (const DecorDataRow& row : rows) {
        // A piece without an outline is stood in for by a single point at its icon, which is
        // either hidden or not.
        const Vector2 size = row.LinePosition.empty() ? Vector2{1, 1} : Sprite::Find(row.LineSprite(0))->size;
        const Box mark = onScreen(row.IconPosition, {110, 110}),
                  outline = onScreen(row.LinePosition.empty() ? row.IconPosition : row.LinePosition[0], size);
        float hidden = 0;
        for (const HomeButton::Looks& looks : HomeButton::All())
          if (const SceneObject* button = buttons.Get(looks.name); button->IsActive()) {
            const Box box = boxOf(*button);
            INFO(row.Category, " behind ", looks.name, " at ", width);
            // The mark may not be touched at all, while the outline below may be covered in part.
            CHECK_FALSE(mark.Overlaps(box));
            if (!outline.Overlaps(box)) continue;
            // The covered share is the product of both sides' shares: a cut of 50 by 40 from an
            // outline of 200 by 100 hides 0.25 * 0.4 = 0.1. The buttons' shares add up, and
            // together they must stay under a third.
            const Vector2 part = outline.Cut(box).Size() / size;
            hidden += part.x * part.y;
          }
        INFO(row.Category, " at ", width);
        CHECK(hidden < 1 / 3.f);
      }
  }
}

TEST_CASE_FIXTURE(AtHome, "the roll of a room's plan and the garden before a level are as wide as the widest screen") {
  pilot.Resize(3200, 900);
  const auto coversWidth = [](const SceneObject& part) {
    // One pixel is allowed for rounding.
    return Camera::OnScreen(part).Size().x > Screen::Size().x - 1;
  };
  pilot.Furnish("LIVING_ROOM", 17);
  pilot.Open("transformation");
  pilot.Tap("Layer");
  CHECK(coversWidth(*pilot.See("Sketch/Roll")));
  pilot.Restart();
  pilot.Tap("Background");
  pilot.Tap("Play");
  pilot.Tap("WHeadStartBooster/Play");
  CHECK(coversWidth(*pilot.See("Garden/Picture")));
}

TEST_CASE_FIXTURE(AtHome, "a star box counts as opened once its prizes are taken") {
  int opened = 0;
  GameStatus::Instance().OnGameStatusAdd.Add(Core::Instance(), [&opened](Status status, int count) {
    if (status == Status::open_starbox) opened += count;
  });
  // Three stars fill the first box, so the button has something to open.
  LevelStar::Instance().IncreaseCounter(3);
  Home().OnButtonClicked("star_box");
  pilot.See("WOpenStarBox");
  pilot.Press("Escape");
  pilot.SeeGone("WOpenStarBox");
  // Closed with Escape the box keeps its prizes, so it isn't counted and can be opened again.
  CHECK(opened == 0);
  Home().OnButtonClicked("star_box");
  pilot.Tap("WOpenStarBox/Collect");
  pilot.SeeGone("WOpenStarBox");
  CHECK(opened == 1);
  CHECK(LevelStar::Instance().BoxTarget() == 3);
  // The second box takes three stars like the first, so it is the progress of 0 that shows that a
  // new one has begun.
  CHECK(LevelStar::Instance().BoxProgress() == 0);
}

TEST_CASE_FIXTURE(AtHome, "a downloaded room shows with its own pictures; when they are lost, the first one does") {
  constexpr int room = 3;
  int& current = SaveManager::publicData().currentRoom;
  const auto comeHome = [&] {
    current = room;
    Core::Instance()->LoadScene(SceneID::DecorScene);
    pilot.Wait(3);
  };
  comeHome();
  // Nothing is known of room 3 yet, so the game goes back to the first room and writes that into
  // the save.
  CHECK(current == 0);

  PrivateData& player = SaveManager::privateData();
  // The save has to know the room before it can be shown: each list is made long enough, and the
  // new room takes over the state of room 0.
  for (auto* list : {&player.decorItemLevel, &player.decorItemBought, &player.decorItemUnlocked}) {
    list->resize(room + 1);
    list->at(room) = list->at(0);
  }
  player.decorCategoryUnlocked.resize(room + 1, player.decorCategoryUnlocked.at(0));
  DecorData::Instance().Data[room] = DecorData::Instance().Rows(0);
  // The place and the hash noted here together form the key of the kept package below. If either
  // differed, the package wouldn't be found for this room.
  Preferences::SetText("decor_3", "somewhere");
  Preferences::SetText("decor_hash_3", "1");
  AssetBundleManager::Instance()->kept[{"somewhere", "1"}] = {"decor_3", {}, {Sprite::Find("sofa_1")}};
  comeHome();
  CHECK(current == room);
  CHECK(Home().decorSceneAtlas.contains("sofa_1"));
}

TEST_CASE_FIXTURE(AtHome, "instead of a damaged room the first one is home, with its own comfort") {
  pilot.Furnish("LIVING_ROOM", 1);
  int& current = SaveManager::publicData().currentRoom;
  current = 3;
  // The room has its table, so it is the damaged file that makes it unusable.
  DecorData::Instance().Data[current] = DecorData::Instance().Rows(0);
  const std::string hash(32, 'a');
  // The cached file bears the hash as its name, so it is taken for the room's package, but its
  // content is none.
  Files::Write(Files::Cache() + "/bundles/" + hash, "damaged");
  // Nothing is meant to answer at this place, so a new download can't replace the damaged file.
  Preferences::SetText("decor_3", "http://127.0.0.1:1/decor_3");
  Preferences::SetText("decor_hash_3", hash);
  Core::Instance()->LoadScene(SceneID::DecorScene);
  pilot.Wait(3);
  // The figures belong to the living room with its one piece, not to the room that couldn't be
  // shown.
  pilot.See("Comfort", "1 / 2");
  CHECK(current == 0);
  CHECK(Utilities::GetRoomArt(3) == Utilities::RoomArt::Absent);
}

TEST_CASE_FIXTURE(AtHome, "a variant points at the button of a newcomer's first race, until it is tapped") {
  Core& core = *Core::Instance();
  const auto race =
      std::make_shared<TournamentData>(Tournaments(), TournamentSetting{.startDate = outside->now().AddDays(-1),
                                                                        .closeDate = outside->now().AddDays(1),
                                                                        .endDate = outside->now().AddDays(1),
                                                                        .id = "mini_tournament_1",
                                                                        .requiredFBLogin = true});
  // Empty data is enough to make the player a member of the race.
  race->myTournamentData.emplace();
  Tournaments().tournamentDataDict[race->settings.id] = race;
  SaveManager::publicData().currentLevelPlayed = 12;
  pilot.See("Mini Tournament");
  pilot.Wait(2);
  // Without the variant the button is there, but nothing points at it.
  CHECK_FALSE(World::FindByName("TournamentHint"));

  core.abTestManager = std::make_unique<ABTestManager>();
  ABTests().SetValue(Constants::AB_MINI_TOURNAMENT_TUTORIAL, "1");
  pilot.See("TournamentHint");
  // Showing the hint doesn't mark it as done; it takes the tap to send it away for good.
  CHECK_FALSE(SaveManager::privateData().firstTimeUnlockMiniTournament);
  pilot.Tap("Mini Tournament");
  pilot.SeeGone("TournamentHint");
  pilot.Wait(2);
  CHECK_FALSE(World::FindByName("TournamentHint"));
}

TEST_CASE_FIXTURE(AtHome, "home waits no longer for the result of a race whose player has left") {
  auto race = std::make_shared<TournamentData>(
      Tournaments(), TournamentSetting{.endDate = outside->now().AddDays(1), .id = "tournament_20260302"});
  race->myTournamentData = UserTournamentData{.room = "r1|Gold"};
  Tournaments().tournamentDataDict[race->settings.id] = race;
  Tournaments().MyTournamentDataChanged(*race);
  pilot.Wait(1);
  // The test gives up its own share here and keeps a weak one, which tells whether anybody else
  // still holds the race.
  const std::weak_ptr<TournamentData> left = std::exchange(race, nullptr);
  REQUIRE_FALSE(left.expired());
  // Renewing the managers drops their races. Were home still waiting for this one's result, it
  // would keep the race alive and the last check would fail.
  Core::Instance()->ReAddAllInternetRequiredManagers();
  pilot.Wait(1);
  CHECK(left.expired());
}

namespace {

// On a Friday the booster shop stands beside the window before a level.
struct BesideBoosterShop : AtHome {
  BesideBoosterShop() {
    // The date comes first, because the weekday decides whether the shop stands beside the window.
    Clock::SetUtcNow(DateTime(2026, 3, 6, 12));
    pilot.ReachLevel(40);
    pilot.HearNews();
    pilot.Tap("Play");
    pilot.See("WHeadStartBooster");
    pilot.Wait(1);
    // The cases need the shop to have slid in fully before they begin.
    REQUIRE_FALSE(BoosterShop().tweenedout);
  }
};

}  // namespace

TEST_CASE_FIXTURE(BesideBoosterShop, "Who plays while the booster shop brings new offers gets into the level") {
  DateTime& change = SaveManager::privateData().boosterShopProgress.resetDate;
  // due is a copy while change refers to the save, so the two differ as soon as the shop sets its
  // next date.
  const DateTime due = change = outside->now().AddSeconds(2);
  // Small steps catch the change within 0.02 seconds, which matters because the next wait is
  // measured from it. 400 steps give up after 8 seconds.
  for (int frames = 400; change == due && frames > 0; --frames) pilot.Wait(0.02f);
  REQUIRE(change != due);
  pilot.Wait(0.92f);  // it slides in anew while the window closes
  // Clicks the button itself, with no step of the pilot in between, so that the click falls into
  // the moment when the shop is moving.
  Windows().CurrentActiveWindow()->FindBelow("Play")->Get<Button>()->Click();
  pilot.Wait(15);
  CHECK(Scenes::ActiveIndex() == SceneID::Match3Scene);
  // Reaching the level isn't enough: a block on input left over from the interrupted slide would
  // make it unplayable.
  CHECK_FALSE(Core::Instance()->BlockInput());
}

TEST_CASE_FIXTURE(BesideBoosterShop, "The booster shop leaves with its window when the game returns to the title") {
  Core::Instance()->ReturnToTitle();
  pilot.Wait(5);
  // No tap has closed the window here, so the return to the title has to send the shop away too.
  CHECK(BoosterShop().tweenedout);
}
