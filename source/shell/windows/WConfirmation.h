#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Text;

// The texts of the buttons are the window's own when they are empty.
struct WConfirmationData {
  std::string title;
  std::string description;
  Callback<> confirmAction;
  Callback<> declineAction;
  std::string confirmText;
  std::string declineText;
  // The back key has asked it. Pressed again, it means yes.
  bool isWayBack = false;
};

// Asks for a yes or a no. The answer counts once the window has closed.
class WConfirmation final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;

  void SetTitle(std::string_view title);
  void SetDescription(std::string_view description);

  Ref<Text> txtTitle;
  Ref<Text> txtDesc;
  Ref<Text> txtConfirm;
  Ref<Text> txtDecline;

 private:
  Callback<> confirmAction;
  Callback<> declineAction;
  bool isWayBack = false;
};
