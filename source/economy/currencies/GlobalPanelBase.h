#pragma once

#include <string_view>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector2.h"
#include "foundation/RegularData.h"

class GlobalPanelController;

// Base of every currency: one balance in the player's record, changed only here, so that panels and
// the cloud hear of each change.
class GlobalPanelBase : public Component {
 public:
  // From now on, rewards and prices of this currency go through here.
  void OnCreate() override;

  // Amounts within 0.001 of zero are ignored. The texts tell reports where the change came from.
  void Add(double amount, bool useAnimation = false, Vector2 fromPosition = {},
           std::string_view freeCollectionType = {}, std::string_view actionType = {});
  void Subtract(double amount, bool useAnimation = false, std::string_view actionType = {});
  virtual double GetValue() const = 0;

  // After the balance changed, with its new value.
  Event<double> valueChanged;

  void Init() {}
  // Binds the counter that shows this currency. Without `force` it waits while another is bound; a
  // forced one can keep the other to fall back on.
  void SetPanel(GlobalPanelController* /*panel*/, bool /*force*/ = false, bool /*setFallbackPanelIfForce*/ = false) {}
  void SetPanelToNull(bool /*force*/ = false) {}
  // Nothing flies any more.
  void KillAllTweenAndDeactive() {}

 protected:
  virtual void SetValue(double value) = 0;
  // What reward texts call this currency, if they know it.
  virtual RegularType Kind() const { return RegularType::None; }
};
