#pragma once

#include "shell/windows/WindowBase.h"

// Asks whether the game may send reminders.
class WNotificationRequest final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> descText;
};
