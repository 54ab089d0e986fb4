#pragma once

#include "engine/Component.h"
#include "shell/Settings.h"

// Asks happy players for stars in the store: once in their life, at a multiple of thirty levels won, and not before the
// third visit home of a run.
class ReviewsManager final : public Component {
 public:
  static bool IsPopUpReviewConditionMet();
  // With each visit home. No store is here that could ask, so the request fails; developers see a page in its place.
  void PrepareForReviewPopUp() { isPrepared = Settings::isDebugBuild() && IsPopUpReviewConditionMet(); }
  void PopUpReviewIfConditionMet();

 private:
  bool isPrepared = false;
};

ReviewsManager& Reviews();
