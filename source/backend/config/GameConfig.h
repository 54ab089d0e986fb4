#pragma once

#include <optional>

#include "backend/config/BuildConfig.h"
#include "backend/config/SessionConfig.h"
#include "engine/Component.h"

// Holds what this build is, and the switches of the session: its own until the cloud's have come.
class GameConfig final : public Component {
 public:
  void OnCreate() override;

  const SessionConfig& GetSessionConfig();

  BuildConfig localBuildConfig;
  SessionConfig localSessionConfig{true, 4};
  std::optional<SessionConfig> remoteSessionConfig;

 private:
  void OnBackendInitialized(int status);

  bool isAsking = false;
};
