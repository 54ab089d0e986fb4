#pragma once

// The treasure-chest offer, filled by gems won in levels. There is none yet.
class IAPChest {
 public:
  static IAPChest& Instance() {
    static IAPChest chest;
    return chest;
  }
  bool HasActiveOffer() const { return false; }
  bool IsFull() const { return false; }
  int CurrentOfferProgress() const { return -1; }
  void TriggerProgress(int) {}
};
