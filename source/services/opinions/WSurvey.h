#pragma once

#include <vector>

#include "shell/windows/WindowBase.h"

// "Did you enjoy the game?" Who didn't answers three short questions.
class WSurvey final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<SceneObject> content, thumbs, answers;
  Ref<Text> question;
  Ref<SceneObject> page;                  // tells how many questions are left
  std::vector<Ref<SceneObject>> buttons;  // for the answers

 private:
  void UpdateView();
  void NextPage();
  void Complete();

  int currentPage = -1;
  bool isAnimating = false;
};
