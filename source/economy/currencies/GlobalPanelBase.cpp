/*
 * Does the arithmetic for every currency and tells the rest of the game about it. Add and Subtract
 * read the old balance, clamp the new one, store and save it through Change, then send reports,
 * move the counter and raise OnValueUpdated. Derived classes supply the storage through GetValue
 * and SetValue and get OnChanged at the end.
 */
#include "economy/currencies/GlobalPanelBase.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "economy/currencies/Currency.h"
#include "economy/currencies/GlobalPanelController.h"
#include "engine/EnumNames.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"

namespace {

constexpr double least = 0.001f;
constexpr double most = std::numeric_limits<int>::max();

// Clamped first, because converting a double outside the range of int is undefined. Fractions are
// cut towards zero: 2.7 gives 2.
int Whole(double amount) { return static_cast<int>(std::clamp(amount, -most, most)); }

}  // namespace

GlobalPanelBase* GlobalPanelBase::Of(GlobalPanelType type) {
  // The check for quitting comes first, so that Core::Instance isn't called during shutdown.
  const Core* core = *Core::isQuitting ? nullptr : Core::Instance();
  return core ? Currency::Of(type).manager(*core) : nullptr;
}

void GlobalPanelBase::OnCreate() {
  // A currency that reward texts don't know leaves Stock untouched.
  if (Kind() == RegularType::None) return;
  const Ref<GlobalPanelBase> currency = this;
  Stock::Of(Kind()) = {
      [=](const RegularData& reward) { currency->Add(reward.amount); },
      [=](const RegularData& price, const std::string& actionType) {
        currency->Subtract(price.amount, true, actionType);
      },
      [=](const RegularData&) { return currency->GetValue(); },
      [=](const RegularData& reward, Vector2 from) { currency->FlyToPanel(reward.amount, from); },
  };
}

std::string GlobalPanelBase::GetValueText() const { return Utilities::AddCommas(GetValue()); }

// Only coins have fractions.
double GlobalPanelBase::Counted(double amount) const {
  return Type() == GlobalPanelType::Money ? amount : std::trunc(amount);
}

void GlobalPanelBase::Add(double amount, bool useAnimation, Vector2 fromPosition, std::string_view freeCollectionType,
                          std::string_view actionType) {
  const double before = GetValue();
  if (std::abs(amount) > least) {
    if (useAnimation) FindPanel();
    // A negative amount is allowed but stops at zero: 3 with -5 gives 0. At the upper end the
    // balance still fits an int.
    Change(std::clamp(before + Counted(amount), 0., most));
    if (IsReported(true)) {
      // Carries the amount asked for, even where the clamp let less through.
      const BalanceReport report = ReportOf(before, amount, 0);
      report.SendCollection(freeCollectionType);
      report.SendAction(actionType);
    }
    if (useAnimation)
      ShowGain(amount, fromPosition);
    else if (panel)
      panel->UpdateValue();
    OnValueUpdated();
  }
  // Outside the condition on purpose of its contract: listeners are also told of an amount next to
  // nothing, with both values equal.
  ValueChanged(GetValue(), before);
  OnChanged(Whole(amount));
}

void GlobalPanelBase::Subtract(double amount, bool useAnimation, std::string_view actionType) {
  if (std::abs(amount) > least) {
    const double before = GetValue();
    // Spending ends the holding back, so the counter shows the true balance. With 100 owned, 20
    // kept back and 30 spent it shows 70, not 50.
    keptBack = 0;
    if (useAnimation) FindPanel();
    Change(std::clamp(before - Counted(amount), 0., most));
    if (IsReported(false)) ReportOf(before, 0, amount).SendAction(actionType);
    if (useAnimation) ShowLoss(amount);
    OnValueUpdated();
  }
  OnChanged(-Whole(amount));
}

bool GlobalPanelBase::TrySubtract(double amount, bool useAnimation, std::string_view actionType) {
  if (!HasAmount(amount)) return false;
  const double before = GetValue();
  Subtract(amount, useAnimation, actionType);
  // Raised here and not in Subtract, so a direct call of Subtract reaches only OnValueUpdated.
  ValueChanged(GetValue(), before);
  return true;
}

void GlobalPanelBase::Change(double balance) {
  SetValue(balance);
  // Follows SetValue, so the save already contains the new balance.
  SaveManager::SaveGame();
}

// `before` has to be passed in, since the balance has changed by the time the report is made.
// Gains are cut to whole numbers, while `spent` keeps its fraction.
BalanceReport GlobalPanelBase::ReportOf(double before, double earned, double spent) const {
  return {.currency = std::string(EnumName(Type())),
          .before = before,
          .level = SaveManager::publicData().currentLevelPlayed,
          .earned = Whole(earned),
          .spent = spent};
}
