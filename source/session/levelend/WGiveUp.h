#pragma once

#include <string_view>

#include "engine/Component.h"

class Image;
class Text;

// Asks in the middle of a level whether the player wants to leave it, and says what that costs.
class WGiveUp final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClicked(std::string_view btnName);

  Ref<Image> heartImg;
  Ref<Text> descText;
  Ref<Text> collectedText;  // what the level has brought so far

 private:
  static void Abandon();
};
