#pragma once

#include "engine/Component.h"

// Chooses the level that the player is at and starts it, once the scene stands. A level that can't
// be read gives the entry back and leads home.
class ProfileAssistant final : public Component {
 public:
  void OnFirstFrame() override;

 private:
  void StartLevel();
  void GiveUpLevel(const std::string& reason);
};
