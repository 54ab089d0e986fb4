/*
 * Shows one tournament on three pages: entry, ranking and result. InitWithData fetches the
 * tournament, and OnFirstFrame starts a timer that runs each second. The timer asks ViewNow what
 * the tournament's state calls for and has UpdateView draw anew when that differs from the stored
 * view. Ranking and Result need loaded data first; the other views share the entry page and differ
 * in texts and in what is hidden. Positions depend on each other: the page and the ladder are
 * placed first, then the flags beside them.
 */
#include "social/tournaments/WTournament.h"

#include <algorithm>
#include <array>
#include <map>

#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Random.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/ScrollView.h"
#include "engine/Slider.h"
#include "engine/Sprite.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/WEventHelp.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/LocalNotificationManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/Ribbon.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/Leaderboards.h"
#include "social/tournaments/TournamentListItem.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/TournamentPrizes.h"
#include "social/tournaments/TournamentProgressPoints.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WTournament>;

void WTournament::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("entryPage", entryPage)("rankingPage", rankingPage)("resultPage", resultPage)("ladder", ladder)("popUp", popUp);
  f("confetti", confetti)("rays", rays)("timeLeft", timeLeft)("prizeBackground", prizeBackground);
  f("grandPrize", grandPrize)("prizePanel", prizePanel)("rollArrow", rollArrow)("prizeBoard", prizeBoard)("places",
                                                                                                          places);
  f("requirement", requirement)("lock", lock)("description", description)("requirementBar", requirementBar);
  f("enterButton", enterButton)("hint", hint)("badge", badge)("emblem", emblem)("leagueName", leagueName);
  f("firstRank", firstRank)("ranking", ranking)("row", row)("spinner", spinner)("check", check);
  f("progressPoints", progressPoints)("resultFirst", resultFirst)("result", result)("resultRow", resultRow);
  f("claimButton", claimButton)("wayIn", wayIn)("wayOut", wayOut)("leftFlag", leftFlag)("rightFlag", rightFlag);
}

// The id has to hold a std::string, or the cast throws. The tournament may be null afterwards,
// which OnFirstFrame and OnWindowOpen check.
void WTournament::InitWithData(const std::any& id) {
  tournament = Tournaments().GetTournamentData(std::any_cast<std::string>(id));
}

// Without a tournament or the player's own data the window closes before a timer starts, so what
// the timers call can use both unchecked.
void WTournament::OnFirstFrame() {
  if (!tournament || !tournament->myTournamentData) return CloseWindow();
  check->SetActive(SaveManager::privateData().showTournamentPopUp);
  if (TournamentPrizes::MainPrizeOf(tournament->settings) == TournamentPrizes::MainPrize::Coupons) Decorate();
  // The rows stay: the player's own may be climbing just now.
  const auto onTitles = [this](const std::optional<LeaderboardData>&) {
    for (auto* each : object->GetAllBelow<TournamentListItem>()) each->ShowLastTitle();
  };
  constexpr int titles = 3;  // of last month's best, which rows of the ranking show
  Leaderboards::Fetch(Leaderboards::LastMonth(), titles, {this, onTitles});
  Notifications().SubscribeTopic(Constants::PUSH_TOURNAMENT_START);
  enterButton->refused.Add(this, &WTournament::ExplainEntry);
  // view starts as None, which ViewNow never returns. So the first run draws a page, unless it
  // closes the window.
  Repeat(this, 0, 1, [this] { UpdateTimer(); }).RealTime();
  constexpr float tenMinutes = 600;
  // The view is checked at each run and not once at the start, because the player may join while
  // the window is open.
  Repeat(this, tenMinutes, tenMinutes, [this] {
    if (view == View::Ranking) tournament->LoadMyProgressInThisTournament(false, {this, &WTournament::OnLoaded});
  }).RealTime();
}

// --- Which page

WTournament::View WTournament::ViewNow() const {
  // The order of these tests counts. The end comes first, so a room no longer leads to the ranking
  // then. A room comes before countdown and closing, so whoever has joined keeps the ranking when
  // registration closes. Rank -1 means that the result isn't known yet.
  if (tournament->IsTournamentEnded()) return tournament->Rank() == -1 ? View::Ranked : View::Result;
  if (tournament->HasRoom()) return View::Ranking;
  if (tournament->IsTournamentInCountdown()) return View::Countdown;
  return tournament->IsTournamentClosed() ? View::Closed : View::Entry;
}

