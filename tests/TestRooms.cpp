/*
 * Plays the game from the outside: a Pilot taps, drags and waits, and looks for objects by their
 * names. Resident applies the settings, starts the game and comes home; Voter adds the level and
 * the news that the contest needs. Failures of the network are put in through HttpClient::trouble,
 * which stays in force until it's replaced. Tests about something that ends start the clock a few
 * minutes before midnight and wait until it has passed.
 */
#include "Folder.h"
#include "Testing.h"
#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/DataBundles.h"
#include "backend/bundles/StoredBundle.h"
#include "backend/http/HttpClient.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/SpriteRenderer.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/VotingService.h"
#include "pilot/Pilot.h"
#include "services/ReportLog.h"
#include "shell/windows/WLoading.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/home/HomeButton.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// Somebody at home, with a cloud of their own.
struct Resident {
  // The settings have to be in place before PlayGame starts the game. An empty date leaves the
  // clock alone; otherwise it's turned while the game runs, before the player comes home.
  explicit Resident(const std::string& news = "more rooms", const char* date = "") {
    pilot.pictures = Pilot::Pictures::None;
    for (const std::string& setting :
         {std::string("cloud.address=own"), std::string("ads.ready=off"), "home.only=" + news})
      Setup::TakeArgument(setting);
    pilot.PlayGame();
    if (*date) pilot.TurnClock(date);
    ComeHome();
  }
  void ComeHome() {
    pilot.Tap("Background");
    pilot.See("Play");
  }
  // What isn't in the game yet is offered from then on.
  void ReachDownloads() {
    // Ends at home again, so a caller can tap there at once.
    pilot.ReachLevel(60);
    pilot.Download();
    ComeHome();
  }
  // The next one has to be downloaded.
  void FinishRooms() {
    // With these three furnished completely, the next room is number 3, the "Client Item 3" of the
    // tests.
    for (const char* room : {"LIVING_ROOM", "BEDROOM", "DINING_ROOM"}) pilot.Furnish(room, 100);
    ReachDownloads();
  }
  // Requests to such an address don't arrive.
  void Lose(const char* part) {
    *HttpClient::trouble = [part](const HttpRequest& request) {
      // The address only has to contain the part. The handler keeps the bare pointer, so the text
      // must live as long as the handler does, as a literal does.
      return HttpClient::Trouble{.isLost = request.address.find(part) != std::string::npos};
    };
  }
  // In the list of rooms, once the catalogue of furniture is there.
  void FindOwnCard() {
    // The first tap on the card's button doesn't enter yet; it brings the button to read "Enter".
    // A test that wants to go in taps it once more.
    pilot.Furnish("LIVING_ROOM", 100);
    pilot.Tap("Rooms");
    pilot.Tap("Free Decor");
    pilot.Tap("Client Item 0/Seasonal/Enter");
    pilot.See("Client Item 0/Seasonal/Enter", "Enter");
    pilot.Wait(1);
  }
  void FindContestCard() {
    FindOwnCard();
    // Pulls the second card to the place of the first, so that it can be tapped.
    pilot.Drag("Client Item 1", "Client Item 0");
    pilot.Wait(1);
  }

  // The order of these three matters: the pilot is built last, from the folder's path, and goes
  // first, while the folder and the settings still exist.
  const Setup::Scope settings;
  const Folder folder;
  Pilot pilot{folder.path, folder.path};
};

}  // namespace

TEST_CASE("A room without a story asks for no attention, and one that is only announced stands last in the list") {
  Resident player;
  Pilot& pilot = player.pilot;
  player.FinishRooms();
  pilot.See("Rooms/Badge");
  // Only this flag and the announced row change between the two looks at the badge, and the row
  // mustn't bring the badge back.
  DialogueEventData::Instance().AvailableDialogueRoom["room_3"] = false;
  ClientRoomDataRow row;
  // The index becomes part of the card's name, hence "Client Item -1" below.
  row.RoomIdx = -1;
  row.ClientSprite = "vadiz_happy_pose";
  ClientRoomData::Instance().Merge({row});
  // The data was changed behind the buttons' back, so they are told to look again.
  HomeButton::RefreshAll();
  pilot.SeeGone("Rooms/Badge");
  pilot.Tap("Rooms");
  pilot.Wait(1);
  // The last card is reached by way of the one before it.
  pilot.Tap("Client Item 3");
  pilot.Wait(1);
  pilot.Tap("Client Item -1");
  pilot.See("Client Item -1", "Coming soon");
}

