#pragma once

#include <string>

#include "shell/windows/WindowBase.h"

class Button;

// Lets the player choose a face.
class WChangeProfilePicture final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

  Ref<Button> faceButton;  // copied for each face

 private:
  void Choose(const std::string& face);
  void Save();

  std::string currentSelectedProfileFaceName;
};
