#pragma once

#include <memory>
#include <string>

#include "foundation/kit/ComponentAssistant.h"

struct LevelDesign;

// Chooses the level that the player is at and starts it, once the scene stands. A level that can't
// be read, or whose board can't be built, gives the entry back and leads home.
class ProfileAssistant final : public ComponentAssistant<ProfileAssistant> {
 public:
  void OnFirstFrame() override;

  // By the kind of level that is played now. Throws when there is none or it can't be read.
  static std::shared_ptr<LevelDesign> ChooseLevel(bool isReported);

  void GiveUpLevel(const std::string& reason);

 private:
  Routine<> GoHome();
};