TEST_CASE("A contest for a newer game asks for an update") {
  Resident player("contest, more rooms", "2027-03-03T12:00:00");
  Pilot& pilot = player.pilot;
  pilot.Furnish("LIVING_ROOM", 100);
  pilot.See("Contest");
  // The service hands out its setting as const. No game here is as new as 99.0.0, so the contest
  // demands a newer one.
  const_cast<VotingSetting*>(VotingService::Instance()->Visible())->androidVersion = "99.0.0";
  VotingService::Instance()->PrepareRoom();
  player.FindContestCard();
  pilot.Tap("Client Item 1/Seasonal/Enter");
  pilot.See("WUpdateApp");
  pilot.Tap("WUpdateApp/CloseButton");
  pilot.SeeGone("WUpdateApp");
  // This name is seen inside the contest's room, so its absence shows that the player wasn't let
  // in.
  CHECK_FALSE(World::FindByName("Contest Name"));
}

TEST_CASE("What is new of the own room comes unasked at the start, and the player is asked only if it doesn't") {
  Resident player;
  Pilot& pilot = player.pilot;
  player.FindOwnCard();
  pilot.Tap("Client Item 0/Seasonal/Enter");
  pilot.See("Furniture");
  // One entry, though the button was tapped twice: the tap in FindOwnCard didn't go in.
  CHECK(ReportLog::Count("analytics", "Enter ZurozAviv Room") == 1);
  // The first pass has a working network and expects the room without a question; the second loses
  // the requests and expects the window.
  for (const bool isLost : {false, true}) {
    // Marks the data as not downloaded. It has to be saved before the restart, or the restarted
    // game wouldn't find the change.
    SaveManager::playerData().freeDecorDownloadIdDict["1-2_data"] = false;
    SaveManager::SaveGame();
    pilot.Restart();
    if (isLost) player.Lose("1-2_data");
    pilot.Tap("Background");
    if (isLost) {
      pilot.See("WDownloadDecor/Download");
      *HttpClient::trouble = {};
      // The trouble was lifted just before, so this try gets through.
      pilot.Tap("WDownloadDecor/Download");
    }
    pilot.See("Furniture");
  }
}

TEST_CASE("A client's room of which there is a newer one is updated unasked at the start") {
  Resident player;
  Pilot& pilot = player.pilot;
  player.FinishRooms();
  pilot.Tap("Rooms");
  pilot.Tap("Client Item 3");
  pilot.Tap("Client Item 3/Regular/Enter");
  pilot.See("Client Item 3/Regular/Enter", "Enter");
  pilot.Tap("Client Item 3/Regular/Enter");
  pilot.See("AT_Piano Marker");
  pilot.Restart();
  AssetBundleManager& packages = *AssetBundleManager::Instance();
  DataBundles::ReFetchAssetBundleManifest({});
  pilot.Wait(1);
  const StoredBundle art{"decor_3", "decor_hash_3"};
  // Stores the current package a second time as "older" and remembers that one as the kept one.
  // The content is the same; only the hash makes it out of date.
  packages.kept[{art.Address(), "older"}] = *art.OpenKept();
  // Read before Remember changes what is kept, so that the last line can tell whether the update
  // came back to it.
  const std::string newest = art.Hash();
  art.Remember(art.Address(), "older");
  pilot.Tap("Background");
  pilot.See("AT_Piano Marker");
  CHECK(art.Hash() == newest);
}

namespace {

// Resident's constructor runs first, so the clock is turned and the player is at home before the
// level is raised and the news is heard.
struct Voter : Resident {
  explicit Voter(const char* date) : Resident("more rooms, queue", date) {
    pilot.ReachLevel(20);
    pilot.Wait(2);
    pilot.HearNews();
  }
  // The designs are there.
  void Begin() {
    pilot.Tap("Contest");
    pilot.See("WVotingDecision");
    pilot.Wait(2);
  }
  void Vote(int times) {
    for (; times > 0; --times) pilot.Tap("Choose Left");
  }
};

}  // namespace

TEST_CASE("While designs are fetched, the player reads what votes earn") {
  Voter player("2027-03-04T12:00:00");
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 1}; };
  player.pilot.Tap("Contest");
  // Each request takes a second, so after 0.7 seconds the loading window is still there to be
  // read.
  player.pilot.Wait(0.7f);
  CHECK(World::Find<WLoading>()->messageText->text.find("For every 5 votes you earn 5 ") != std::string::npos);
}

TEST_CASE("Votes that a midnight overtook bring their gems, and cost none of the new day's") {
  // 23:57:30 and 150 seconds make midnight; the waits before the votes carry the clock past it.
  // Four votes fall on the old day and the fifth completes the set that earns 5 gems.
  Voter player("2027-03-04T23:57:30");
  player.Begin();
  player.Vote(4);
  player.pilot.Wait(150);
  player.Vote(1);
  player.pilot.See("WVotingRewards", "5");
  player.pilot.Tap("WVotingRewards/Ok");
  player.pilot.HearNews();
  // The new day still has its full three, so the set was charged to the day on which it was begun.
  player.pilot.See("Contest", "3 / 3");
  CHECK(ReportLog::Count("analytics", "Claim Voting Reward") == 1);
}

