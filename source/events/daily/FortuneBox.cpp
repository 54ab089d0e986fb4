/*
 * Shows how far the box has filled, opens it at a tap and pays its gems. Open only starts the
 * clip; the clip calls PayOut by the name given in Describe, and the payment is made there.
 * Between the two isOpening stays set, which makes further taps do nothing.
 */
#include "events/daily/FortuneBox.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/ParticleSystem.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/daily/FortuneWheel.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"

template struct Registered<FortuneBox>;

void FortuneBox::Describe(Fields& f) {
  f("fill", fill)("count", count)("picture", picture);
  f.Operation<&FortuneBox::PayOut>("PayOut", this);
}

void FortuneBox::UpdateBoxFill() {
  const FortuneWheel& wheel = FortuneWheel::Instance();
  const int spins = wheel.CurrentClaimCount();
  count->SetText(std::to_string(spins) + "/" + std::to_string(FortuneWheel::BOX_TARGET));
  // Three spins of five fill it to 0.6.
  const float full = static_cast<float>(spins) / FortuneWheel::BOX_TARGET;
  TweenValue(this, fill->Value(), full, 0.75f, [this](float value) { fill->SetValue(value); })
      .RealTime()
      .OnDone(this, [this] {
        // Asked when the bar has arrived, not when it starts: the box may have been tapped in the
        // meantime.
        if (!isOpening && FortuneWheel::Instance().BoxCanClaim()) picture->Play("BoxIsFull");
      });
}

void FortuneBox::Open() {
  if (isOpening || !FortuneWheel::Instance().BoxCanClaim()) return;
  isOpening = true;
  picture->Play("BoxOpens");
}

// The gems and the empty box are saved together.
void FortuneBox::PayOut() {
  const std::vector<RegularData> gems = FortuneWheel::RandomBoxReward();
  {
    const SaveManager::Together together;
    Utilities::AddRegular(gems, true, object->Position(), {.freeCollectionType = "fortune_box"});
    FortuneWheel::Instance().ClaimWheelBox();
  }
  picture->object->Get<ParticleSystem>()->Play();
  isOpening = false;
  // The count is zero by now, so the bar runs back to empty.
  UpdateBoxFill();
  LoyaltyFunctions::TrackBonus("fortune_box", gems);
}
