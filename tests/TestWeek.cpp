/*
 * Moves the clock through the days of a week and checks when the events of the game open, count,
 * pay and close: quests, the weekend's trail, the basket of moves and the level of the day. Week
 * sets up a player at level 100, and Trail goes on from there to a Friday with the weekend event
 * running. The events are singletons that look at the clock when they are called, so after each
 * GoTo a test calls what the game would, such as OnHomeVisit or CheckResetCondition. Some tests
 * save and restart the game in between, after which Begin and GoTo must be called again.
 */
#include <array>

#include "GameFixture.h"
#include "board/SessionInfo.h"
#include "developer/CheatMode.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"
#include "events/RemoteEventManager.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/leveloftheday/WLevelOfTheDay.h"
#include "events/movescollector/MovesCollector.h"
#include "events/movescollector/WMovesCollector.h"
#include "events/quests/QuestManagerV2.h"
#include "events/seasonal/SeasonalManager.h"
#include "events/weekend/EventBypass.h"
#include "events/weekend/WOpenEventBox.h"
#include "events/weekend/WeeklyEvent.h"
#include "events/weekend/WeeklyEventWindow.h"
#include "foundation/Outside.h"
#include "foundation/Periods.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "session/FieldAssistant.h"
#include "session/FieldEvents.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/windows/WindowManager.h"

namespace {

using Quest = QuestManagerV2::QuestType;
// Days counted from the fixture's Monday, for GoTo to add. NextMonday is 7; NextFriday needs its
// number because the days between are left out.
enum Day { Monday, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday, NextMonday, NextFriday = 11 };

// A player of level 100 in the first week of March, with the events that the game came with.
struct Week : Game {
  Week() {
    Begin();
    Player().publicData.currentLevelPlayed = 100;
  }
  // Separate from the constructor, so that it can follow a Restart. The level isn't set here,
  // since after a restart it has to come from what was saved.
  static void Begin() {
    Core::Instance()->Init();
    outside->now = Clock::UtcNow;
    // Reads the flag at each call, so a test can change it midway without setting the hook again.
    outside->isServerTimeKnown = [] { return isTimeKnown; };
    RemoteEvents().InitDataFromLocal();
    Season().InitDataFromLocal({});
    GoTo(Monday);
  }
  // Day 0 is Monday, 2 March 2026, and noon unless said otherwise: GoTo(Friday, 23) is 6 March,
  // 23:00.
  static void GoTo(Day day, int hour = 12) { Clock::SetUtcNow(DateTime(2026, 3, 2, hour).AddDays(day)); }
  static PlayerData& Player() { return SaveManager::playerData(); }
  static QuestManagerV2& Quests() { return QuestManagerV2::Instance(); }

  static inline bool isTimeKnown = true;
};

// Its levels are those that the game came with.
struct Trail : Week {
  Trail() {
    isTimeKnown = false;
    GoTo(Friday);
    WeeklyEvent::Instance().OnHomeVisit();
  }
  // The flag is static and outlives the fixture, so it must be set back for the tests that follow.
  ~Trail() { isTimeKnown = true; }
  static const WeeklyEvent::Event& Event() { return *WeeklyEvent::Instance().currentActiveEvent(); }
  static int Tokens() { return EventBypass::Instance().CurrentBypass(); }
  // Plays one level from home to home. The ticket is taken first, as the result is still open
  // then, and a win has to give it back. An event must be active.
  static void Play(bool isWon) {
    EventBypass::Instance().ReduceBypass(1, true);
    isWon ? WeeklyEvent::Instance().CompleteLevel(5) : WeeklyEvent::FailLevel();
    WeeklyEvent::Instance().OnHomeVisit();
  }
};

}  // namespace