void WTournament::UpdateTimer() {
  // Has to come before ViewNow is asked below: for an ended tournament that would answer Ranked or
  // Result even without a room.
  if (tournament->IsTournamentEnded() && !tournament->HasRoom()) return CloseWindow();  // no result will come
  const auto tell = [this](const char* key, const char* fallback, double seconds) {
    SetText(*timeLeft, Utilities::InReadingOrder({outside->translate(key, fallback), " ",
                                                  CooldownManager::GetCooldownTextFromTimeLeft(seconds)}));
  };
  if (tournament->IsTournamentEnded())
    SetText(*timeLeft, outside->translate("tournament_over", "This tournament is over!"));
  else if (tournament->IsTournamentInCountdown())
    tell("tournament_starts_in", "Tournament starts in", tournament->CountdownTournamentTimeLeft());
  else
    tell("tournament_ends_in", "Tournament ends in", tournament->TournamentTimeLeft());
  // This is how the window moves on by itself, for example from Countdown to Entry when the time
  // has run out.
  if (ViewNow() != view) UpdateView();
}

void WTournament::UpdateView() {
  // Stored before anything is drawn, since ShowRequirement, Invitation, ShowPlaces and ShowLadder
  // read it.
  view = ViewNow();
  const bool needsRoom = view == View::Ranking || view == View::Result;
  // The ranking page stands in while the data is loaded, for a result too. As view is already
  // stored, the timer sees no difference and doesn't start another load every second.
  if (needsRoom && !hasFetchedData) {
    ShowPage(rankingPage);
    return Load();
  }
  if (view == View::Ranking) return ShowRanking();
  if (view == View::Result) return ShowResult();
  // ShowPage comes first: it sets the panel with the time left back to 0, and ShowLadder then
  // moves it aside if the ladder is shown. The other way round that move would be lost.
  ShowPage(entryPage);
  ShowPrizes();
  ShowRequirement();
  ShowPlaces();
  ShowLadder();
  if (view == View::Ranked) Load();  // the result may come while the player waits
}

// Leaves one page active and arranges what surrounds it. The progress points are hidden each time,
// so a page that wants them has to turn them on after this call. The ladder is only hidden here;
// showing it is up to ShowLadder.
void WTournament::ShowPage(SceneObject* page) {
  for (SceneObject* each : {entryPage.Get(), rankingPage.Get(), resultPage.Get()}) each->SetActive(each == page);
  popUp->SetActive(page == rankingPage);
  progressPoints->object->SetActive(false);
  if (page != entryPage) ladder->SetActive(false);
  // Prizes for points stand beside the ranking and the result, which make room for them.
  const bool isDesigner = tournament->settings.IsDesigner();
  constexpr float besideBar = -154;
  const float place = isDesigner && page != entryPage ? besideBar : 0;
  for (SceneObject* each : {rankingPage.Get(), resultPage.Get(), popUp.Get(), timeLeft->object->Parent()})
    each->Rect()->anchoredPosition.x = place;
  for (SceneObject* each : {rankingPage.Get(), resultPage.Get()}) each->SetLocalScale({PageScale(), PageScale()});
  // After the moves and the scaling, because the flags are placed by the page's position and
  // scaled width.
  PlaceFlags(*page);
  for (SceneObject* each : {entryPage.Get(), rankingPage.Get()}) each->FindBelow("Help")->SetActive(isDesigner);
  if (!isDesigner) return;
  for (SceneObject* each : {entryPage.Get(), rankingPage.Get(), resultPage.Get()})
    Ribbon::MakePurple(*each->FindBelow("Ribbon"));
}

float WTournament::PageScale() const { return tournament->settings.IsDesigner() ? 0.94f : 1; }

// --- Before the player is in

