#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector2.h"
#include "foundation/BalanceReport.h"
#include "foundation/CloudValue.h"
#include "foundation/GlobalPanelType.h"
#include "foundation/RegularData.h"

class GlobalPanelController;

// Base of every currency: one balance in the player's record, changed only here, so that the save, the
// cloud, reports and the counters on the screen hear of each change.
class GlobalPanelBase : public Component {
 public:
  // From now on, rewards and prices of this currency go through here.
  void OnCreate() override;

  // --- The balance. Amounts within 0.001 of zero change nothing, and none sinks below zero. The texts
  // tell reports where the change came from; without one there is no report. With animation the icons
  // fly from a point of the world to the counter.
  void Add(double amount, bool useAnimation = false, Vector2 fromPosition = {},
           std::string_view freeCollectionType = {}, std::string_view actionType = {});
  // Callers check first whether there is enough.
  void Subtract(double amount, bool useAnimation = false, std::string_view actionType = {});
  // Pays a price, or changes nothing and gives false.
  bool TrySubtract(double amount, bool useAnimation = false, std::string_view actionType = {});
  bool HasAmount(double amount) const { return GetValue() >= amount; }
  virtual double GetValue() const = 0;
  std::string GetValueText() const;

  // After a price was paid or something was added, were it next to nothing: the new balance and the
  // one before.
  Event<double, double> ValueChanged;
  // After each change.
  Event<> OnValueUpdated;

  // --- The counter on the screen
  void Init() {}
  // Binds the counter that shows this currency. Without `force` it waits while another is bound; a
  // forced one can keep the other to fall back on.
  void SetPanel(GlobalPanelController* /*panel*/, bool /*force*/ = false, bool /*setFallbackPanelIfForce*/ = false) {}
  void SetPanelToNull(bool /*force*/ = false) {}
  // Nothing flies any more.
  void KillAllTweenAndDeactive() {}

  virtual GlobalPanelType Type() const = 0;

 protected:
  // Also takes what belongs to the balance along, such as the points spent.
  virtual void SetValue(double value) = 0;
  // The members of the record that SetValue changes.
  virtual CloudValues CloudCopy() const = 0;
  // What reward texts call this currency, if they know it.
  virtual RegularType Kind() const { return RegularType::None; }
  // Something came, or went if it is negative.
  virtual void OnChanged(int /*amount*/) {}

 private:
  double Counted(double amount) const;
  void Change(double balance);
  BalanceReport ReportOf(double before, double earned, double spent) const;
};
