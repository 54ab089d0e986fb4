// One person with two devices that were played apart: what comes and what is asked, whichever game goes on.
#include "Device.h"
#include "Winner.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Clock.h"
#include "engine/Text.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingResult.h"
#include "social/tournaments/TournamentManager.h"

namespace {

// Both devices know the account. Then the tablet plays without a network, and the PC with one.
struct Household {
  // The first opening of both devices gives them the same account and level 12, from which they
  // part later. The question is kept as text, so that a test can tell whether it was asked at all.
  Household() {
    Device::takesCopy = [this](const PlayerParts&, const RecordChoice&) {
      question = World::Find<WInfo>()->txtMessage->text;
      return false;  // "This device"
    };
    for (Device* device : {&pc, &tablet}) {
      Open(*device);
      SaveManager::publicData().currentLevelPlayed = 12;
      SaveManager::SaveGame();
      Close(*device);
    }
  }
  // The callback belongs to all devices and holds a pointer to this household, so it mustn't
  // outlive it.
  ~Household() { Device::takesCopy = nullptr; }
  // Each opening comes ten minutes after the one before, so that the saves of the two devices
  // never bear the same time.
  void Open(Device& device) {
    device.Open();
    Clock::SetUtcNow(now = now.AddMinutes(10));
  }
  // One frame runs before the device is closed, so that what was just played is dealt with first.
  static void Close(Device& device) {
    Game::Frames(1);
    device.Close(false);
  }
  static void WinLevel() {
    ++SaveManager::publicData().currentLevelPlayed;
    Coins().Add(50);
  }
  // Stopping the cloud keeps the tablet's play from it until the next opening. As play is a plain
  // function pointer, the lambdas handed in can't capture anything.
  void PlayTabletApart(void (*play)()) {
    cloud.Stop();
    Open(tablet);
    play();
    Close(tablet);
    cloud.Restart();
  }
  // Goes on with the tablet's game, and comes back when all has ended.
  void ComeBackAfter(int days) {
    Open(tablet);
    CHECK(question != "");
    Close(tablet);
    // The time passes only after the question was answered and the tablet closed, so the prize has
    // to survive a further start.
    now = now.AddDays(days);
    Open(tablet);
  }

  // Declared before the cloud, whose clock reads it, just as the cloud comes before the devices
  // that need its address.
  DateTime now{2027, 3, 2, 12};  // a Tuesday, on which designs are taken
  CloudFixture cloud{[this] { return now.UnixMilliseconds(); }};
  Device pc{cloud.address}, tablet{cloud.address};
  std::string question;
};

// Returns the id of a small race under way, or an empty string if there is none, so callers have
// to check it.
std::string RunningSmallRace() {
  Tournaments().Init({});
  Game::Frames(0.3f);
  for (const auto& [id, race] : Tournaments().tournamentDataDict)
    if (race->settings.IsMini() && race->IsTournamentOnGoing()) return id;
  return "";
}

void WinFurniture() {
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  // The piece has to be known to both catalogues before it can be given, category 1 and variant 10
  // being the "1-10" of the reward.
  catalogue.allData["1-10"] = catalogue.verifiedData["1-10"] = {.CategoryIdx = 1, .VariantIdx = 10};
  CHECK(catalogue.AddFreeDecorItem("free_decor:1 1-10", false).size() == 1);
}

void LookAtContest() {
  VotingService::Instance()->FetchAllVotingSettingsData();
  Game::Frames(0.5f);
}

}  // namespace

TEST_CASE_FIXTURE(Household, "Who goes on with the tablet's game still gets the prize of the race that the PC was in") {
  PlayTabletApart(&WinLevel);
  Open(pc);
  const std::string race = RunningSmallRace();
  REQUIRE(Winner::Join(race) == 200);
  Tournaments().GetTournamentData(race)->LoadMyProgressInThisTournament(false);
  Game::Frames(0.5f);
  CHECK(SaveManager::privateData().miniTournamentJoined == race);
  Winner::Win();
  WinLevel();
  Close(pc);
  ComeBackAfter(8);
  Tournaments().Init({});
  Game::Frames(0.3f);
  // The tablet never joined this race itself. It has to be there once: neither lost with the PC's
  // game nor listed twice.
  CHECK(std::ranges::count(Tournaments().GetAllTournamentData(), Tournaments().GetTournamentData(race)) == 1);
  Close(tablet);
}

