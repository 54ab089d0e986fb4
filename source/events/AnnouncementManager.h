#pragma once

#include "engine/Component.h"

// News shown at home. There is none yet.
class AnnouncementManager final : public Component {
 public:
  void Init() {}
  // Picks the first that is due.
  bool ShouldShowAnyAnnouncement() { return false; }
  // Its window opens once all for it was fetched.
  void ShowCurrentAnnouncement() {}
  bool IsFetching() const { return false; }
};