TEST_CASE_FIXTURE(Week, "each quest has its days, and shows ten levels before it opens") {
  struct Case {
    Day day;
    int levelsWon;
    Quest quest;
    bool isShown, isOpen;
  };
  constexpr Quest jars = Quest::VivuzuDedidu, cookies = Quest::DivevidUzaziruvu;
  // The jars run on Monday and Tuesday from level 100, the cookies on Wednesday and Thursday from
  // level 50. Each shows ten levels earlier: with 39 there are no cookies, with 40 they show, with
  // 50 they open. On other days no level helps.
  for (const Case& one : {Case{Monday, 89, jars, false, false},
                          {Monday, 90, jars, true, false},
                          {Tuesday, 99, jars, true, false},
                          {Tuesday, 100, jars, true, true},
                          {Wednesday, 100, jars, false, false},
                          {Tuesday, 100, cookies, false, false},
                          {Wednesday, 39, cookies, false, false},
                          {Wednesday, 40, cookies, true, false},
                          {Thursday, 49, cookies, true, false},
                          {Thursday, 50, cookies, true, true},
                          {Friday, 100, cookies, false, false}}) {
    CAPTURE(one.day);
    CAPTURE(one.levelsWon);
    GoTo(one.day);
    Player().publicData.currentLevelPlayed = one.levelsWon;
    CHECK(Quests().IsQuestAvailable(one.quest) == one.isShown);
    CHECK(Quests().IsActive(one.quest) == one.isOpen);
  }
}

TEST_CASE_FIXTURE(Week, "a win leads a step up; a loss costs one jar, but all cookies, and a new week begins anew") {
  // Status 2 stands for a level that isn't won, and a win then sets 1. UpdateStep goes by the last
  // status, so it has to come after both.
  const auto play = [](Quest quest, bool isWon) {
    Quests().UpdateQuestStatus(2);
    if (isWon) Quests().UpdateQuestStatus(1);
    Quests().UpdateStep(quest);
    return Quests().CurrentStep(quest);
  };
  constexpr Quest jars = Quest::VivuzuDedidu, cookies = Quest::DivevidUzaziruvu;
  CHECK(play(jars, false) == 0);
  CHECK(play(jars, true) == 1);
  CHECK(play(jars, true) == 2);
  CHECK(play(jars, false) == 1);
  for (int i = 0; i < 12; ++i) play(jars, true);
  // Twelve wins from step 1 would lead to 13, but the steps end at 10.
  CHECK(Quests().CurrentStep(jars) == 10);
  GoTo(Wednesday);
  CHECK(Quests().CurrentStep(jars) == 0);
  CHECK(play(cookies, true) == 1);
  CHECK(play(cookies, true) == 2);
  // The cookies fall from 2 to 0, where the jars above only fell from 2 to 1.
  CHECK(play(cookies, false) == 0);
  GoTo(NextMonday);
  CHECK(Quests().CurrentStep(jars) == 0);
  CHECK(play(jars, true) == 1);
}

TEST_CASE_FIXTURE(Trail, "a won level gives its ticket back; with the last one lost the trail leads back to the flag") {
  for (int i = 0; i < 5; ++i) Play(true);
  CHECK(Event().CurrentLevel() == 5);
  CHECK(Tokens() == 5);
  // Four of five tickets go and the place on the trail stays. The win after that leads to level 6
  // and keeps the last ticket; losing it leads back to 3.
  for (int i = 0; i < 4; ++i) Play(false);
  CHECK(Event().CurrentLevel() == 5);
  Play(true);
  CHECK(Tokens() == 1);
  Play(false);
  CHECK(Event().CurrentLevel() == 3);
  CHECK(Tokens() == 0);
  // One minute before the tickets return. They come after 150 minutes, and all five at once.
  Clock::SetUtcNow(Clock::UtcNow().AddMinutes(149));
  EventBypass::Instance().UpdateView();
  CHECK(Tokens() == 0);
  Clock::SetUtcNow(Clock::UtcNow().AddMinutes(1));
  EventBypass::Instance().UpdateView();
  CHECK(Tokens() == 5);

  // The next one waits until the chest is open.
  WeeklyEvent::Instance().ClaimReward(false);
  GoTo(NextFriday);
  WeeklyEvent::Instance().OnHomeVisit();
  CHECK(Event().CurrentLevel() == 0);
  // From Friday noon to midnight before Monday, in seconds.
  CHECK(Event().GetEventTimeLeft() == 2.5 * 24 * 3600);
}

