#pragma once

#include "engine/Component.h"

// One kind of piece in the collection; a tap offers its looks.
class DecorCollectionItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnButtonClicked();

  int category = 0;
};
