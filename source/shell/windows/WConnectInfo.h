#pragma once

#include <string_view>

#include "shell/windows/WindowBase.h"

class Text;

// Invites the player to connect an account, and shows the gems that it brings. It lives on the title.
class WConnectInfo final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> rewardTMP;

 private:
  static void Connect();
  static void GoOn();

  bool blockClick = false;
};