TEST_CASE_FIXTURE(Trail, "a chest that stands open when the weekend ends still pays, and the trail closes") {
  while (!Event().IsChestDue()) Play(true);
  const int gems = Player().privateData.totalGems;
  // Read while the event is still running, since the end of the weekend may leave nothing to ask.
  const std::vector<RegularData> prizes = WeeklyEvent::Instance().GetRewardsData(*Event().GetNextReward());
  REQUIRE(prizes.at(0).type == RegularType::Gem);
  SceneObject* trail = Windows().ShowWindow("AllScene/WWeeklyEvent");
  Frames(1);
  const SceneObject* chest = Windows().CurrentActiveWindow();
  // The trail's window has opened the chest's above itself, and both are still open when the
  // weekend ends.
  REQUIRE(chest != trail);
  GoTo(NextMonday);
  WeeklyEvent::Instance().Init();
  // Play on a trail whose weekend is over must start nothing and do no harm to the chest above it.
  trail->Get<WeeklyEventWindow>()->OnButtonClick("play");
  chest->Get<WOpenEventBox>()->OnButtonClick("ok");
  Frames(3);
  CHECK(Player().privateData.totalGems == gems + prizes[0].amount);
  CHECK_FALSE(Windows().CurrentActiveWindow());
}

TEST_CASE_FIXTURE(Trail, "tickets that were won in the week wait for the weekend") {
  GoTo(NextMonday);
  WeeklyEvent::Instance().OnHomeVisit();
  const auto give = [] { Utilities::AddRegular(Utilities::ParseRegular("2 event_bypass"), false); };
  give();
  // With no weekend running the tickets are put aside instead of being added to the event.
  CHECK(Player().privateData.pendingBypass == 2);
  GoTo(NextFriday);
  WeeklyEvent::Instance().OnHomeVisit();
  CHECK(Player().privateData.pendingBypass == 0);
  // Five that each weekend begins with and the two put aside. Tickets may thus exceed five, and
  // those won during the weekend are added at once.
  CHECK(Tokens() == 7);
  give();
  CHECK(Tokens() == 9);
}

TEST_CASE_FIXTURE(Trail, "however often the game is killed, each chest is opened once") {
  std::array<int, 3> opened{};
  std::uint64_t runs = 7;
  // Saves, restarts and comes home again if the draw is 0. It is called after each level and each
  // chest, the moments when a payment could be lost or made twice.
  const auto mayBeKilled = [&] {
    if (Random::Range(0, 3) > 0) return;
    SaveManager::Finish();
    Restart();
    Random::Seed(++runs);  // chance begins anew with each run, and would lead the same way for ever
    Begin();
    GoTo(Friday);
    WeeklyEvent::Instance().OnHomeVisit();
  };
  Random::Seed(runs);
  while (!Event().IsComplete()) {
    Play(Random::Range(0, 3) > 0);
    mayBeKilled();
    for (int visit = 0; visit < 3 && Event().IsChestDue(); ++visit) {
      // GetNextReward points into the event's own list, so the distance from its start is the
      // number of the chest. It has to be taken before ClaimReward, after which the next one is
      // due.
      ++opened.at(static_cast<std::size_t>(Event().GetNextReward() - Event().rewards.data()));
      WeeklyEvent::Instance().ClaimReward(false);
      mayBeKilled();
    }
    // Fills up the tickets instead of waiting for them, so that losses can't hold up the loop.
    if (Tokens() == 0) EventBypass::Instance().RechargeBypass(EventBypass::MaxBypass);
  }
  CHECK(opened == std::array{1, 1, 1});
}

TEST_CASE_FIXTURE(Week, "testers have the weekend on any day, with the levels that the cloud names") {
  isTimeKnown = false;  // its levels are those that the game came with
  WeeklyEvent& weekend = WeeklyEvent::Instance();
  RemoteEvents().remoteEventData->debug = "WE";
  // The name with 3 gives set 3, while the one with 8 and the empty one both give set 2.
  for (const auto& [name, set] : {std::pair("weeklyevent_level_3", 3), {"weeklyevent_level_8", 2}, {"", 2}}) {
    CAPTURE(name);
    RemoteEvents().remoteEventData->weeklySet = name;
    CheatMode::Activate();
    CHECK(weekend.ShouldShowWindow());
    CHECK(weekend.currentActiveEvent()->CurrentLevelSet == set);
  }
  // Without another Activate the next visit home ends the weekend that was opened on Monday.
  GoTo(Tuesday);
  weekend.OnHomeVisit();
  CHECK_FALSE(weekend.isAnyEventAvailable());
  // Week doesn't set this back by itself as Trail does.
  isTimeKnown = true;
}

