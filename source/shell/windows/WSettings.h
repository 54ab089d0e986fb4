#pragma once

#include <string_view>

#include "engine/Component.h"

class Text;
class Toggle;

// The player's settings: music, effects and language. The pause page has the switches alone.
class WSettings final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name);

  Ref<Toggle> musicCheck;
  Ref<Toggle> soundCheck;
  Ref<Text> languageLabel;

 private:
  void TakeSwitches(bool);
};
