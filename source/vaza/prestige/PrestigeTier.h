#pragma once

#include "engine/Component.h"
#include "vaza/prestige/PrestigeManager.h"

class Text;

// One gift over the prestige bar: still to come, ready to be claimed, or the player's already.
class PrestigeTier final : public Component {
 public:
  void Describe(Fields& f) override;

  enum class State { ToCome, Ready, Claimed };
  void Show(const PrestigeManager::RoomRewardAndRequirement& tier, State state);
  // Claimed just now: ticks land on the rewards.
  void PlayClaimed();
  // Tapped.
  void Claim();

  int no = 0;

  Ref<SceneObject> rewardTemplate;
  Ref<SceneObject> plate;
  Ref<SceneObject> readyMarks;
  Ref<SceneObject> claimButton;
  Ref<Text> target;

 private:
  void SetState(State newState);
  State state = State::ToCome;
};
