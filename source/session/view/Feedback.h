#pragma once

#include <string_view>

#include "foundation/kit/ComponentAssistant.h"

class ClipPlayer;
class Text;

// The words that pop up over the board. While one is shown, further praise is dropped.
class Feedback final : public ComponentAssistant<Feedback> {
 public:
  void Describe(Fields& f) override;
  // One of the running rule's praises.
  static void Play(std::string_view name);
  static void Say(std::string_view words);

  Ref<ClipPlayer> animation;
  Ref<Text> text;
};
