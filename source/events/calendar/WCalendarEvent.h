#pragma once

#include "shell/windows/WindowBase.h"

class ScrollView;

// The tree of the advent calendar. It scrolls to today's line, where the door opens by itself.
class WCalendarEvent final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  Ref<ScrollView> scrollRect;
  Ref<SceneObject> backgroundCloseRT;  // the title and the way out, once today's line is there
  Ref<SceneObject> flagA, flagB;
  bool isOpened = false;

 private:
  float PlaceOfToday() const;
  Routine<> ChristmasTreeAnim();
  void CloseWithAnimation();

  int today = -1;  // as it opened
};