void WTournament::ShowPrizes() {
  const auto& prizes = tournament->settings.tournamentPrizes;
  // In the order of MainPrize, whose number is the index.
  constexpr std::array backgrounds{"prize_bg_gem", "prize_bg_money", "prize_bg_coupon"};
  prizeBackground->sprite =
      Sprite::Find(backgrounds.at(static_cast<std::size_t>(TournamentPrizes::MainPrizeOf(tournament->settings))));
  constexpr std::array ribbons{"reward_ribbon_red", "reward_ribbon_blue", "reward_ribbon_green"};
  constexpr std::array names{std::pair("first_prize", "1st Prize"), std::pair("second_prize", "2nd Prize"),
                             std::pair("third_prize", "3rd Prize")};
  // The rows are filled from indexes, since each needs its number for ribbon, name and prize. Five
  // prizes give 0, 1, 2 and two prizes give 0, 1, so the tables of three are never exceeded.
  std::vector<std::size_t> shown;
  for (std::size_t i = 0; i < std::min(prizes.size(), ribbons.size()); ++i) shown.push_back(i);
  FillRows(*prizePanel, shown, [&](SceneObject& panel, std::size_t index) {
    panel.Find("Banner")->Get<Image>()->sprite = Sprite::Find(ribbons.at(index));
    SetText(*panel.Find("Banner")->Find("Rank")->Get<Text>(),
            outside->translate(names.at(index).first, names.at(index).second));
    TournamentPrizes::Show(*panel.FindBelow("Reward"), TournamentPrizes::Reduced(*tournament, prizes[index].prizes));
  });
}

namespace {

// What has to be done before, by what is counted.
struct Task {
  const char* key;
  const char* fallback;
};
// Invitation looks up the status here and puts the required number in place of {0}. A status that
// isn't listed gets the general invitation, without a number.
const std::map<Status, Task> tasks{
    {Status::generate_drill, {"tournament_drill_requirement_text", "Create {0} rockets to join"}},
    {Status::generate_bomb, {"tournament_bomb_requirement_text", "Create {0} bombs to join"}},
    {Status::generate_battery, {"tournament_battery_requirement_text", "Create {0} batteries to join"}},
    {Status::destroy_tile_red, {"tournament_tile_red_requirement_text", "Clear {0} hearts to join"}},
    {Status::destroy_tile_green, {"tournament_tile_green_requirement_text", "Clear {0} leaves to join"}},
    {Status::destroy_tile_blue, {"tournament_tile_blue_requirement_text", "Clear {0} drops to join"}},
    {Status::destroy_tile_yellow, {"tournament_tile_yellow_requirement_text", "Clear {0} suns to join"}},
    {Status::destroy_tile_purple, {"tournament_tile_purple_requirement_text", "Clear {0} moons to join"}},
    {Status::destroy_tile_cyan, {"tournament_tile_cyan_requirement_text", "Clear {0} clouds to join"}},
    {Status::earn_points, {"tournament_earn_points_requirement_text", "Win levels and earn {0} points to join"}},
    {Status::destroy_tile_any, {"tournament_tile_any_requirement_text", "Clear {0} chips to join"}},
    {Status::generate_keys, {"tournament_key_requirement_text", "Collect {0} keys to join"}},
    {Status::earn_moves, {"tournament_earn_moves_requirement_text", "Save {0} moves in all to join"}},
};

}  // namespace

void WTournament::ShowRequirement() {
  const TournamentSetting& settings = tournament->settings;
  const int needed = settings.progressRequiredToJoin, done = tournament->myTournamentData->progress;
  const bool canEnter = view == View::Entry;
  const TournamentGameCondition* condition = tournament->FirstCondition();
  // Expects at least one target with one condition; at() throws otherwise. It supplies the picture
  // when nothing has to be done first.
  const TournamentGameCondition& counted = settings.targets.at(0).conditions.at(0);
  // True only if the condition isn't null, which the sprite and the hint below rely on when they
  // dereference it.
  const bool isAsked = canEnter && needed > 0 && condition;
  lock->SetActive(!canEnter);
  requirement->object->SetActive(canEnter);
  requirement->sprite = Sprite::Find((isAsked ? *condition : counted).GetTargetSprite());
  hint->SetActive(isAsked && condition->Status() == Status::generate_keys);
  requirementBar->object->SetActive(isAsked);
  enterButton->object->SetActive(canEnter);

  SetText(*description, Invitation(isAsked ? condition : nullptr));
  // The bar and the button are hidden by now, so there is nothing more to fill.
  if (!canEnter) return;
  // With 40 needed, 30 done fill the bar to 0.75 and read "30 / 40", while 55 done stop at 1 and
  // "40 / 40". If nothing is needed, the division is skipped and the bar counts as full.
  requirementBar->SetValue(needed > 0 ? std::min(1.f, static_cast<float>(done) / static_cast<float>(needed)) : 1);
  requirementBar->object->GetBelow<Text>()->SetText(std::to_string(std::min(done, needed)) + " / " +
                                                    std::to_string(needed));
  ShowEntryButton(done >= needed);
}

