#pragma once

#include "engine/Component.h"

class Button;

// Two buttons that lead through the languages of the board's phrases, in a ring.
class LanguageSelector final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void Select(int direction);

  Ref<Button> next;
  Ref<Button> previous;
};
