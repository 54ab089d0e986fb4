#pragma once

#include "engine/Event.h"
#include "engine/RunState.h"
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

  // Five taps turn a tester's cheats on.
  void OnLogoCheatTouch();
  static RunState<Event<>> CheatActivated;

  Ref<Text> versionText;
  Ref<Text> commitIdText;
  Ref<ScrollView> scrollRect;

 private:
  static void ReachLevelOfName();
  bool isRolling = false;
  int cheatTouchCount = 0;
};
