#pragma once

#include <vector>

#include "engine/Component.h"

class BoosterButton;
class IBooster;

// The buttons of the boosters that the player can use in this level, made anew whenever it is shown.
class BoosterPanel final : public Component {
 public:
  enum class Type { SingleUse, MultipleUse };

  void Describe(Fields& f) override;
  void OnEnable() override;

  // Some boosters are only for certain rules or goals.
  static bool Validate(IBooster* booster);
  // Draws attention to those that the player owns, one after the other.
  void TweenAllBoosters();

  Ref<BoosterButton> button;  // a template of the board's registry
  Type type = Type::MultipleUse;
  std::vector<Ref<BoosterButton>> allButtons;

 private:
  bool IsOfType(IBooster* booster) const;
};
