#pragma once

#include <optional>

#include "engine/Component.h"
#include "foundation/SaveManager.h"

// Makes all saves of a frame one: a change of the player's record and the write that is held for the
// cloud are stored together, whatever ends the game.
class SavesByFrame final : public Component {
 public:
  void OnCreate() override { frame.emplace(); }
  void OnLateFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override { frame.reset(); }

 private:
  std::optional<SaveManager::Together> frame;
};
