#pragma once

#include <vector>

#include "shell/windows/WindowBase.h"

// Stars for the game: many lead to the store's page, few to a letter to us.
class WReviewApp final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

  void RenderStar(int starCount);

  std::vector<Ref<SceneObject>> stars;
  Ref<SceneObject> checkIcon;  // not to be asked again

 private:
  void Submit();
  static void Remember();

  int currentStarCount = 5;
  bool disableChecked = false;
};
