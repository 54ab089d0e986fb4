#pragma once

#include <string_view>

#include "foundation/kit/ComponentAssistant.h"
#include "session/view/ScoreBonus.h"

class ClipPlayer;
class Text;

// The praise that pops up over the board. While one is shown, others are dropped.
class Feedback final : public ComponentAssistant<Feedback> {
 public:
  void Describe(Fields& f) override;
  // One of the running rule's praises.
  static void Play(std::string_view name);

  Ref<ClipPlayer> animation;
  Ref<Text> text;

 private:
  Routine<> Show(ScoreBonus bonus);
};
