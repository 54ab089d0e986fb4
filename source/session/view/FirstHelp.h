#pragma once

#include <string>

#include "engine/Component.h"

// Opens the help page by itself when a level holds something that the player never met and that no
// lesson explains.
class FirstHelp final : public Component {
 public:
  void OnFrame() override;

 private:
  static bool HasLesson(const std::string& name);
};
