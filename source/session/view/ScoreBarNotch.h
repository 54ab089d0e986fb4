#pragma once

#include "board/StarType.h"
#include "engine/Component.h"

// Marks on the ring where a star is reached.
class ScoreBarNotch final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;

  StarType star = StarType::None;
};
