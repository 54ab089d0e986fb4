#pragma once

#include <string>

#include "engine/Component.h"

class Image;
class Text;

// On the screen of a won level, beside what was earned: how full the star box is or which stage was won, and the room's
// glad client.
class WonLevelNews final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  Ref<Text> starBox;
  Ref<Image> client, person;

 private:
  static std::string Progress();
};
