#pragma once

#include <memory>
#include <string>

#include "engine/Component.h"

struct LevelDesign;

// Chooses the level that the player is at and starts it, once the scene stands. A level that can't
// be read gives the entry back and leads home.
class ProfileAssistant final : public Component {
 public:
  void OnFirstFrame() override;

  // By the kind of level that is played now. Throws when there is none or it can't be read.
  static std::shared_ptr<LevelDesign> ChooseLevel(bool isReported);

 private:
  void GiveUpLevel(const std::string& reason);
  Routine<> GoHome();
};