TEST_CASE_FIXTURE(Week, "on Fridays moves fill the basket up to its last target, and each target pays once") {
  MovesCollector& collector = MovesCollector::Instance();
  CHECK_FALSE(collector.IsOpen());
  GoTo(Friday);
  collector.CheckResetCondition();
  const std::vector<MovesCollector::Target> targets = collector.Targets();
  REQUIRE(targets.size() == 4);
  collector.AddMovesCount(targets[0].moves);
  CHECK(collector.ShouldShowWindow());
  const int coins = static_cast<int>(Utilities::GetRegularOwned(targets[0].rewards.at(0)));
  // The second tap on the same target must pay nothing.
  for (int tap = 0; tap < 2; ++tap) collector.Claim(0, targets[0].rewards);
  CHECK(Utilities::GetRegularOwned(targets[0].rewards[0]) == coins + targets[0].rewards[0].amount);
  CHECK_FALSE(collector.ShouldShowWindow());
  collector.AddMovesCount(10000);
  CHECK(collector.currentMovesCount() == targets.back().moves);
  // The basket closes with the first hour of Saturday, not with the next visit.
  GoTo(Saturday, 0);
  CHECK_FALSE(collector.IsOpen());
  // Marks all targets as claimed without paying anything, so that the next Friday has something to
  // clear.
  for (std::size_t i = 0; i < targets.size(); ++i) collector.Claim(i, {});

  // Who is at home as the next one begins has no visit in between.
  GoTo(NextFriday);
  Player().publicData.currentLevelPlayed = 100;
  SessionInfo::current = std::make_shared<SessionInfo>();
  SessionInfo::current->moveLeftBeforeBonus = 7;
  // No reset was called for this Friday, so the win itself must empty the basket first. Otherwise
  // the 7 moves would come on top of a full one and the old claims would stay.
  Feature::Tell(&Feature::Moments::beforeWinCounts);
  CHECK(collector.currentMovesCount() == 7);
  CHECK_FALSE(collector.IsClaimed(0));
}

TEST_CASE_FIXTURE(Week, "a film for one more try takes none of the new day's") {
  LevelOfTheDay& today = LevelOfTheDay::Instance();
  const auto lose = [&today] {
    today.PlayLevel();
    today.FailLevel();
  };
  GoTo(Tuesday, 23);
  today.Init();
  for (int tries = 0; tries < LevelOfTheDay::TRIES; ++tries) lose();
  today.GiveTries(1);
  // Three tries are lost and one is given back. On Wednesday the count begins at 0 again, and a
  // try given then must not take it below that.
  CHECK(today.GetLevelLoseCount() == 2);
  lose();
  GoTo(Wednesday, 0);
  today.Init();
  today.GiveTries(1);
  CHECK(today.GetLevelLoseCount() == 0);
}

TEST_CASE_FIXTURE(Week, "in midnight's first second yesterday's tries aren't sold any more") {
  GoTo(Tuesday, 23);
  LevelOfTheDay& today = LevelOfTheDay::Instance();
  today.Init();
  for (int tries = 0; tries < LevelOfTheDay::TRIES; ++tries) today.FailLevel();
  Player().privateData.totalGems = 60;
  SceneObject* window = Windows().ShowWindow("Decor/WLevelOfTheDay");
  Frames(0.5f);
  GoTo(Wednesday, 0);
  // The window still shows Tuesday, where all tries were used up and another would cost gems.
  // Nothing has called Init since midnight, so the button has to notice the new day itself.
  window->Get<WLevelOfTheDay>()->OnButtonClick("play");
  CHECK(Player().privateData.totalGems == 60);
  CHECK(today.GetLevelLoseCount() == 0);
  CHECK(Windows().CurrentActiveWindow());
}

