#pragma once

#include "engine/RunState.h"

struct ShopDataRow;

// The treasure-chest offer, filled by gems won in levels. There is none yet.
class IAPChest {
 public:
  static IAPChest& Instance() { return OneARun<IAPChest>(); }
  const ShopDataRow* currentActiveOffer = nullptr;
  // The bought chest opens over the home.
  void ShowChestOpen() {}
  bool HasActiveOffer() const { return false; }
  bool IsFull() const { return false; }
  int CurrentOfferProgress() const { return -1; }
  void TriggerProgress(int) {}
};
