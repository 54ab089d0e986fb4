#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Image;
class Text;

// What is offered, and what becomes of it.
struct WHelperData {
  std::string spriteName;
  std::string description;
  Callback<> acceptedAction;  // the film was watched
  Callback<> declinedAction;  // the window closed without
};

// Offers one thing for a film.
class WHelper final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;
  void OnBonusGranted();

  Ref<Image> itemImage;
  Ref<Text> descText;

 private:
  WHelperData data;
};
