/*
 * Works out which local notifications are due and how many seconds from now each should come. Each
 * Row pairs an id and text keys with a function that returns Moments; an empty list means no
 * reminder, and several moments make several. Those functions look at the save, the lives, the
 * events, the tournaments and the team. All() takes the daily rows, the contest and the other rows
 * in that order, then passes the titles and messages through LocalizationTable::Written. The
 * seconds count from the moment of the call, so an old list is no longer right.
 */
#include "services/reminders/Reminders.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "economy/lives/LifeManager.h"
#include "engine/Clock.h"
#include "events/RemoteEventManager.h"
#include "events/calendar/CalendarEventManager.h"
#include "events/daily/FortuneWheel.h"
#include "events/daily/LoginBonus.h"
#include "events/movescollector/MovesCollector.h"
#include "events/quests/QuestManagerV2.h"
#include "events/weekend/EventBypass.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/VotingService.h"
#include "services/Ads.h"
#include "services/WrapperClass.h"
#include "shell/Settings.h"
#include "shell/language/LocalizationTable.h"
#include "social/teams/TeamManager.h"
#include "social/tournaments/TournamentManager.h"

namespace {

using Id = LocalNotificationID;
using Moments = std::vector<double>;  // in seconds from now

constexpr double hour = 3600, day = 24 * hour, week = 7 * day;

// The cheat setting counts as having reached whatever level is asked for.
bool HasWon(int levels) {
  return SaveManager::publicData().currentLevelPlayed >= levels || Settings::Get().cheatActivate;
}
// Positive for what lies ahead and negative for what is past; callers below rely on the sign.
double From(DateTime time) { return time - outside->now(); }
double SecondsOfDay(DateTime time) { return time - time.Date(); }
// The same hour of a later week, unless it still lies ahead.
double NextWeeks(double seconds) { return seconds > 0 ? seconds : seconds + week * (std::floor(-seconds / week) + 1); }

// --- Each day

// First only the login bonus gives something, and not every day; later there are cards each day.
bool IsGiftTomorrow() {
  constexpr int levelOfCards = 28;
  // With 5 login days so far, a bonus on day 6 counts and one on day 7 doesn't. Once HasWon(28)
  // holds, the day of the bonus no longer matters.
  return outside->isServerTimeKnown() &&
         (HasWon(levelOfCards) || LoginBonus::NextDay() <= SaveManager::privateData().totalLoginDays + 1);
}

// The last second of the day on the device's own clock.
Moments DayEnds() {
  if (!HasWon(7) || !IsGiftTomorrow() || SaveManager::privateData().lastDailyBonusShowed >= outside->now()) return {};
  // At 20:00:00 local time, 86399 - 72000 leaves 14399 seconds, which leads to 23:59:59.
  return {day - 1 - SecondsOfDay(Clock::LocalNow())};
}
Moments EveningAfter() {
  Moments moments = DayEnds();
  // Eighteen hours after 23:59:59 is 17:59:59 on the next day. An empty list stays empty, so the
  // conditions of DayEnds hold here too.
  for (double& moment : moments) moment += 18 * hour;
  return moments;
}
Moments LoginBonusWaits() {
  if (!HasWon(5) || !IsGiftTomorrow() || SaveManager::privateData().lastLoginBonusIncrease >= outside->now()) return {};
  // Unlike DayEnds, this counts on the clock of outside->now() and aims at one second before 8:00
  // on the next day. At 20:00 that is 115199 - 72000 = 43199 seconds.
  return {day + 8 * hour - 1 - SecondsOfDay(outside->now())};
}
template <int days>
Moments After() {
  // The days are a template argument because Row holds a pointer to a function without parameters;
  // the same goes for WeekendEnds and TournamentEnds. After<3> gives 259200 seconds.
  return {days * day};
}

Moments LivesAreFull() {
  const LifeManager& lives = LifeManager::Instance();
  if (lives.IsFull()) return {};
  return {lives.GetFullLiveTimeLeft()};
}
Moments WheelTurns() {
  const FortuneWheel& wheel = FortuneWheel::Instance();
  // There is no reminder for a wheel whose wait is already over, nor when no ad is available for
  // it.
  if (wheel.WheelCooldownIsOver() || WrapperClass::AdsAvailableCount(AdsTarget::SpinWheel) <= 0) return {};
  return {wheel.GetNextSpinTime()};
}

// One that is switched off doesn't ring. Without a connection the switches aren't known, and all may be on.
bool MayOpen(RemoteEvent event, int levels) {
  const RemoteEventManager& events = RemoteEvents();
  return HasWon(levels) && (!events.remoteEventData || events.IsOpen(event, 0));
}

// --- The weekend trail

const WeeklyEvent::Event* Weekend() {
  const WeeklyEvent::Event* weekend = WeeklyEvent::Instance().currentActiveEvent();
  // Callers get null when there is no trail, when it has expired or when the player can't open it,
  // so they must check before use.
  const bool isOn = weekend && weekend->Status() != EventStatus::Expired &&
                    MayOpen(RemoteEvent::WeeklyEvent, WeeklyEvent::LEVEL_TO_UNLOCK);
  return isOn ? weekend : nullptr;
}
// While levels are left.
template <int daysBeforeEnd>
Moments WeekendEnds() {
  const WeeklyEvent::Event* weekend = Weekend();
  if (!weekend || weekend->IsComplete()) return {};
  // With 36 hours left, WeekendEnds<1> gives 12 hours. WeekendEnds<2> would lie 12 hours back, so
  // NextWeeks moves it on by 7 days to 156 hours.
  return {NextWeeks(From(weekend->endDate) - daysBeforeEnd * day)};
}
// Not when it's over by then.
Moments TokensAreBack() {
  const WeeklyEvent::Event* weekend = Weekend();
  const EventBypass& tokens = EventBypass::Instance();
  if (!weekend || weekend->IsComplete() || tokens.CurrentBypass() > 0) return {};
  const double left = tokens.GetChargeTimeLeft();
  return left < From(weekend->endDate) ? Moments{left} : Moments();
}

// --- Events of the week

Moments EventBegins(RemoteEvent event, Weekday weekday, int levels, int hour) {
  const DateTime today = outside->now().Date();
  // The difference of weekdays can be negative: on a Wednesday, Monday lies two days back, and
  // NextWeeks moves it to the coming one. Here hour is the parameter, an hour of the day, and
  // hides the constant of 3600.
  const double left = From(today.AddDays(weekday - today.DayOfWeek()).AddHours(hour));
  return MayOpen(event, levels) ? Moments{NextWeeks(left)} : Moments();
}
Moments TrailBegins() { return EventBegins(RemoteEvent::WeeklyEvent, Friday, WeeklyEvent::LEVEL_TO_UNLOCK, 0); }
Moments JarsBegin() {
  return EventBegins(RemoteEvent::VivuzuDedidu, Monday,
                     QuestManagerV2::LevelToUnlock(QuestManagerV2::QuestType::VivuzuDedidu), 2);
}
Moments CookiesBegin() {
  return EventBegins(RemoteEvent::DivevidUzaziruvu, Wednesday,
                     QuestManagerV2::LevelToUnlock(QuestManagerV2::QuestType::DivevidUzaziruvu), 2);
}
Moments CollectingBegins() { return EventBegins(RemoteEvent::MovesCollector, Friday, MovesCollector::UNLOCK_LEVEL, 2); }

// --- Tournaments and the rest

// Only those that the player is in.
template <int hours>
Moments TournamentEnds() {
  const TournamentManager& tournaments = Tournaments();
  Moments moments;
  if (!HasWon(TournamentManager::LEVEL_TO_UNLOCK_REG_TOURNAMENT) || !tournaments.IsInitialized) return moments;
  // Each tournament is judged alone, so one row can add several moments. With 30 hours to the end,
  // TournamentEnds<24> gives 6 hours, TournamentEnds<6> gives 24, and TournamentEnds<48> drops it
  // instead of moving it to a later week.
  for (const auto& [id, tournament] : tournaments.tournamentDataDict)
    if (const double left = From(tournament->settings.endDate) - hours * hour;
        left > 0 && tournament->HasRoom() && tournament->Rank() < 0)
      moments.push_back(left);
  return moments;
}

// Team mates can be asked for a life each twelve hours.
Moments TeamCanBeAsked() {
  const PlayerTeamStatus& team = OurTeam().MyTeamStatus();
  // Having asked 5 hours ago leaves 7 hours. Once the twelve hours are over, or without a team,
  // there is no reminder.
  const double left = From(team.lastAskedLives.AddHours(12));
  return !team.teamId.empty() && left > 0 ? Moments{left} : Moments();
}

// In the afternoon, as long as there is a door on that day.
Moments DoorWaits() {
  const CalendarEventManager& calendar = AdventCalendar();
  const DateTime next = outside->now().Date().AddDays(1);
  constexpr int lastDoor = 24;
  // The day tested is tomorrow: on the 23rd the reminder is for the 24th, but on the 24th
  // next.Day() is 25 and none is made.
  if (!calendar.initialized || !calendar.HasUnlocked() || !calendar.HasStarted() || calendar.HasEnded() ||
      next.Day() > lastDoor)
    return {};
  return {From(next.AddHours(14))};
}

// --- The table

struct Row {
  Id id;
  Moments (*moments)();
  const char* title;
  const char* text;
  const char* profile = "";
  const char* titleFallback = "";
  const char* textFallback = "";
};
constexpr Row daily[] = {
    {Id::Day1, &DayEnds, "notif_day1_title", "notif_day1_desc", "dailybonus"},
    {Id::Day1Plus, &EveningAfter, "notif_day1plus_title", "notif_day1plus_desc", "dailybonus"},
};
constexpr Row others[] = {
    {Id::LoginBonus, &LoginBonusWaits, "notif_loginbonus_title", "notif_loginbonus_desc"},
    {Id::Day3, &After<3>, "notif_day3_title", "notif_day3_desc"},
    {Id::Day7, &After<7>, "notif_day7_title", "notif_day7_desc"},
    {Id::Day14, &After<14>, "notif_day14_title", "notif_day14_desc"},
    {Id::Day30, &After<30>, "notif_day30_title", "notif_day30_desc"},
    {Id::LifeFull, &LivesAreFull, "notif_lifefull_title", "notif_lifefull_desc", "life"},
    {Id::SpinWheel, &WheelTurns, "notif_spinwheel_title", "notif_spinwheel_desc", "wheel"},
    {Id::WeeklyEvent, &TrailBegins, "notif_weeklyevent_title", "notif_weeklyevent_desc"},
    {Id::WeeklyEvent3, &WeekendEnds<1>, "notif_weeklyevent3_title", "notif_weeklyevent3_desc"},
    {Id::WeeklyEvent2, &WeekendEnds<2>, "notif_weeklyevent2_title", "notif_weeklyevent2_desc"},
    {Id::EventToken, &TokensAreBack, "notif_eventtoken_title", "notif_eventtoken_desc"},
    {Id::Tournament6HrLeft, &TournamentEnds<6>, "notif_tournament6hrleft_title", "notif_tournament6hrleft_desc"},
    {Id::Tournament24HrLeft, &TournamentEnds<24>, "notif_tournament24hrleft_title", "notif_tournament24hrleft_desc"},
    {Id::Tournament48HrLeft, &TournamentEnds<48>, "notif_tournament48hrleft_title", "notif_tournament48hrleft_desc"},
    {Id::VivuzuDedidu, &JarsBegin, "booster_jar_start_notif_title", "booster_jar_start_notif_desc"},
    {Id::DivevidUzaziruvu, &CookiesBegin, "cookie_rush_start_notif_title", "cookie_rush_start_notif_desc"},
    {Id::MovesCollector, &CollectingBegins, "moves_collector_start_notif_title", "moves_collector_start_notif_desc"},
    {Id::AskLives, &TeamCanBeAsked, "notif_lifereq", "notif_lifereq_desc", "", "Life Request available",
     "Ask lives from your team mates!"},
    {Id::CalendarEvent, &DoorWaits, "advent_calendar", "advent_calendar_notif_body"},
};

void Add(std::vector<LocalNotificationData>& reminders, const Row& row) {
  // Texts are looked up inside the loop, so a row without moments translates nothing. The cast
  // cuts each moment to whole seconds.
  for (const double moment : row.moments())
    reminders.push_back({static_cast<int>(row.id), outside->translate(row.title, row.titleFallback),
                         outside->translate(row.text, row.textFallback), static_cast<int>(moment), row.profile});
}

// Each day of the vote, at the hour at which it began. The last one says so.
void AddContest(std::vector<LocalNotificationData>& reminders) {
  const VotingService* service = VotingService::Instance();
  // The service may be null, not initialized or without a visible contest; each case leaves
  // contest null, so one check below covers them.
  const VotingSetting* contest = service && service->IsInitialized() ? service->Visible() : nullptr;
  constexpr int levelToVote = 10;
  if (!contest || !HasWon(levelToVote)) return;
  // Holds the days of the vote, counted from the end of submitting, whose hour hasn't passed. One
  // and a half days into a vote of four, days 0 and 1 are gone and 2 and 3 remain.
  std::vector<int> days;
  for (int i = 0; contest->SubmitEnd().AddDays(i) < contest->VotingEnd(); ++i)
    if (From(contest->SubmitEnd().AddDays(i)) >= 0) days.push_back(i);
  for (std::size_t i = 0; i < days.size(); ++i) {
    // The text goes by the place among the days left: five of them take 1, 2, 1, 2, 3, and a
    // single one takes 3.
    const std::string text = i + 1 == days.size() ? "3" : i % 2 ? "2" : "1";
    // The id goes by the day of the vote and not by the place in the list, so a day keeps its id
    // in later calls: day 2 is VotingPhase + 200.
    reminders.push_back({static_cast<int>(Id::VotingPhase) + 100 * days[i],
                         outside->translate("design_voting", "Design Voting"),
                         outside->translate("voting_local_notif_" + text, "Vote for the best design and win prizes!"),
                         static_cast<int>(From(contest->SubmitEnd().AddDays(days[i]))),
                         {}});
  }
}

}  // namespace

std::vector<LocalNotificationData> Reminders::All() {
  std::vector<LocalNotificationData> reminders;
  for (const Row& row : daily) Add(reminders, row);
  AddContest(reminders);
  for (const Row& row : others) Add(reminders, row);
  // This has to come after the last Add, or the reminders added later would miss it. The pointers
  // let both texts be replaced in place.
  for (LocalNotificationData& reminder : reminders)
    for (std::string* text : {&reminder.title, &reminder.message}) *text = LocalizationTable::Written(*text);
  return reminders;
}
