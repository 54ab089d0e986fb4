#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Tween.h"
#include "engine/Vector2.h"

class BoosterPlacement;

// A jar that a quest of the weekdays has filled. At the start of a level it comes up, and what is in it
// flies into the board; moves fly to their counter.
class QuestJar final : public Component {
 public:
  void Describe(Fields& f) override;

  // Each reward is a name and a count: "bomb:2". Lasts until all have arrived; the jar leaves while one plays.
  Routine<> Open(std::vector<std::string> rewards, std::shared_ptr<BoosterPlacement> placement);

  Ref<SceneObject> reward;  // the picture that is copied for each

 private:
  void SendMoves(int count);
  void SendBoosters(std::string_view name, int count, const std::shared_ptr<BoosterPlacement>& placement);
  // Gives the flight; what it brings comes on arrival.
  Tween& Send(std::string_view picture, Vector2 to);

  std::vector<Tween> flights;
};
