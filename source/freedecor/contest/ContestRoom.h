#pragma once

#include <string_view>

#include "engine/Component.h"
#include "engine/RunState.h"

class Text;

// What the room of a design contest has besides its furniture: its name, the wishes, and an end.
class ContestRoom final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;
  void OnButtonClick(std::string_view name);

  // For the home screen, before it chooses a room: furniture of a contest that is over goes back to the inventory, and
  // nobody stays in a room that isn't there, or is bare and closed.
  static void LeaveWhenOver();
  // The player's last contest is known to have ended.
  static bool IsOver();
  // The player was in one that is over, and isn't told of it yet.
  static RunState<bool> wasLeft;
  // For the editor. `room` gets the contest's walls.
  void Show(SceneObject& room);

  Ref<Text> title;
  Ref<SceneObject> timeLeft, requirements;

 private:
  void FollowPhase();
};
