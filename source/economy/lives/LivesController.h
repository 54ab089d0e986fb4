#pragma once

#include "engine/Component.h"

class Image;
class Text;

// The counter of lives, with the time until the next one.
class LivesController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Image> icon;
  Ref<Text> livesText;
  Ref<Text> livesRefillTimeText;

 private:
  void Show();
};
