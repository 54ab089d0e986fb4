/*
 * Gives event features two places on the level's screen, one for counters and one for prizes, and
 * fills the treasure chest after a win. SetUpWidgets clears what the level before has left and
 * then tells the features that the field is made. They hang counters at once, or through HangOnce
 * when their condition comes true later. StartAnimateIAPChest only reads the offer and starts the
 * animation, which runs on by itself.
 */
#include "session/FieldEvents.h"

#include "economy/offers/IAPChest.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "session/FieldAssistant.h"
#include "shell/AudioManager.h"
#include "shell/Feature.h"
#include "shell/TooltipManager.h"

template struct Registered<FieldEvents>;

void FieldEvents::Describe(Fields& f) { f("counters", counters)("prizes", prizes); }

SceneObject* FieldEvents::AddCounter(std::string_view path) const { return Templates::Make(path, counters); }
SceneObject* FieldEvents::AddPrize(std::string_view path) const { return Templates::Make(path, prizes); }

void FieldEvents::TakePersonsPlace() {
  if (const ClipPlayer* feast = FieldAssistant::main->starAnimation)
    feast->object->FindBelow("Person")->SetActive(false);
}

// Another level in the same scene begins with none.
void FieldEvents::SetUpWidgets() {
  // A routine still waiting from the last level would otherwise hang its counter into this one.
  for (RunningRoutine& routine : awaited) routine.Stop();
  awaited.clear();
  for (SceneObject* counter : counters->Children()) counter->Destroy();
  // Comes after the clearing, or the counters that features hang in answer would be destroyed with
  // the old ones.
  Feature::Tell(&Feature::Moments::onFieldMade);
}

static Routine<> Hang(std::function<bool()> holds, void (*hang)()) {
  co_await Until(std::move(holds));
  hang();
}
// The handle is kept so that SetUpWidgets can stop the wait. `hang` is called once at most.
void FieldEvents::HangOnce(std::function<bool()> holds, void (*hang)()) {
  awaited.push_back(StartRoutine(Hang(std::move(holds), hang)));
}

void FieldEvents::TryShowTooltip() const {
  // Counters are asked in their order, and the first that has something to say ends the round, so
  // two tooltips never come from one call.
  for (const SceneObject* counter : counters->Children())
    if (auto* news = counter->Get<ExplainsItself>(); news && news->ExplainOnce()) return;
}

void FieldEvents::Explain(const SceneObject& counter, std::string_view text) {
  constexpr float besideBoard = 390, clearOfNumber = 0.66f;
  Tooltips().ShowTooltip("", text, counter.Position(), TooltipArrow::TOP, besideBoard, clearOfNumber);
}

// --- The treasure chest

bool FieldEvents::StartAnimateIAPChest() {
  const IAPChest& chest = IAPChest::Instance();
  if (!chest.HasActiveOffer()) return false;
  // The gems of the win are already in the progress: 120 with 20 from this win means the count
  // starts at 100. If the win added none, the chest is taken as full before.
  StartRoutine(FillChest(chest.gemsOfWin == 0, chest.CurrentOfferProgress() - chest.gemsOfWin));
  return true;
}

// A full one takes no more: the gems roll past it.
Routine<> FieldEvents::FillChest(bool wasFull, int progressBefore) {
  const Ref<SceneObject> gain = AddPrize("Level/ChestGain");
  const Ref<SceneObject> chest = gain->Find("Chest");
  auto* amount = gain->Find("Gems")->GetBelow<Text>();
  const auto show = [amount](int gems) { amount->SetText(Utilities::GetIcon("gem") + " " + std::to_string(gems)); };
  show(progressBefore);
  const float place = gain->Rect()->anchoredPosition.x;
  // Remembers the template's place first, then slides in to it from x -300.
  gain->Rect()->anchoredPosition.x = -300;
  co_await TweenAnchoredX(gain, place, 1).Ease(Ease::OutSine);
  constexpr int gems = 5;
  for (int i = 0; i < gems; ++i) {
    SceneObject* gem = CopyRow(*gain->Find("Gem"));
    gem->SetActive(true);
    // The gems start 0.15 seconds apart, so the fifth starts after 0.6 and lands after 1.3. For a
    // full chest they aim at another point and make another sound.
    TweenPosition(gem, wasFull ? Vector2{60, -420} : Vector2{0, 20}, 0.7f)
        .Delay(0.15f * static_cast<float>(i))
        .Ease(Ease::InQuad)
        .OnDone(this, [gem, wasFull] {
          AudioManager::PlayEffect(wasFull ? "single_knock" : "prize_tween");
          gem->Destroy();
        });
  }
  // The first gem lands after 0.7 seconds; the number starts to rise just after it, while others
  // are still flying.
  co_await Seconds(0.8f);
  const IAPChest& offer = IAPChest::Instance();
  const int now = offer.CurrentOfferProgress();
  if (!wasFull)
    co_await TweenValue(gain, static_cast<float>(progressBefore), static_cast<float>(now), 1.5f, [show](float count) {
      show(static_cast<int>(count));
    }).Ease(Ease::OutSine);
  // Stands after the count, which would write its numbers over the word.
  if (offer.IsFull()) amount->SetText(outside->translate("full", "Full"));
  PunchScale(chest, {0.1f, 0.1f}, 0.5f);
}
