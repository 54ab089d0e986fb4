#include "economy/currencies/GlobalPanelBase.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "backend/cloud/BackendManager.h"
#include "engine/EnumNames.h"
#include "foundation/BalanceReport.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"
#include "foundation/Utilities.h"

namespace {

constexpr double least = 0.001f;
constexpr double most = std::numeric_limits<int>::max();

}  // namespace

void GlobalPanelBase::OnCreate() {
  if (Kind() == RegularType::None) return;
  const Ref<GlobalPanelBase> currency = this;
  Stock::Of(Kind()) = {
      [=](const RegularData& reward) { currency->Add(reward.amount); },
      [=](const RegularData& price, const std::string& actionType) {
        currency->Subtract(price.amount, true, actionType);
      },
      [=](const RegularData&) { return currency->GetValue(); },
  };
}

std::string GlobalPanelBase::GetValueText() const { return Utilities::AddCommas(GetValue()); }

// Only coins have fractions.
double GlobalPanelBase::Counted(double amount) const {
  return Type() == GlobalPanelType::Money ? amount : std::trunc(amount);
}

void GlobalPanelBase::Add(double amount, bool, Vector2, std::string_view freeCollectionType,
                          std::string_view actionType) {
  const double before = GetValue();
  if (std::abs(amount) > least) {
    Change(std::clamp(before + Counted(amount), 0., most));
    const BalanceReport report = ReportOf(before, amount, 0);
    report.SendCollection(freeCollectionType);
    report.SendAction(actionType);
    OnValueUpdated();
  }
  ValueChanged(GetValue(), before);
  OnChanged(static_cast<int>(amount));
}

void GlobalPanelBase::Subtract(double amount, bool, std::string_view actionType) {
  if (std::abs(amount) > least) {
    const double before = GetValue();
    Change(std::clamp(before - Counted(amount), 0., most));
    ReportOf(before, 0, amount).SendAction(actionType);
    OnValueUpdated();
  }
  OnChanged(-static_cast<int>(amount));
}

bool GlobalPanelBase::TrySubtract(double amount, bool useAnimation, std::string_view actionType) {
  if (!HasAmount(amount)) return false;
  const double before = GetValue();
  Subtract(amount, useAnimation, actionType);
  ValueChanged(GetValue(), before);
  return true;
}

void GlobalPanelBase::Change(double balance) {
  SetValue(balance);
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData(CloudCopy());
}

BalanceReport GlobalPanelBase::ReportOf(double before, double earned, double spent) const {
  return {.currency = std::string(EnumName(Type())),
          .before = before,
          .level = SaveManager::playerData().publicData.currentLevelPlayed,
          .earned = static_cast<int>(earned),
          .spent = spent};
}
