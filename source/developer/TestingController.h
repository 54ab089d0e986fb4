#pragma once

#include <string_view>

#include "engine/Component.h"

class Button;
class Text;
class TextInput;

// Stands in the window before a level while designers test: which level to play, and all results as a file.
class TestingController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClicked(std::string_view name);
  // Starts the level without a home.
  static void PlayM3();

  Ref<Text> explanationText;
  Ref<Text> placeholderText;
  Ref<TextInput> inputLevelText;
  Ref<Button> exportButton;

 private:
  void ChangeLevel();
  void Export();
  void ShowLevel(int level);
  bool exported = false;
};
