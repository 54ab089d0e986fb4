#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;

// All badges for teams; a tap takes one.
class WSelectBadge final : public WindowBase {
 public:
  using OnBadgeSelected = Callback<std::string>;
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;

  Ref<Button> badgeButton;
};
