/*
 * Keeps counts for the present level and up to nine earlier ones. Add changes the present count
 * first and then tells the listeners.
 */
#include "board/GameStatus.h"

#include "engine/RunState.h"

ItemColor Utilities::GetItemColorFromStatus(Status status) {
  // Relies on the colour statuses standing in the same order as ItemColor, from red to cyan.
  const bool isColor = status >= Status::destroy_tile_red && status <= Status::destroy_tile_cyan;
  return isColor ? static_cast<ItemColor>(static_cast<int>(status) - static_cast<int>(Status::destroy_tile_red))
                 : ItemColor::Universal;
}

GameStatus& GameStatus::Instance() {
  static RunState<GameStatus> instance;
  return *instance;
}

void GameStatus::NewGameSession() {
  if (hasSession) older.push_back(current);
  // A tenth older entry pushes out the first, so with the present one ten remain.
  if (older.size() >= MAX_SESSION_SAVED) older.pop_front();
  current = {};
  hasSession = true;
}

void GameStatus::Add(Status status, int value) {
  current[status] += value;
  OnGameStatusAdd(status, value);
}

void GameStatus::AddTile(ItemColor color) {
  Add(Status::destroy_tile_any, 1);
  if (ItemColorUtils::IsPhysicalColor(color))
    Add(static_cast<Status>(static_cast<int>(Status::destroy_tile_red) + static_cast<int>(color)), 1);
}

const GameStatus::Counts& GameStatus::GetSessionStatus(int index) const {
  // With two older levels, index 2 is the present one; higher indices throw.
  return index == static_cast<int>(older.size()) ? current : older.at(static_cast<std::size_t>(index));
}
