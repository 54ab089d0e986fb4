#pragma once

#include <vector>

#include "engine/Component.h"

class Image;
class Slider;
class Text;

// One row of the achievements, with a star for each step that was reached.
class AchievementItemController final : public Component {
 public:
  void Describe(Fields& f) override;
  void Init(int index);
  void UpdateView();

  Ref<Text> title;
  Ref<Text> description;
  Ref<SceneObject> picture;
  Ref<SceneObject> lock;
  Ref<SceneObject> stars;
  Ref<Slider> progress;
  Ref<Image> prize;
  Ref<Text> prizeAmount;
  int idx = 0;
};
