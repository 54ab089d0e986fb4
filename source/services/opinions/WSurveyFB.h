#pragma once

#include <vector>

#include "shell/windows/WindowBase.h"

// Why the player wants no account: one of four answers, for whoever likes to give one. The title goes on afterwards.
class WSurveyFB final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

  Ref<SceneObject> ask, options;
  std::vector<Ref<SceneObject>> checks;
  Ref<SceneObject> submitButton;

 private:
  void Choose(int option);

  int chosen = -1;
};