TEST_CASE_FIXTURE(Household, "Who goes on with the tablet's game still gets the prize for the PC's design") {
  // The rooms of contests take turns: the tablet's was in an earlier one, whose name may come later.
  const char* earlier = "";
  SUBCASE("The tablet was in no contest") {}
  SUBCASE("The tablet was in an earlier one") { earlier = "greenhouse_2027_8"; }
  // By its last number alone this contest would seem later than one of week 8 or 9; only the year
  // shows that it isn't.
  SUBCASE("The tablet was in one of the year before") { earlier = "beach_2026_52"; }
  // Static because the lambda below can't capture, and set anew since each subcase runs the test
  // from the start.
  static std::string joined;
  joined = earlier;
  PlayTabletApart([] {
    SaveManager::privateData().currentVotingId = joined;
    WinLevel();
  });
  Open(pc);
  LookAtContest();
  Winner::HandInDesign();
  // Set by hand, these two note in the PC's save that it has a design in the contest now on show.
  SaveManager::privateData().currentVotingId = VotingService::Instance()->Visible()->votingId;
  SaveManager::publicData().hasSubmitFreeDecorVoting = true;
  WinLevel();
  Close(pc);
  ComeBackAfter(7);
  LookAtContest();
  // Taken after the contest was looked at and before the claim, so that only the prize can make
  // the difference.
  const double coins = SaveManager::privateData().totalCoins;
  WVotingResult::ClaimLate();  // as home does
  Game::Frames(1);
  CHECK(SaveManager::privateData().totalCoins > coins);
  Close(tablet);
}

TEST_CASE_FIXTURE(Household, "A design for an earlier contest doesn't end the one that is under way") {
  PlayTabletApart([] {
    // Contest 10 is the later one, though as text "attic" comes before the "greenhouse" of the PC.
    SaveManager::privateData().currentVotingId = "attic_2027_10";
    WinLevel();
  });
  Open(pc);
  SaveManager::privateData().currentVotingId = "greenhouse_2027_9";
  SaveManager::publicData().hasSubmitFreeDecorVoting = true;
  WinLevel();
  Close(pc);
  Open(tablet);
  CHECK(question != "");
  CHECK(SaveManager::privateData().currentVotingId == "attic_2027_10");
  // The PC's design was for contest 9. If its mark came over too, the player couldn't hand one in
  // for contest 10.
  CHECK_FALSE(SaveManager::publicData().hasSubmitFreeDecorVoting);
  Close(tablet);
}

TEST_CASE_FIXTURE(Household, "Nobody gives up unasked what was worked for, and nobody is asked for less") {
  struct Case {
    std::string what;
    void (*play)();
    bool isAsked;
  };
  const Case cases[]{{"a Level of the Day", [] { LevelOfTheDay::Instance().CompleteLevel(); }, true},
                     {"furniture that was won", &WinFurniture, false},
                     {"a contest that has ended", [] { FreeDecorData::StoreAllContestDecorItem(); }, false}};
  Open(pc);
  // A piece that stands in a room, so that the end of a contest has something to store in the last
  // case.
  SaveManager::privateData().freeDecorSaveDatas.push_back(
      {.uniqueId = "1-1_0", .categoryIdx = 1, .variantIdx = 1, .freeDecorRoom = 1, .hasPlaced = true});
  Close(pc);
  for (const Case& row : cases) {
    CAPTURE(row.what);
    // Brings the tablet up to date with the PC before the question is cleared, so that only what
    // this row does can raise it again.
    Open(tablet);
    Close(tablet);
    question.clear();
    PlayTabletApart(row.play);
    Open(pc);
    // The PC has to go on as well, otherwise the tablet's game would simply be the newer one and
    // there would be nothing to choose.
    WinLevel();
    Close(pc);
    Open(tablet);
    CHECK((question != "") == row.isAsked);
    Close(tablet);
    // The PC takes over the outcome, so that the next row starts with two equal devices.
    Open(pc);
    Close(pc);
  }
}
