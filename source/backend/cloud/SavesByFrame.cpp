#include "backend/cloud/SavesByFrame.h"

#include "engine/Classes.h"

static const Registered<SavesByFrame> registered;

void SavesByFrame::OnLateFrame() {
  frame.reset();
  frame.emplace();
}

// The system may end the game in the background.
void SavesByFrame::OnPause(bool paused) {
  if (paused)
    frame.reset();
  else
    frame.emplace();
}
