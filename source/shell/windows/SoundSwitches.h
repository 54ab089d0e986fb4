#pragma once

#include "engine/Component.h"

class Toggle;

// The switches for music and effects, on the pause page and in the settings.
class SoundSwitches : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Toggle> musicCheck;
  Ref<Toggle> soundCheck;

 private:
  void TakeSwitches(bool);
};
