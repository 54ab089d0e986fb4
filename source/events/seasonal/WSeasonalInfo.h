#pragma once

#include "engine/Pointer.h"
#include "shell/windows/WindowBase.h"

// The first visit to a season's room: four lines tell what it is, a tap anywhere leads to the next.
class WSeasonalInfo final : public WindowBase, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnClick(const PointerEvent&) override;

  Ref<Text> dialogueTMP;

 private:
  void NextDialogue();
  void End();
  int counter = 0;  // lines shown
};
