#pragma once

#include "engine/Component.h"

// For a row that reads from its picture over its words to its button: in an Arabic game it begins at the right end.
// What lies right below its object changes sides; what lies further below stays as it is.
class Mirrored final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  // Once more, and all stands as before.
  static void Turn(const SceneObject& row);

 private:
  void Refresh();
  bool isTurned = false;  // described, so that a copy of a turned row knows that it is turned
};