TEST_CASE_FIXTURE(Week, "what was reached on Friday and not taken is paid once, when that is over") {
  GoTo(Friday);
  MovesCollector& collector = MovesCollector::Instance();
  collector.AddMovesCount(collector.Targets()[1].moves);
  // Claimed before gems and coins are noted, so only the second target with its 2 gems is still
  // owed. Each SUBCASE runs with this whole beginning afresh.
  collector.Claim(0, collector.Targets()[0].rewards);
  const int gems = Player().privateData.totalGems, coins = Player().privateData.totalCoins;
  SUBCASE("at home") {
    GoTo(Saturday);
    for (int visit = 0; visit < 2; ++visit) Feature::Tell(&Feature::Moments::onHomeVisit);
  }
  SUBCASE("at home, with the moves of a level that began before") {
    // Leaves the basket 7 moves short of the third target, which the level that is still being
    // played will bring.
    collector.AddMovesCount(collector.Targets()[2].moves - collector.currentMovesCount() - 7);
    SceneObject* field = SceneObject::Make("field");
    field->Add<FieldAssistant>()->events = field->Add<FieldEvents>();
    // Told while it is Friday, which is what lets the moves of this level count although it is won
    // on Saturday.
    Feature::Tell(&Feature::Moments::onFieldMade);
    GoTo(Saturday);
    SessionInfo::current = std::make_shared<SessionInfo>();
    SessionInfo::current->moveLeftBeforeBonus = 7;
    Feature::Tell(&Feature::Moments::beforeWinCounts);
    CHECK(Player().privateData.movesCollectorCurrentMovesCount == collector.Targets()[2].moves);
    Feature::Tell(&Feature::Moments::onHomeVisit);
    CHECK(collector.IsClaimed(2));
  }
  SUBCASE("by a win") {
    GoTo(NextFriday);
    // The first win finds last week's basket, pays what is owed from it and begins anew with 1.
    // The second must not pay again.
    for (int win = 0; win < 2; ++win) collector.AddMovesCount(1);
    CHECK(collector.currentMovesCount() == 2);
  }
  CHECK(Player().privateData.totalGems == gems + 2);
  // The coins belong to the first target, which was taken before, so a change here would mean that
  // it was paid twice.
  CHECK(Player().privateData.totalCoins == coins);
}

TEST_CASE_FIXTURE(Week, "who opens the basket before midnight can still claim what it shows, and leave") {
  GoTo(Friday, 23);
  MovesCollector& collector = MovesCollector::Instance();
  collector.AddMovesCount(collector.Targets().front().moves);
  SceneObject* window = Windows().ShowWindow("Decor/WMovesCollector", WMovesCollectorData{});
  Frames(1);
  GoTo(Saturday);
  // Lets the open window live through midnight before anything is pressed. What it shows must stay
  // claimable.
  Frames(1.5f);
  for (Button* button : window->GetAllBelow<Button>())
    if (button->object->name == "Claim Button") button->clicked();
  CHECK(collector.IsClaimed(0));
  window->Get<WMovesCollector>()->OnButtonClick("close");
  Frames(1);
  CHECK_FALSE(Windows().CurrentActiveWindow());
}

