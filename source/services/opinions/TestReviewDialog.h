#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

// Stands where the store's own question for stars would be.
class TestReviewDialog final : public Component {
 public:
  // False when the screen can't show one.
  static bool Open(Callback<> onClosed);

  void Describe(Fields& f) override;
  void OnCreate() override;
  void Close();

 private:
  Callback<> closed;
};
