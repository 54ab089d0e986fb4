#pragma once

#include <string_view>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;
class Slider;
class Text;

// Fetches additional content once the player agrees. Its data is a Callback<> for the end.
class WDownloadBundle final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> descTMP;
  Ref<Text> downloadingTMP;
  Ref<Slider> downloadBar;
  Ref<Button> downloadButton;

 private:
  Routine<> Download();
  void ShowProgress(int percent);
  void Finish(bool isGood);

  Callback<> onCompleteAction;
};
