#pragma once

#include "engine/Component.h"
#include "shell/BuildConfig.h"

// Holds what this build is.
class GameConfig final : public Component {
 public:
  BuildConfig localBuildConfig;
};
