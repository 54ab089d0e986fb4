#pragma once

#include "shell/windows/WindowBase.h"

class Text;

// Covers the game while something is awaited.
class WLoading final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void InitWithData(const std::any& data) override;
  void ChangeText(std::string_view text);
  using WindowBase::CloseWindow;  // whoever opened it closes it

  Ref<Text> messageText;
};
