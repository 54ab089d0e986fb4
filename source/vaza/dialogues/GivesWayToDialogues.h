#pragma once

#include "engine/Component.h"

// What lies where dialogues have their way to skip: it fades while one runs. Needs a canvas group.
class GivesWayToDialogues final : public Component {
 public:
  void OnFrame() override;
};
