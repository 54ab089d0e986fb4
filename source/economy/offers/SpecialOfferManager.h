#pragma once

#include <string_view>
#include <vector>

#include "engine/Component.h"

struct ShopDataRow;
struct SpecialOffer;

// Rows of the shop that are sold for a limited time, such as the starter pack. One of them runs at a time,
// and none beside the monthly pass.
class SpecialOfferManager final : public Component {
 public:
  void OnCreate() override;
  void OnFirstFrame() override;

  // Another player's record is the live one, and this one's offers begin at home: none of any kind runs yet.
  void OnRecordReplaced();

  // Starts the offer that is due, or announces again the one that runs. To be called when the home opens.
  bool ActivateAvailableOfferForButtonID();
  // The one that was announced last in this run.
  const ShopDataRow* currentActiveOffer = nullptr;
  // Whether its window may come up.
  bool ShouldShow();

  // --- These may start an offer anew that has rested long enough.
  bool ActivateOfferIfMetRequirement(const ShopDataRow& row, bool checkFromCode = false);
  bool IsAnyOfferActiveForButtonID(std::string_view id);

  // Seconds; below 0 once it is over, 0 when it never ran.
  double GetOfferTimeLeft(const ShopDataRow& row) const;

 private:
  bool ValidateOffer(const ShopDataRow& row, bool activateIfValid);
  void ActivateOffer(const ShopDataRow& row);
  void Announce(const ShopDataRow& row);
  bool IsAnyOfferJustEndedInHoursBefore(double hours) const;
  void BoughtOffer(const ShopDataRow& row);

  std::vector<const ShopDataRow*> allOffers;
};

SpecialOfferManager& SpecialOffers();
