#pragma once

#include "engine/Component.h"

// News shown at home. There is none yet.
class AnnouncementManager final : public Component {
 public:
  void Init() {}
};
