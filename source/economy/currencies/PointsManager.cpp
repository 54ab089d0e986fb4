#include "economy/currencies/PointsManager.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

static const Registered<PointsManager> registered;

double PointsManager::GetValue() const { return SaveManager::playerData().privateData.totalPoints; }
void PointsManager::SetValue(double value) {
  SaveManager::playerData().privateData.totalPoints = static_cast<int>(value);
}