TEST_CASE("Votes that were lost on the way are sent again, also when the contest has closed meanwhile") {
  Voter player("2027-03-05T23:57:30");
  Pilot& pilot = player.pilot;
  player.Begin();
  player.Vote(4);
  pilot.Wait(150);
  // Set only now, so that the designs could still be fetched and just the sending of the votes
  // fails.
  player.Lose("SendVotingDataGP");
  player.Vote(1);
  pilot.See("WInfo", "Your votes didn't arrive. Please try again.");
  pilot.SeeGone("WVotingDecision");
  // Gems are given when the votes have arrived, not when they are cast.
  CHECK(SaveManager::privateData().totalGems == 0);
  *HttpClient::trouble = {};
  pilot.Tap("Positive");
  pilot.See("WVotingRewards", "5");
}

TEST_CASE("Whoever begins to vote when the contest has closed is told so") {
  // The same evening as in the test before, but here no vote falls before midnight, so there is
  // nothing to send again and nothing to earn.
  Voter player("2027-03-05T23:57:30");
  player.Begin();
  player.pilot.Wait(150);
  player.Vote(1);
  player.pilot.See("WInfo", "All votes are counted. See the best designs!");
  player.pilot.SeeGone("WVotingDecision");
  CHECK(SaveManager::privateData().totalGems == 0);
}

TEST_CASE("What ends while the list of rooms is open shows on its cards") {
  SUBCASE("the season") {
    // Two minutes before midnight: the wait of 150 seconds ends the season while the list stays
    // open, and the card has to change from a download to a lock by itself.
    Resident player("more rooms", "2027-01-07T23:58:00");
    Pilot& pilot = player.pilot;
    player.ReachDownloads();
    pilot.HearNews();
    pilot.Tap("Rooms");
    pilot.See("Client Item 12/Enter", "Download");
    pilot.Wait(150);
    pilot.Tap("Client Item 12/Lock");
    pilot.See("Tooltip Text", "This event is over");
  }
  SUBCASE("a contest's phase, or all of it") {
    // Four minutes before midnight, and 240 seconds of waiting. The first date passes into the
    // voting, the second to the end of the contest.
    for (const auto& [date, now] : {std::pair("2027-03-03T23:56:00", "Vote"), {"2027-03-07T23:56:00", "Coming soon"}}) {
      Resident player("more rooms", date);
      player.FindContestCard();
      player.pilot.See("Client Item 1", "Enter");
      player.pilot.Wait(240);
      player.pilot.See("Client Item 1", now);
      player.pilot.SeeGone("Client Item 1", "Enter");
    }
  }
}

TEST_CASE("When designs are closed, nobody buys for them any more, and whoever handed in none gets the hint to vote") {
  Resident player("more rooms, contest hints", "2027-03-03T23:56:00");
  Pilot& pilot = player.pilot;
  pilot.ReachLevel(20);
  pilot.HearNews();
  player.FindContestCard();
  pilot.Tap("Client Item 1/Seasonal/Enter");
  pilot.See("Contest Name");
  const auto hint = [&] { return pilot.See("Tooltip Text")->Get<Text>()->text; };
  CHECK(hint().starts_with("Hand in a design"));
  FreeDecorSaveData& piece = SaveManager::privateData().freeDecorSaveDatas.at(0);
  // Written straight into the save: a piece is placed in the room, but no design is handed in.
  piece.freeDecorRoom = 1;
  piece.hasPlaced = true;
  pilot.Tap("Furniture");
  pilot.See("WFreeDecorShop");
  // Looks each second whether the shop has closed and gives up after 240. The hint is read only
  // then, since it changes with the phase.
  for (int seconds = 240; seconds > 0 && World::FindByName("WFreeDecorShop"); --seconds) pilot.Wait(1);
  CHECK(hint().starts_with("Vote for the best design"));
}

TEST_CASE("The winter room's fire burns in its fireplace, behind what stands before that") {
  Resident player("more rooms", "2026-12-27T12:00:00");
  Pilot& pilot = player.pilot;
  player.ReachDownloads();
  pilot.HearNews();
  pilot.Tap("Rooms");
  pilot.Tap("Seasonal/Enter", "Download");
  pilot.See("Seasonal/Enter", "Enter");
  // The pieces must be there before their order is asked for, as a name that isn't found would be
  // dereferenced.
  pilot.Furnish("WINTER_ROOM", 100);
  // A higher sorting order is drawn later and so in front: fireplace, then fire, then rocking
  // horse.
  const auto order = [](const char* name) { return World::FindByName(name)->Get<SpriteRenderer>()->sortingOrder; };
  CHECK(order("fireplace_piece_0") < order("Fire"));
  CHECK(order("Fire") < order("winter_rocking_horse_piece_0"));
}
