#pragma once

#include "shell/windows/WindowBase.h"

class ShopCard;

// Tells of the furniture packs that the shop has while designs are handed in.
class WDesignContestOffer final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  // Once a run, to who furnishes for a contest.
  static void Offer();

  Ref<ShopCard> card;
};
