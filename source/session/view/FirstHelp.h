#pragma once

#include <string>

#include "engine/Component.h"

// On the button of the help page: it rings when a level holds something that the player never met and that no lesson
// explains, until a page was opened. For who skips the lessons, none does.
class FirstHelp final : public Component {
 public:
  void OnFrame() override;

 private:
  static bool HasLesson(const std::string& name);
};
