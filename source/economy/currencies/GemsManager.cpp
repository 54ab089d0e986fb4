#include "economy/currencies/GemsManager.h"

#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

static const Registered<GemsManager> registered;

double GemsManager::GetValue() const { return SaveManager::playerData().privateData.totalGems; }
void GemsManager::SetValue(double value) { SaveManager::playerData().privateData.totalGems = static_cast<int>(value); }

bool GemsManager::TrySubtract(int amount, GemSpending spending, bool useAnimation, std::string_view actionType) {
  if (GetValue() < amount) {
    Core::Instance()->windowManager->ShowWindow("Decor/WShop");
    return false;
  }
  Subtract(amount, useAnimation, actionType);
  WrapperClass::LogEvent("GemSpend " + std::string(EnumName(spending)));
  return true;
}
