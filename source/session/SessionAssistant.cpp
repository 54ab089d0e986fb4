/*
 * Runs the level's scene around the board: it starts sessions, lays pages over the board, lifts
 * them again and leads out of the level. Page changes are routines that wait until the panels are
 * at rest, so taps are filtered by paused, hasLeftPage and the comingBack routine, which remember
 * what is already under way. ShowCoveringPage sets this state and ShowField takes it back, then
 * lets the board match again. The running game is reached through SessionInfo::current, which
 * StartSession must set before the pages are used.
 */
#include "session/SessionAssistant.h"

#include <utility>

#include "board/BoardContents.h"
#include "board/GameStatus.h"
#include "board/IChip.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "developer/DebugPanel.h"
#include "developer/TestingManager.h"
#include "economy/boosters/WBuyBoosters.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SortingGroup.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "foundation/kit/Collections.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/LevelKind.h"
#include "session/ProfileAssistant.h"
#include "session/boosters/FieldBoosters.h"
#include "session/levelend/AttemptReport.h"
#include "session/levelend/WLevelFailed.h"
#include "session/levelend/WProgressLoseInfo.h"
#include "session/rules/LevelRule.h"
#include "shell/AudioAssistant.h"
#include "shell/AudioManager.h"
#include "shell/CPanel.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/Settings.h"
#include "shell/TooltipManager.h"
#include "shell/UIAssistant.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<SessionAssistant>;

void SessionAssistant::Describe(Fields& f) {
  f("windowFailed", windowFailed)("ProgressLoseWindow", ProgressLoseWindow)("coveringButtons", coveringButtons);
  f.Operation<&SessionAssistant::Pause>("Pause", this);
  f.Operation<&SessionAssistant::Continue>("Continue", this);
  f.Operation<&SessionAssistant::ShowHelperWindow>("ShowHelperWindow", this);
  f.Operation<&SessionAssistant::ShowFeedbackWindow>("ShowFeedbackWindow", this);
  f.Operation<&SessionAssistant::RestartLevel>("RestartLevel", this);
  f.Operation<&SessionAssistant::Leave>("Leave", this);
  f.Operation<&SessionAssistant::Quit>("Quit", this);
  f.Operation<&SessionAssistant::PlayNextLevel>("PlayNextLevel", this);
  f.Operation<&SessionAssistant::SkipCompleteBonusAnim>("SkipCompleteBonusAnim", this);
  f.Operation<&SessionAssistant::CheatComplete>("CheatComplete", this);
  f.Operation<&SessionAssistant::OnButtonClick>("OnButtonClick", this);
}

// --- The scene

void SessionAssistant::OnCreate() {
  if (UIAssistant::main)
    UIAssistant::main->onShowPage.Add(this, [this](const UIAssistant::Page& page) {
      // The music follows the page's tag, not the start of the session. PlayLevelMusic stays
      // silent while there is no session or rule to name a track.
      if (page.HasTag("SOUNDTRACK")) PlayLevelMusic();
    });
}

void SessionAssistant::OnFirstFrame() { AddDebugCommands(); }

void SessionAssistant::OnDestroy() {
  // The session is shared and isn't dropped here, so this flag is what tells its other holders
  // that play is over.
  if (SessionInfo::current) SessionInfo::current->isPlaying = false;
  ILiveContent::KillEverything();
}

void SessionAssistant::AddDebugCommands() {
  if (!Settings::isDebugBuild()) return;
  Templates::Make("Testing/DebugPanel", object);
  // The commands capture nothing and look the session up when they are used, so they act on
  // whichever session is current then.
  DebugPanel::AddDelegate("Complete the level", [] {
    if (!SessionInfo::IsIn(PlayingMode::Wait)) return;
    SessionInfo::current->ReachTheThiedStar();
    SessionInfo::current->rule->Complete();
  });
  DebugPanel::AddDelegate("Fail the level", [] {
    if (SessionInfo::IsIn(PlayingMode::Wait)) SessionInfo::current->rule->Fail();
  });
  DebugPanel::AddDelegate("Add a bomb", [] {
    // Unlike the two commands above, this one works in any mode, as long as the level is being
    // played.
    if (!SessionInfo::current || !SessionInfo::current->isPlaying) return;
    const std::vector<IChip*> bombs =
        Content::GetTemplateList<IChip>([](IChip* chip) { return chip->As<IBomb>() != nullptr; });
    BoardContents::Add(Utils::GetRandom(bombs), nullptr);
  });
}

