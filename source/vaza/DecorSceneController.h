#pragma once

#include <string_view>

#include "engine/Component.h"
#include "engine/RunState.h"

class Text;

// Leads the home screen: shows the next level's number and starts it.
class DecorSceneController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;

  // Visits of the home screen in this run, less one.
  static RunState<int> decorSessionCount;
  // Levels won in this run, plus one.
  static RunState<int> LEVEL_COMPLETED_THIS_SESSION;

  Ref<Text> levelText;
  void OnButtonClicked(std::string_view name);

 private:
  void ShowLevel();
  void Play();
  void PlayM3();
};
