#pragma once

#include "engine/Component.h"

// Asks happy players for a review. It doesn't ask yet.
class ReviewsManager final : public Component {
 public:
  void PopUpReviewIfConditionMet() {}
};
