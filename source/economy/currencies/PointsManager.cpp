/*
 * Keeps the points in the player's private save data and opens them to the event bus. Bus events
 * are unpacked and passed to the inherited Add and TrySubtract, so both ways of changing the
 * balance share one path.
 */
#include "economy/currencies/PointsManager.h"

#include <algorithm>

#include "engine/Classes.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"

template struct Registered<PointsManager>;

PointsManager& Points() { return *Core::Instance()->pointsManager; }

void PointsManager::OnCreate() {
  EventBus::Instance().Subscribe<&PointsManager::OnAdd>(EventBusType::ADD_CURRENCY_POINTS, this);
  EventBus::Instance().Subscribe<&PointsManager::OnSubtract>(EventBusType::SUBSTRACT_CURRENCY_POINTS, this);
}

void PointsManager::OnAdd(EventBusData::PointsManagerAddData points) {
  Add(points.amount, points.useAnimation, points.fromPosition);
}
void PointsManager::OnSubtract(EventBusData::PointsManagerSubstractData points) {
  TrySubtract(points.amount, points.useAnimation);
}

double PointsManager::GetValue() const { return SaveManager::privateData().totalPoints; }
void PointsManager::SetValue(double value) {
  const int points = static_cast<int>(value);
  PrivateData& player = SaveManager::privateData();
  // Only a drop counts as spent: from 50 to 30 adds 20, from 30 to 50 adds 0. It needs the old
  // total, so it comes before the assignment.
  player.pointSpent += std::max(player.totalPoints - points, 0);
  player.totalPoints = points;
}
