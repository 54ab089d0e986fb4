#pragma once

#include <string>

#include "shell/windows/WindowBase.h"

class Button;

// Lists the game's languages; a tap on one changes every text at once. Where its fonts aren't there yet, the
// player is asked first whether to download them.
class WChangeLanguage final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  static void UpdateLanguage(const std::string& language);

  Ref<Button> childButton;       // copied for each language
  Ref<SceneObject> checkIconRT;  // moves to the current one

 private:
  void ShowLanguage(SceneObject& row, const std::string& language);
  void Choose(const std::string& language);
  void ShowAsCurrent(SceneObject& button);
};