// Countdown, Closed and Ranked have fixed texts, whatever is asked. For the rest the text names
// the task to do first, or else what counts in the race.
std::string WTournament::Invitation(const TournamentGameCondition* asked) const {
  switch (view) {
    case View::Countdown:
      return tournament->settings.IsDesigner()
                 ? outside->translate("designercup_countdown_text", "Earn points and race against the whole world!")
                 : outside->translate("tournament_countdown_text", "Join, race and win special prizes!");
    case View::Closed:
      return outside->translate("tournament_already_inprogress",
                                "This tournament has already started. Join the next one!");
    case View::Ranked:
      return outside->translate("determining_tournament_rank", "We're counting the points. You'll know in a moment!");
    default: break;
  }
  const auto task = asked ? tasks.find(asked->Status()) : tasks.end();
  // Reached with no task to do and also with one that the map doesn't know. The text then depends
  // on what the tournament counts: chips have their own, and anything else, or a condition that
  // can't be read, gets the one about levels.
  if (task == tasks.end()) {
    const auto counted = tournament->settings.targets.at(0).conditions.at(0).Read();
    return counted && counted->status == Status::destroy_tile_any
               ? outside->translate("tournament_chips_count",
                                    "Race against 49 others! Chips you clear in won levels count.")
               : outside->translate("leaderboard_tutorial_1", "Race against 49 others! Each level you win counts.");
  }
  // With 20 required, "Create {0} bombs to join" becomes "Create 20 bombs to join".
  return Utilities::Replace(outside->translate(task->second.key, task->second.fallback), "{0}",
                            std::to_string(tournament->settings.progressRequiredToJoin));
}

void WTournament::ShowEntryButton(bool isReady) {
  const std::vector<RegularData> cost = tournament->settings.tournamentRequirements.CostData();
  const bool isFull = tournament->IsMaxParticipantExceeded();
  std::string label =
      isFull ? outside->translate("tournament_full", "Full") : outside->translate("tournament_enter", "Join");
  // A full tournament shows no price, as nobody can pay for it any more. Of several costs only the
  // first is shown.
  if (!cost.empty() && !isFull)
    label +=
        "\n" + Utilities::InReadingOrder({cost.front().amountString, " ", Utilities::GetIcon(cost.front().texture)});
  SetText(*enterButton->object->GetBelow<Text>(), label);
  // Too little money doesn't lock the button. It's passed on separately in the next line, so that
  // a player who is ready but can't pay differs from one who isn't ready.
  enterButton->SetInteractable(!isFull && isReady);
  PriceButton::SetAffordable(*enterButton, CanPay());
}

void WTournament::ShowPlaces() {
  // A negative number stands for no limit. There are no places to count then, and the prize board
  // moves to -55 to fill the gap.
  const int most = tournament->settings.maxParticipant;
  places->SetActive(most >= 0 && view != View::Ranked);
  constexpr float middleWithoutPlaces = -55;
  prizeBoard->Rect()->anchoredPosition.y = most >= 0 ? 0 : middleWithoutPlaces;
  if (most < 0) return;
  // The number comes through a callback, so `most` is captured by value. With 500 places and 480
  // players it reads "20 / 500"; more players than places give 0 and not a negative number.
  tournament->FetchParticipantsCount({this, [this, most] {
                                        const int left = std::max(most - tournament->numOfTournamentParticipants, 0);
                                        places->Find("Count")->Get<Text>()->SetText(std::to_string(left) + " / " +
                                                                                    std::to_string(most));
                                      }});
}

