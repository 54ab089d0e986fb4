#pragma once

#include <string_view>

#include "engine/Component.h"
#include "engine/RunState.h"

class Button;
class Text;

// The page after the last move: five more for gems, or giving up. Each time that the player goes on, the
// next five cost more and bring more boosters along.
class WLevelFailed final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

  // Gems, by how often the player went on before.
  static int GetCost(int currentTier);
  // "play" buys, "giveup" gives up.
  void OnButtonClicked(std::string_view btnName);

  // The level waits for it.
  bool isShowing = false;
  // The last attempt lacked little.
  static inline RunState<bool> wasClose;

  Ref<Text> titleText;
  Ref<SceneObject> plusText;
  Ref<SceneObject> goalTemplate;     // copied for each goal
  Ref<SceneObject> boosterTemplate;  // copied for each booster
  Ref<Button> playOnButton;
  Ref<SceneObject> weeklyEventWarning;
  Ref<SceneObject> offer, eventOver;  // one takes the other's place

 private:
  static bool IsClose();
  void ShowPrice();
  void ShowGoals();
  void ShowBoosters();
  void Buy();
  void GiveUp();
  static bool CanOfferFreeMoves();

  int tier = 0;
  bool blockClick = false;
};
