/*
 * Fills the result view of a special level with the rewards of the level of the day and lets their
 * icons pop up in turn. InitReward copies a row for each reward and keeps the rows in rewardList,
 * which TweenRewardItem then walks, so it has to run before StartTweenReward.
 */
#include "session/levelend/CustomResult.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "foundation/Outside.h"
#include "foundation/RegularData.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"

template struct Registered<CustomResult>;

void CustomResult::Describe(Fields& f) {
  f("rewardTemplete", rewardTemplete)("lightTr", lightTr)("rewardText", rewardText);
  f("customResultText", customResultText);
}

void CustomResult::OnFirstFrame() { customResultText->SetText(outside->translate("awesome", "Awesome!")); }

void CustomResult::InitReward() {
  rewardList.clear();
  // Rows of an earlier call go first, so that calling again doesn't double the rewards.
  ClearRows(*rewardTemplete);
  std::string text;
  for (const RegularData& reward : LevelOfTheDay::Instance().rewardsList) {
    SceneObject* item = CopyRow(*rewardTemplete);
    item->Find("icon")->Get<Image>()->sprite = Core::Instance()->IconSprite(reward.texture);
    rewardList.push_back(item);
    // Two rewards read as icon and amount, a plus sign, then icon and amount.
    text += (text.empty() ? "" : " + ") + Utilities::GetIcon(reward.texture) + " " + reward.amountString;
  }
  rewardText->SetText(text);
  rewardTemplete->SetActive(false);
}

ClipPlayer* CustomResult::PlayCustomResultAnimation() {
  auto* player = object->Get<ClipPlayer>();
  if (player) player->Play("custom result");
  return player;
}

void CustomResult::StartTweenReward() { reveal = StartRoutine(TweenRewardItem()); }
void CustomResult::StopTweenReward() { reveal.Stop(); }

Routine<> CustomResult::TweenRewardItem() {
  lightTr->SetLocalScale(0);
  TweenScale(lightTr, 1.3f, 0.3f);
  // Walks a copy, because InitReward may empty rewardList while the routine is waiting.
  for (const Ref<SceneObject>& item : std::vector(rewardList)) {
    item->SetActive(true);
    SceneObject* icon = item->Find("icon");
    // Shrunk before the wait, so that the icon isn't seen at full size before it grows.
    icon->SetLocalScale(0);
    co_await Seconds(0.3f);
    TweenScale(icon, 0.9f, 0.3f);
  }
}