void SessionAssistant::PlayLevelMusic() {
  if (SessionInfo::current && SessionInfo::current->rule)
    AudioAssistant::PlayMusic(SessionInfo::current->rule->soundTrack);
}

// --- Sessions

void SessionAssistant::StartSession(const LevelDesign& design) {
  // Counted only on this path. The overload that takes a ready session, which StartSelected uses
  // too, doesn't add to the game sessions.
  GameStatus::Instance().NewGameSession();
  StartSession(std::make_shared<SessionInfo>(design));
}

void SessionAssistant::StartSession(std::shared_ptr<SessionInfo> session) {
  // Stopped first, so that a page change begun under the former session can't go on over the new
  // one.
  StopRoutines();
  if (!session) session = std::make_shared<SessionInfo>(*LevelDesign::selected.Share());
  SessionInfo::current = std::move(session);
  // The session must be current before its rule runs, because the board's code finds it there.
  SessionInfo::current->rule->Run();
}

// --- Pages over the board

void SessionAssistant::SortBoard(bool covered) {
  // Covered, the board and the goal containers both go to the pages' layer at order -1. Uncovered,
  // they go to the top layer with the board at 1 and the containers at 2, so the containers are
  // drawn over the board.
  const SortingLayer layer = covered ? SortingLayer::UICanvas : SortingLayer::TopLayerCanvas;
  if (SortingGroup* group = FieldAssistant::main ? FieldAssistant::main->sortingGroup.Get() : nullptr) {
    group->sortingLayer = layer;
    group->sortingOrder = covered ? -1 : 1;
  }
  if (SessionInfo::current && SessionInfo::current->rule)
    for (INeedToFilled* container : SessionInfo::current->rule->needToFilledChipList)
      if (container) container->SetCanvasSorting(layer, covered ? -1 : 2);
}

// The corner's buttons can be tapped while they still come in, and pages don't change before that ends.
Routine<> SessionAssistant::ShowCoveringPage(std::string page) {
  // A RaiseBoard left over from the last Continue may still be waiting. It would lift the board
  // above the page that now comes.
  raising.Stop();
  SessionInfo::current->rule->LetGo();
  SortBoard(true);
  // Set ahead of the waits below, so that Pause and ShowHelperWindow turn down another tap while
  // the page is still on its way.
  paused = true;
  // Each covering page can be left for the one before it once.
  hasLeftPage = false;
  AudioManager::PlayEffect("window_appears");
  Tooltips().HideTooltipImmediately();
  co_await Until(&CPanel::AtRest);
  UIAssistant::main->ShowPage(page);
  co_await Until(&CPanel::AtRest);
}

void SessionAssistant::Pause() {
  if (!FieldAssistant::IsPlayersTurn() || paused) return;
  // A testing build opens a window instead of a page. There paused stays false and
  // TestingManager::pausing carries the state.
  if (!TestingManager::TESTING_BUILD()) return void(StartRoutine(ShowCoveringPage("Pause")));
  *TestingManager::pausing = true;
  Windows().ShowWindow("Decor/WHeadStartBooster");
}

void SessionAssistant::ShowHelperWindow() {
  if (!FieldAssistant::IsPlayersTurn() || paused) return;
  StartRoutine(ShowCoveringPage("HelperPanel"));
  WrapperClass::LogEvent("Click Game Help");
}

void SessionAssistant::ShowFeedbackWindow() {
  if (!FieldAssistant::IsPlayersTurn()) return;
  // This is a window of its own: the board isn't re-sorted and paused isn't touched.
  Windows().ShowWindow("Game/WLevelFeedback");
  WrapperClass::LogEvent("Click Game Feedback");
}

// These three don't ask whose turn it is or whether the level is paused. The caller decides that
// the moment is right.
void SessionAssistant::Lose() { StartRoutine(ShowCoveringPage("Lose")); }
void SessionAssistant::ShowTournamentOnLoseInfo() { StartRoutine(ShowCoveringPage("ProgressLoseInfo")); }
void SessionAssistant::ShowStore() { StartRoutine(ShowCoveringPage("Store")); }

// A page may be tapped again while it comes or leaves: the first tap counts. By the next one a move may have begun.
void SessionAssistant::Continue() {
  if (!IsComingBack()) comingBack = StartRoutine(ShowField());
}
// The second part covers panels that still move after paused was cleared. While a page slides in,
// paused is true, so a tap on it is accepted and ShowField waits for the panels itself.
bool SessionAssistant::IsComingBack() const { return !comingBack.Done() || (!paused && !CPanel::AtRest()); }