// Beside the page, which moves over for it.
void WTournament::ShowLadder() {
  // Only for who isn't in yet, and not in mini tournaments. The page and the time left move over
  // by the same 207, so they stay in line.
  const bool isShown = !tournament->settings.IsMini() && (view == View::Countdown || view == View::Entry);
  constexpr float besideLadder = 207;
  entryPage->Rect()->anchoredPosition.x = isShown ? besideLadder : 0;
  timeLeft->object->Parent()->Rect()->anchoredPosition.x = isShown ? besideLadder : 0;
  // Read before SetActive changes it. When Countdown turns into Entry the ladder is already there,
  // and without this check it would be filled and slide in a second time.
  const bool wasShown = ladder->IsActive();
  ladder->SetActive(isShown);
  // ShowPage has placed the flags before, but the page's position and the ladder's state have
  // changed since, and PlaceFlags uses both.
  PlaceFlags(*entryPage);
  if (wasShown || !isShown) return;
  std::vector<TournamentLeague> leagues;
  // Inserting at the front turns the order round: members listed as 0, 1, 2 become rows 2, 1, 0.
  for (const auto& [number, name] : EnumMembers<TournamentLeague>())
    leagues.insert(leagues.begin(), static_cast<TournamentLeague>(number));
  const TournamentLeague own = TournamentPrizes::League();
  FillRows(*badge, leagues, [this, own](SceneObject& line, TournamentLeague league) {
    const std::string name(EnumName(league));
    Text& text = *line.Find("Text")->Get<Text>();
    SetText(text, outside->translate(Utilities::ToLower(name), name));
    line.Find("Icon")->Get<Image>()->sprite = Sprite::Find(TournamentPrizes::SpriteOf(league));
    for (const char* part : {"Glow", "Plate"}) line.Find(part)->SetActive(league == own);
    StartRoutine(Swing(line.Find("Icon")));
    if (league == own) text.color = {};
    // Only leagues above the player's own go on to be dimmed.
    if (league <= own) return;
    line.Find("Icon")->Get<Image>()->color = Color::Parse("#8C8494", {});
    text.color = Color::Parse("#6B341299", {});
  });
  // It comes in from the left, and the shields still swing.
  const float place = ladder->Rect()->anchoredPosition.x;
  ladder->Rect()->anchoredPosition.x = place - 700;
  TweenAnchoredX(ladder, place, 0.4f).Delay(0.25f).Ease(Ease::OutBack).RealTime();
}

// A shield that was just hung up swings less and less. The glow comes once it hangs still.
Routine<> WTournament::Swing(Ref<SceneObject> shield) {
  constexpr std::array widths{75.f, 60.f, 45.f, 30.f, 15.f, 5.f};
  constexpr float swing = 0.2f, toRest = 1.4f, glowing = 0.5f;
  const Ref<SceneObject> glow = shield->Parent()->Find("Glow");
  // Made invisible first, so that the glow of the player's own league can fade in at the end. In
  // the other rows it's inactive, and the fade doesn't show.
  glow->Get<Image>()->color.a = 0;
  float side = Random::IsOneIn(2) ? 1.f : -1.f;
  co_await RealSeconds(swing);
  // Six widths bound five swings: the first goes 60 to 75 degrees to one side, the next 45 to 60
  // to the other, and so on to 5 to 15. Each is awaited, so the next starts from where the last
  // one ended.
  for (std::size_t i = 1; i < widths.size(); ++i, side = -side)
    co_await TweenRotation(shield, side * Random::Range(widths[i], widths[i - 1]), swing).RealTime();
  // These two aren't awaited and start together: the shield takes 1.4 seconds to come to rest, the
  // glow 0.5 to appear.
  TweenRotation(shield, 0, toRest).RealTime();
  TweenAlpha(glow, 1, glowing).RealTime();
}

// --- When coupons can be won

// The flags pop up, and lights glow on each page below its ribbon.
void WTournament::Decorate() const {
  for (const Ref<SceneObject>& flag : {leftFlag, rightFlag}) {
    flag->SetActive(true);
    // The flag's own scale is kept for the way back: it grows to 1.2 times that in 0.35 seconds
    // and returns in 0.2.
    const Vector2 size = flag->LocalScale();
    TweenScale(flag, size * 1.2f, 0.35f).RealTime().OnDone(flag.Get(), [flag, size] {
      TweenScale(flag, size, 0.2f).RealTime();
    });
  }
  for (const Ref<SceneObject>& page : {entryPage, rankingPage, resultPage}) {
    SceneObject* panel = page->FindBelow("Panel");
    SceneObject* lights = Templates::Make("Windows/Decor/WTournament/Lights", panel->Parent());
    lights->PutAfter(*panel);
    // Fits the lights to the page's width: a page 1200 wide and lights 800 wide give a scale of
    // 1.5.
    lights->SetLocalScale(page->Rect()->Size().x / lights->Rect()->Size().x);
  }
}

// They look out from behind the page, or from behind what stands beside it: the leagues at the left, the prizes for
// points at the right.
void WTournament::PlaceFlags(const SceneObject& page) const {
  constexpr float seen = 52, ofLeagues = -855, ofPoints = 820;
  // For example, a page 1000 wide at x -154 and scale 0.94 has its middle at -154 and a half of
  // 470. Its left edge is at -624, so the left flag goes to -676. With the points beside it the
  // right flag ignores the page's edge and goes to 820 + 52 = 872.
  const float middle = page.Rect()->anchoredPosition.x, half = page.Rect()->Size().x * page.LocalScale().x / 2;
  leftFlag->Rect()->anchoredPosition.x = (ladder->IsActive() ? ofLeagues : middle - half) - seen;
  // Compared by address, so callers have to pass the page object itself.
  const bool hasPoints = tournament->settings.IsDesigner() && &page != entryPage.Get();
  rightFlag->Rect()->anchoredPosition.x = (hasPoints ? ofPoints : middle + half) + seen;
}

