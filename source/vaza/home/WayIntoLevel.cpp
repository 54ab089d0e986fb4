/*
 * Covers the home, begins the level and loads its scene behind the cover. Go runs the steps in
 * order: it waits for bubbles and panels to leave, lowers garden, veil and sign onto Core's top
 * canvas, and calls LevelKind::Begin only when the garden stands still. The sign then hangs for a
 * while, shorter if somebody taps. Its way up ends with isSignGone, the flag that lets the loaded
 * scene proceed.
 */
#include "vaza/home/WayIntoLevel.h"

#include "economy/offers/BoosterShopManager.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Random.h"
#include "engine/Rectangle.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "engine/Tween.h"
#include "events/EventPanel.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/VotingService.h"
#include "session/LevelKind.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/SceneID.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WayIntoLevel>;

void WayIntoLevel::Describe(Fields& f) { f("garden", garden)("veil", veil)("sign", sign)("signs", signs); }

Routine<> WayIntoLevel::Go() {
  Core& core = *Core::Instance();
  Windows().CloseActiveWindow();
  Tooltips().KillAllTweenAndDeactive();
  co_await While([home = Ref(object->Get<DecorSceneController>())] {
    return home->decorShopManager->isHidingBubble || !EventPanel::Instance().tweenedOut || !BoosterShop().tweenedout;
  });

  LowerSign();
  co_await While([this] { return garden->IsTweening(); });
  LevelKind::Begin();
  const bool isInAHurry = co_await TapWithin(1);
  // Copies of the Refs, as raiseCurtain is tied to Core and doesn't reach through this component.
  const std::vector<Ref<SceneObject>> curtain{veil->object, sign->object, garden->object};
  const auto raiseCurtain = [curtain] {
    Core::Instance()->SetBlockInput(false);
    for (SceneObject* part : curtain) part->Destroy();
  };
  // Says no until the sign has gone up; if this component no longer exists it says yes, as nobody
  // could set the flag any more.
  core.LoadScene(SceneID::Match3Scene, {.canProceed = [self = Ref(this)] { return !self || self->isSignGone; },
                                        .then = {&core, raiseCurtain},
                                        .withLoadingScreen = false});
  // Without a tap the sign hangs 1 + 3 seconds before it rises; a tap in the first second skips
  // the other three, and a later one cuts them short.
  if (!isInAHurry) co_await TapWithin(3);
  TweenAlpha(veil->object, 0, 0.5f);
  TweenAnchoredY(sign->object, Screen::Size().y, 0.4f).OnDone(this, [this] { isSignGone = true; });
}

// Waits that long, or until somebody taps who wants to play. Buttons hear nothing meanwhile.
Routine<bool> WayIntoLevel::TapWithin(float seconds) {
  const double end = Clock::Time() + seconds;
  co_await Until([end] { return Input::WentDown() || Clock::Time() >= end; });
  // A tap after 0.4 of 1 second gives true; running out of time gives false, even if a tap falls
  // into that same frame.
  co_return Clock::Time() < end;
}

namespace {

// The first levels each have a sign of their own. None comes twice running.
const Sprite* ChooseSign(std::vector<const Sprite*> signs) {
  static RunState<const Sprite*> last;
  const auto level = static_cast<std::size_t>(SaveManager::publicData().currentLevelPlayed);
  const Sprite* own = level < signs.size() ? signs[level] : nullptr;
  // The list is a copy, so removing the last sign shown leaves the component's own list whole.
  std::erase(signs, *last);
  // Level 1 played twice in a row shows signs[1], then a random other one.
  return *last = own && own != *last ? own : Random::Choice(signs);
}

// Half of the time, the sign of a design contest that takes designs or votes. None without one.
const Sprite* ChooseContestSign() {
  const VotingSetting* contest = VotingService::Instance()->Visible();
  if (!contest || !SaveManager::privateData().hasSeenFreeDecorTutorial || Random::Range(0, 2) > 0) return nullptr;
  switch (contest->PhaseNow()) {
    case Phase::SUBMISSION: return Sprite::Find("submission_loading");
    case Phase::VOTING: return Sprite::Find("voting_loading");
    default: return nullptr;
  }
}

}  // namespace

void WayIntoLevel::LowerSign() {
  SceneObject* canvas = Core::Instance()->topLayerCanvasGO;
  canvas->SetActive(true);
  for (SceneObject* part : {garden->object, veil->object, sign->object}) {
    part->SetParent(canvas, SceneObject::Keeping::Local);
    part->SetActive(true);
  }
  const Sprite* ofContest = ChooseContestSign();
  sign->sprite = ofContest ? ofContest : ChooseSign(signs);
  sign->SetNativeSize();
  sign->object->Rect()->anchoredPosition = {0, Screen::Size().y};
  TweenAnchoredY(sign->object, 0, 0.5f).OnDone(this, [] { AudioManager::PlayEffect("single_knock"); });
  veil->color.a = 0;
  TweenAlpha(veil->object, 0.6f, 0.5f);
  garden->TweenIn();
}