TEST_CASE_FIXTURE(Week, "kills and double taps pay no target of the basket twice") {
  GoTo(Friday);
  MovesCollector::Instance().CheckResetCondition();
  const auto owned = [] {
    std::vector<double> amounts;
    for (const MovesCollector::Target& target : MovesCollector::Instance().Targets())
      amounts.push_back(Utilities::GetRegularOwned(target.rewards.at(0)));
    return amounts;
  };
  const std::vector<double> before = owned();
  for (std::uint64_t run = 1; !MovesCollector::Instance().IsAllClaimed(); ++run) {
    // Another seed for each run, since a restart would otherwise repeat the same draws.
    Random::Seed(run);
    MovesCollector& collector = MovesCollector::Instance();
    collector.AddMovesCount(Random::Range(5, 60));
    const std::vector<MovesCollector::Target> targets = collector.Targets();
    // Goes through all targets that have been reached, also those claimed in earlier runs, and
    // taps each twice. So a claim that a restart forgot would be paid again here.
    for (std::size_t i = 0; i < targets.size(); ++i)
      for (int tap = 0; tap < 2 && collector.currentMovesCount() >= targets[i].moves; ++tap)
        collector.Claim(i, targets[i].rewards);
    if (Random::Range(0, 2) > 0) continue;
    SaveManager::Finish();
    Restart();
    Begin();
    GoTo(Friday);
    MovesCollector::Instance().CheckResetCondition();
  }
  // 100 coins, 2 gems, a pair of bombs, 5 gems; each line tells of its kind as a whole.
  const std::vector<double> gained{100, 7, 1, 7};
  for (std::size_t i = 0; i < gained.size(); ++i) {
    CAPTURE(i);
    // Gems are the prize of the second and the fourth target, so both rise by 2 + 5 = 7.
    CHECK(owned()[i] - before[i] == gained[i]);
  }
}

TEST_CASE_FIXTURE(Trail, "a start with a clock that is behind costs no event its progress") {
  // Lies well before the dates used below, so that these are days on which the player could have
  // played.
  Player().publicData.firstDayPlayed = DateTime(2025, 1, 1);
  MovesCollector::Instance().AddMovesCount(100);
  Play(true);
  // Seven days, one for each weekday, five weeks back: from 30 January to 24 January. After each
  // the clock returns to the right Friday. The plus turns Friday into an int, as the list needs
  // one type.
  for (int behind = 35; behind < 42; ++behind)
    for (const int days : {Friday - behind, +Friday}) {
      Clock::SetUtcNow(DateTime(2026, 3, 2, 13).AddDays(days));
      Periods::PutRight();
      WeeklyEvent::Instance().OnHomeVisit();
      MovesCollector::Instance().CheckResetCondition();
    }
  CHECK(Event().CurrentLevel() == 1);
  CHECK(MovesCollector::Instance().currentMovesCount() == 100);
}

TEST_CASE_FIXTURE(Trail, "what was played by a clock a year ahead holds up no event once the clock is put right") {
  MovesCollector& basket = MovesCollector::Instance();
  const auto visitHome = [&](Day day) {
    GoTo(day);
    // Comes before the events are asked, so that they go by dates that have been put right.
    Periods::PutRight();
    WeeklyEvent::Instance().OnHomeVisit();
    basket.CheckResetCondition();
  };
  isTimeKnown = true;
  Player().publicData.firstDayPlayed = DateTime(2026, 1, 1);
  Clock::SetUtcNow(DateTime(2027, 3, 2, 12));  // a Tuesday
  Quests().UpdateQuestStatus(1);
  Quests().UpdateStep(Quest::VivuzuDedidu);
  Clock::SetUtcNow(DateTime(2027, 3, 5, 12));
  // Only while the weekend opens and one level is won, so that the event uses the levels that the
  // game came with. All else here needs a known time.
  isTimeKnown = false;
  WeeklyEvent::Instance().OnHomeVisit();
  Play(true);
  isTimeKnown = true;
  basket.AddMovesCount(1000);
  // Marks the first target without paying, to see that the mark is gone on the real Friday.
  basket.Claim(0, {});
  CHECK(Player().privateData.vivuzuDediduStep == 1);
  CHECK(Event().CurrentLevel() == 1);
  CHECK(basket.IsClaimed(0));

  visitHome(Monday);  // that clock might be behind
  visitHome(Tuesday);
  Quests().UpdateStep(Quest::VivuzuDedidu);
  CHECK(Quests().CurrentStep(Quest::VivuzuDedidu) == 0);
  visitHome(Friday);
  // All that was reached in the year ahead is cleared, and the basket and the trail begin as for a
  // new week instead of waiting until 2027.
  CHECK(basket.currentMovesCount() == 0);
  CHECK_FALSE(basket.IsClaimed(0));
  CHECK(Event().CurrentLevel() == 0);
  CHECK(Event().GetEventTimeLeft() == 2.5 * 24 * 3600);
}