Routine<> SessionAssistant::ShowField() {
  co_await Until(&CPanel::AtRest);
  // Read before the next line changes the current page, because its name is needed to find the
  // panel that leaves.
  const UIAssistant::Page* covering = UIAssistant::main->GetCurrentPage();
  UIAssistant::main->ShowPage("Field");
  paused = false;
  // Runs beside this routine: play may go on while the old panel is still sliding out, and the
  // board rises only afterwards.
  raising = StartRoutine(RaiseBoard(UIAssistant::main->FindPanel(covering->name)));
  AudioManager::Instance()->SetBGMVolume(1);  // it is low when the moves are out
  // Waited for, so that the head start boosters are on the board before the mode below lets it
  // match.
  if (FieldBoosters* boosters = FieldAssistant::main->boosters;
      boosters && !LevelData::Instance()->usedBoosterID.empty())
    co_await boosters->AddHeadStartBooster();
  SessionInfo::current->rule->SetMode(PlayingMode::Matching, true);
}

// A page that still leaves lies over the board.
Routine<> SessionAssistant::RaiseBoard(Ref<CPanel> page) {
  // A panel that wasn't found or has been destroyed also ends the wait, so the board can't stay
  // below for good.
  co_await While([page] { return page && page->object->IsActive(); });
  SortBoard(false);
}

void SessionAssistant::OnFrame() {
  // Refreshed every frame, because the turn passes without any event that reaches this class.
  for (Button* button : coveringButtons) button->answers = FieldAssistant::IsPlayersTurn();
  const Core* core = Core::Instance();
  if (!CPanel::AtRest() || !SessionInfo::IsIn(PlayingMode::Wait)) return;
  // Asked last, so that the escape key isn't claimed while panels move or the board is busy.
  if (!core || !core->windowManager->ClaimEscape()) return;
  // Whoever leaves the shop's page may be offered a film.
  if (WBuyBoosters* offer = FieldAssistant::main->wBuyBoosters; offer && offer->object->IsActiveInTree())
    offer->OnButtonClick("close");
  else if (paused)
    Continue();
  else
    Pause();
}

void SessionAssistant::OnPause(bool isPausing) {
  const Core* core = Core::Instance();
  // Only leaving the app pauses the level. Coming back changes nothing, and the player resumes
  // from the page. An open window or dialogue already holds the level, so no page is laid over it.
  if (!isPausing || !core || !core->windowManager || core->windowManager->CurrentActiveWindow()) return;
  if (!core->dialogueManager->IsShowing()) Pause();
}

// --- Ways out

void SessionAssistant::RestartLevel() { StartRoutine(RestartOnceAtRest()); }

// Panels may still slide out when the player taps.
Routine<> SessionAssistant::RestartOnceAtRest() {
  co_await Until(&CPanel::AtRest);
  // Each tap starts its own routine. One that wakes up when the load has begun ends here, before
  // LevelKind::Begin could count a second entry.
  if (Core::Instance()->isLoadingScene) co_return;
  LevelKind::Begin();
  // Lowercased first, so "US" and "us" both match.
  if (Utilities::ToLower(SaveManager::publicData().country) == "us") WrapperClass::LogEvent("US_player_start_level");
  Core::Instance()->LoadScene(SceneID::Match3Scene);
}

// Another tap, while the page still leaves, would lead one page further back.
void SessionAssistant::Leave() {
  // The exchange sets the flag and returns its old value: the first tap gets false and goes on,
  // the next gets true and stops. While the board is coming back the flag isn't touched, since the
  // first test already fails.
  if (!IsComingBack() && !std::exchange(hasLeftPage, true)) comingBack = StartRoutine(ShowPreviousPage());
}

Routine<> SessionAssistant::ShowPreviousPage() {
  co_await Until(&CPanel::AtRest);
  UIAssistant::main->ShowPreviousPage();
}

void SessionAssistant::Quit() {
  // RemoveSession sets the flag and nothing in this class clears it, so one instance quits once.
  if (isQuitting) return;
  // Asked before the field goes, and its goals with it.
  const std::shared_ptr<SessionInfo> session = SessionInfo::current.Share();
  // A missing session counts as won, which also keeps the report below from reading a null
  // pointer.
  const bool isWon = !session || session->IsCompleteTarget() || session->completeWithCheat;
  RemoveSession();
  if (!isWon) AttemptReport::Lost(*session);
  // Runs when the home scene stands. It captures nothing, so it doesn't depend on this assistant
  // still being there.
  const auto showNews = [] {
    WrapperClass::ShowAd(AdsID::Interstitial);
    if (const LevelKind& kind = LevelKind::Current(); kind.leadsBack()) HomePopUp::Open(kind.window);
  };
  Core::Instance()->LoadScene(SceneID::DecorScene, {.then = showNews});
}

