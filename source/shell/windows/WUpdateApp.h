#pragma once

#include <string>
#include <string_view>

#include "shell/windows/WindowBase.h"

class Button;
class Text;

struct WUpdateAppData {
  std::string descText;  // empty: the usual words
};

// Asks for a newer version of the game. Below the least version that still works it can't be closed.
class WUpdateApp final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;

  // Whether a version is newer than this game's. A text that is no version isn't.
  static bool IsNewer(std::string_view version);

  Ref<Button> closeButton;
  Ref<Text> descText;
};
