#pragma once

// Offers that give back a part of what was spent. There are none yet.
class CashbackOffer {
 public:
  static CashbackOffer& Instance() {
    static CashbackOffer offer;
    return offer;
  }
  void Init() {}
};