void SessionAssistant::RemoveSession() {
  isQuitting = true;
  // Before the field goes, so that no routine wakes up later and reaches for a board that is no
  // longer there.
  StopRoutines();
  if (FieldAssistant::main) FieldAssistant::main->RemoveField();
  Project::ClearDelegates();
  SessionInfo::RemoveSavedSession();
  LevelKind::End();
  if (SessionInfo::current) SessionInfo::current->isPlaying = false;
  // The lockers are shared by all slot contents rather than owned by the session. Locks left in
  // them would carry over to the next board.
  ISlotContent::gravityLockers->Clear();
  ISlotContent::targetCollectionLockers->Clear();
}

void SessionAssistant::PlayNextLevel() {
  // A tap while panels move is dropped here, whereas RestartLevel keeps it and waits.
  if (CPanel::AtRest()) StartRoutine(ShowNextLevel());
}

Routine<> SessionAssistant::ShowNextLevel() {
  UIAssistant::main->ShowPage("LevelList");
  co_await Until(&CPanel::AtRest);
  // Silent, so browsing on to the next level sends no start event.
  LevelDesign::selected = ProfileAssistant::ChooseLevel(false);
  co_await NextFrame();
  UIAssistant::main->ShowPage("Field");
}

// --- The end of a level

void SessionAssistant::SkipCompleteBonusAnim() {
  // Only leaves a mark on the session. Whoever plays the bonus has to look at it.
  if (SessionInfo::current) SessionInfo::current->bonusSkipped = true;
}

void SessionAssistant::CheatComplete() {
  if (Settings::Get().cheatActivate) SessionInfo::current->rule->Complete();
}

void SessionAssistant::OnButtonClick(std::string_view name) {
  if (name != "ads_coin") return;
  // Registered before the ad is shown, so the reward finds its receiver however soon it is
  // granted.
  WrapperClass::SetOnRewardGranted({this, &SessionAssistant::OnCoinsDoubled});
  WrapperClass::ShowAd(AdsID::Neutral, AdsTarget::LevelCompleteBonus);
}

namespace {

// Runs a number up to its double behind an icon.
void ShowDoubled(Text* text, std::string_view icon, int amount, bool withSound) {
  if (!text) return;
  const std::string prefix = Utilities::GetIcon(icon) + " ";
  // Captured by value, as the tween outlives this call. An amount of 30 runs from 30 to 60: at
  // 40.7 it shows 40 and sounds, at 41.2 it shows 41 and is silent.
  TweenValue(text, static_cast<float>(amount), static_cast<float>(2 * amount), 1, [=](float value) {
    const int shown = static_cast<int>(value);
    text->SetText(prefix + std::to_string(shown));
    if (withSound && shown % 10 == 0) AudioAssistant::Shot("prize_tween");
  });
}

}  // namespace

void SessionAssistant::OnCoinsDoubled() {
  const SessionInfo& session = *SessionInfo::current;
  FieldAssistant& field = *FieldAssistant::main;
  ShowDoubled(field.earnedText, "money", session.bonusCoins, true);
  // The text runs to twice the bonus but the bonus is added once: for 40 coins the text ends on 80
  // and 40 are added here.
  Coins().Add(session.bonusCoins, false, {}, "ads_level_complete");
  Coins().KeepBack(session.bonusCoins);
  // The season's data is checked as well as the amount, because the icon's name comes from it.
  if (session.totalCouponEarned > 0 && Season().seasonalData) {
    ShowDoubled(field.earnedCouponText, Season().seasonalData->spriteName, session.totalCouponEarned, false);
    Coupons().Add(session.totalCouponEarned);
  }
  WrapperClass::LogEvent("Watch LevelComplete Ad");
  // Hidden after the reward, so the same button can't ask for another doubling.
  if (field.watchAdsButton) field.watchAdsButton->object->SetActive(false);
  const std::string coins = std::to_string(session.bonusCoins);
  LoyaltyFunctions::TrackAction("BONUS", {{"name", "ads_level_complete"}, {"rewards", "money:" + coins}, {"ad", "1"}});
  LoyaltyFunctions::TrackAction("REWARD_CLAIMED", {{"type", "Money"}, {"reason", "bonus"}, {"amount", coins}});
}