// --- Buttons

// Below the button: above it stands what the player should read.
void WTournament::Tell(const std::string& text) const {
  constexpr float toEdge = 0.7f;
  Tooltips().ShowTooltip("", text, enterButton->object->Position() - Vector2{0, toEdge}, TooltipArrow::TOP, 440, 0.3f,
                         4, TooltipTheme::Black);
}

void WTournament::OnButtonClick(std::string_view name) {
  // Before the handlers, because some of them may show a new tooltip, which would vanish at once
  // if this came last.
  Tooltips().HideTooltipImmediately();
  if (name == "enter") EnterTournament();
  if (name == "claim") Claim();
  if (name == "share") Share();
  if (name == "help") ShowHelp();
  if (name == "league_help") {
    // This window closes first, and the help opens once that is done. The callback therefore
    // belongs to Core and carries its own copy of the id, needing nothing from this window. With
    // the id the help finds its way back here.
    Windows().CloseWindow(Controller(), true, true, {Core::Instance(), [id = tournament->settings.id] {
                                                       Windows().ShowWindow("Decor/WLeagueHelp", id);
                                                     }});
  }
  if (name == "grand_prize") {
    isRolledUp = !isRolledUp;
    TweenScale(grandPrize, isRolledUp ? Vector2{1, 0} : Vector2{1, 1}, 0.25f).Ease(Ease::OutSine).RealTime();
    rollArrow->SetLocalRotation(isRolledUp ? 180.f : 0.f);
  }
  if (name == "toggle_popup") {
    // A reference, so the flip goes straight into the save data. hasChangedPopUp flips along with
    // it: after two clicks the choice is as before, and OnWindowClosed has nothing to save.
    bool& isWanted = SaveManager::privateData().showTournamentPopUp;
    isWanted = !isWanted;
    hasChangedPopUp = !hasChangedPopUp;
    check->SetActive(isWanted);
  }
}

// Tells the rules of designer tournaments; ShowPage shows the Help objects for these alone.
void WTournament::ShowHelp() {
  WEventHelp::Open(outside->translate("tournament_rules", "Tournament rules"),
                   outside->translate("designercup_help",
                                      "Win a level at the first try for 100 points, at the second for 70, at the third "
                                      "for 50, and later for 30.\nPoints bring prizes on the way, and the best win the "
                                      "grand prizes."),
                   {1500, 850}, Sprite::Find("gold_trophy"));
}

// --- Opened and closed

void WTournament::OnWindowOpen() {
  // Asks ViewNow and not the stored view, so it doesn't matter whether the timer has run yet.
  // Newcomers are shown the way and don't get the deadline on top of it.
  if (!tournament || ViewNow() != View::Entry) return;
  if (IsFirstTime()) return void(StartRoutine(ShowWay()));
  if (!tournament->IsTournamentHasClosedRegistration()) return;
  // The first ten characters of an ISO time are the date, YYYY-MM-DD.
  Tell(Utilities::Replace(outside->translate("tournament_enter_deadline", "Tap Join before {0} to take part!"), "{0}",
                          tournament->settings.closeDate.Iso().substr(0, 10)));
}

// From the shop there may be enough coins by now.
void WTournament::OnWindowReactivated() {
  // ShowRequirement ends in ShowEntryButton, which asks CanPay again. The other views show no
  // price.
  if (view == View::Entry) ShowRequirement();
}

void WTournament::OnWindowClosed() {
  Tooltips().HideTooltipImmediately();
  if (hasChangedPopUp) {
    SaveManager::SaveGame();
  }
  // Runs 0.1 seconds later, when this window may be gone. That's why it's tied to Core and why
  // ShowProfile is static.
  After(Core::Instance(), 0.1f, &ShowProfile);
  DecorSceneController* home = DecorSceneController::Find();
  // There may be no home scene to return to, and the arrow only needs another look if the
  // newcomers' way was shown.
  if (hasShownWay && home) home->CheckPlayButtonArrow();
}
