#pragma once

#include "shell/windows/WindowBase.h"

// Tells players who saw some ads that most purchases end them, and leads to the shop.
class WAdsRemoveOffer final : public WindowBase {
 public:
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
};
