#pragma once

#include "engine/Component.h"

// Asks happy players for stars in the store: once in their life, at a multiple of thirty levels won, and not before the
// third visit home of a run.
class ReviewsManager final : public Component {
 public:
  static bool IsPopUpReviewConditionMet();
  // With each visit home. The store's page is there right away; on a phone it would be fetched here.
  void PrepareForReviewPopUp() { isPrepared = IsPopUpReviewConditionMet(); }
  void PopUpReviewIfConditionMet();

 private:
  bool isPrepared = false;
};
