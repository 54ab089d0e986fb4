#pragma once

#include <memory>
#include <string>

#include "engine/Component.h"

class PlayerView;
class Text;
class Texture;

// Shows on the start screen whose room won the last design contest, and the room in place of the house, to players who
// have finished their first room. What the last start found shows at once.
class LastWinner final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<SceneObject> room;
  Ref<SceneObject> weather;  // belongs to the house, and would lie on the room's furniture
  Ref<PlayerView> player;
  Ref<Text> contest;

 private:
  void ShowKept();
  void Fetch(int number);
  void Show();
  std::shared_ptr<Texture> picture;
};
