#pragma once

#include "engine/Component.h"

// The advent calendar. It is closed yet.
class CalendarEventManager final : public Component {
 public:
  void Init() {}
  bool ShouldShow() const { return false; }
};
