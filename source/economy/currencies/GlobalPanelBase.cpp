#include "economy/currencies/GlobalPanelBase.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/SaveManager.h"
#include "foundation/Stock.h"

namespace {
constexpr double least = 0.001;
}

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

void GlobalPanelBase::Add(double amount, bool, Vector2, std::string_view, std::string_view) {
  if (std::abs(amount) < least) return;
  SetValue(std::min<double>(GetValue() + amount, std::numeric_limits<int>::max()));
  SaveManager::SaveGame();
  valueChanged(GetValue());
}

void GlobalPanelBase::Subtract(double amount, bool useAnimation, std::string_view actionType) {
  Add(-amount, useAnimation, {}, {}, actionType);
}
