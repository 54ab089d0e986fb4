/*
 * Draws one gift marker on the prestige bar and passes a tap on it to the window. Show fills in
 * points and rewards, then SetState picks the marks, button, shade and ticks. Claim goes to
 * WPrestige, which pays out and calls PlayClaimed; that leaves Ready at once, so a second tap does
 * nothing.
 */
#include "vaza/prestige/PrestigeTier.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/RewardTexts.h"
#include "shell/widgets/RewardView.h"
#include "vaza/prestige/WPrestige.h"

template struct Registered<PrestigeTier>;

void PrestigeTier::Describe(Fields& f) {
  f("rewardTemplate", rewardTemplate)("plate", plate)("readyMarks", readyMarks)("claimButton", claimButton);
  f("target", target);
  f.Operation<&PrestigeTier::Claim>("Claim", this);
}

void PrestigeTier::Show(const PrestigeManager::RoomRewardAndRequirement& tier, State newState) {
  no = tier.no;
  target->SetText(std::to_string(tier.reqPoint));
  const auto rewards = Utilities::ParseRegular(tier.rewards);
  FillRows(*rewardTemplate, rewards, RewardView::Fill);
  Rectangle& area = *plate->Rect();
  // The plate starts as wide as one reward: three make it three times as wide, none leaves it as
  // it is. The present width is multiplied, so Show expects a marker that wasn't filled before.
  area.SetSize({area.Size().x * std::max<std::size_t>(rewards.size(), 1), area.Size().y});
  SetState(newState);
}

void PrestigeTier::SetState(State newState) {
  state = newState;
  readyMarks->SetActive(state == State::Ready);
  claimButton->SetActive(state == State::Ready);
  const Color shade = state == State::Ready ? Color{} : Color{0.5f, 0.5f, 0.5f};
  for (Image* part : {plate->Get<Image>(), plate->Find("Arrow")->Get<Image>()}) part->color = shade;
  for (SceneObject* reward : rewardTemplate->Parent()->Children()) {
    reward->FindBelow("Picture")->SetActive(state != State::Claimed);
    reward->FindBelow("Amount")->SetActive(state != State::Claimed);
    reward->FindBelow("Clear")->SetActive(state == State::Claimed);
  }
}

void PrestigeTier::PlayClaimed() {
  SetState(State::Claimed);
  for (SceneObject* reward : rewardTemplate->Parent()->Children()) {
    SceneObject* tick = reward->FindBelow("Clear");
    // The tick starts invisible and half as large again, then fades in while it shrinks to its
    // normal size.
    tick->SetLocalScale(1.5f);
    tick->Get<Image>()->color.a = 0;
    TweenAlpha(tick, 1, 0.5f).Delay(0.1f);
    TweenScale(tick, 1, 0.5f).Delay(0.1f).Ease(Ease::InExpo);
  }
}

void PrestigeTier::Claim() {
  if (state == State::Ready) object->GetAbove<WPrestige>()->OnRewardClick(*this);
}
