#pragma once

#include "shell/windows/WindowBase.h"

class ScrollView;
class Text;

// Who made the game, and with what. The names roll by themselves until a finger holds them.
class WCredits final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnFrame() override;

  Ref<Text> versionText;
  Ref<Text> commitIdText;
  Ref<ScrollView> scrollRect;

 private:
  bool isRolling = false;
};
