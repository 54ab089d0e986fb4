#pragma once

#include <string>

#include "shell/windows/WindowBase.h"

class Button;
class Text;

// Lets the player choose a face. Who opens it unasked gives the reason, which is shown.
class WChangeProfilePicture final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

  Ref<Button> faceButton;  // copied for each face
  Ref<Text> reason;

 private:
  void Choose(const std::string& face);
  void Save();

  std::string currentSelectedProfileFaceName;
};
