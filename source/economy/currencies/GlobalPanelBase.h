#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector2.h"
#include "foundation/BalanceReport.h"
#include "foundation/GlobalPanelType.h"
#include "foundation/RegularData.h"

class GlobalPanelController;
class ObjectPool;

// Base of every currency: one balance in the player's record, changed only here, so that the save, the
// cloud, reports and the counters on the screen hear of each change. SeasonalCurrencyManager is the simplest.
//
// A new one takes
//   - its names in GlobalPanelType.h and, as a reward and a price, in RegularData.h and RewardTexts.cpp
//   - its balance in the record: PrivateData.h, PrivateData.cpp, and among the deeds in RecordMirror.cpp
//   - its manager, which Core.h has and Core.cpp adds and starts, beside the others
//   - its row in Currency.cpp, the picture named there in assets/pictures/sprites.txt, and the counter below
//     assets/templates/AllScene
// TestCurrencies.cpp goes over all that the core has, and tells what one lacks.
class GlobalPanelBase : public Component {
 public:
  // The manager of a currency. None for a type that the game doesn't have, and while the game quits.
  static GlobalPanelBase* Of(GlobalPanelType type);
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

  // --- What was earned away from home: counters leave it out until it has arrived.
  void KeepBack(double amount) { keptBack += amount; }
  // Another screen has shown how that much of it came.
  void NoteArrived(double amount) { keptBack = std::max(keptBack - amount, 0.0); }
  void LetArrive(Vector2 fromPosition);
  double GetShownValue() const { return GetValue() - keptBack; }

  // --- The counter on the screen. An animated change is always seen: when no counter is, or a window
  // covers it, one comes in for as long as it takes.
  void Init();
  // Binds the counter that changes are shown on. Without `force` it waits while another is bound; a
  // forced one can keep the other to fall back on.
  void SetPanel(GlobalPanelController* newPanel, bool force = false, bool setFallbackPanelIfForce = false);
  // Lets go of it, without `force` only once it has come to rest, and falls back.
  void SetPanelToNull(bool force = false);
  GlobalPanelController* Panel() const { return panel; }
  // A counter that comes in over all windows and stays until it is let go. It covers the home's own, or hangs at the
  // left margin where there is no other.
  GlobalPanelController* ShowPanelAboveWindows(bool isAlone = false);
  // The bound counter came to rest: what waited for that can happen.
  void OnPanelAtRest();
  // Nothing flies any more.
  void KillAllTweenAndDeactive();
  // A counter went, so the others of this currency show the balance at once.
  Event<> OnDisplayUpdated;

  virtual GlobalPanelType Type() const = 0;
  // What reward texts call this currency, if they know it.
  virtual RegularType Kind() const { return RegularType::None; }

 protected:
  // Also takes what belongs to the balance along, such as the points spent.
  virtual void SetValue(double value) = 0;
  // Whether the analytics service hears of gains, and of losses.
  virtual bool IsReported(bool /*isGain*/) const { return true; }
  // Something came, or went if it is negative.
  virtual void OnChanged(int /*amount*/) {}

 private:
  double Counted(double amount) const;
  void Change(double balance);
  BalanceReport ReportOf(double before, double earned, double spent) const;

  void FindPanel();
  Ref<GlobalPanelController> TakeFallback();
  void Bind(GlobalPanelController* newPanel);
  void ShowGain(double amount, Vector2 fromPosition);
  void ShowLoss(double amount);
  // Only to a counter that is there anyway.
  void FlyToPanel(double amount, Vector2 fromPosition);
  void LetIconsFly(int count, Vector2 from, float pause = 0);
  std::string Icon() const;

  Ref<GlobalPanelController> panel;
  Ref<GlobalPanelController> newPanelToSet;                // waits until the bound one rests
  std::vector<Ref<GlobalPanelController>> fallbackPanels;  // the next one last
  bool setToNull = false;                                  // to be let go once it rests
  Ref<ObjectPool> imagePool;
  double keptBack = 0;
};
