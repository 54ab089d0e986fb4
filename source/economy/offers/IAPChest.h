#pragma once

#include "engine/RunState.h"

class IAPManager;
struct ShopDataRow;
struct TreasureChestOffer;

// A chest that each won level fills with gems. From half full on it can be opened for money, and then
// gives all that it can hold. Five follow one another, larger each time; a day lies between.
class IAPChest {
 public:
  static constexpr int FILL_VALUE = 10;  // gems for a won level

  static IAPChest& Instance() { return OneARun<IAPChest>(); }
  void Init(IAPManager& purchases);

  // Offers the chest whose turn it is, or announces again the one that is being filled. To be called when
  // the home opens.
  bool ActivateAvailableOfferForButtonID();
  const ShopDataRow* currentActiveOffer = nullptr;
  // It was another player's.
  void Forget();
  bool HasActiveOffer() const { return currentActiveOffer; }
  // A new one came in this run: its window may come up.
  bool ShouldPopupWindow = false;

  // --- Gems in it; -1 without a chest
  int CurrentOfferProgress() const;
  int Target() const;
  bool IsFull() const { return HasActiveOffer() && CurrentOfferProgress() >= Target(); }
  bool CanOpen() const { return HasActiveOffer() && CurrentOfferProgress() >= Target() / 2; }
  void TriggerProgress(int gems);
  // A full one takes no more.
  void FillWithWin();
  int gemsOfWin = 0;  // what it took for the last won level
  // Some came that the home hasn't shown yet.
  bool ShouldShowTextAnim = false;

  // The bought chest opens over the home, and gives its gems there.
  void ShowChestOpen();

 private:
  void Give(const ShopDataRow& row);
  void BoughtOffer(const ShopDataRow& row);
};
