#pragma once

// Work that goes on while the window is hidden, when no frame runs and no component is called. One object for each,
// in the file of what works:
//   static const WhileHidden reminders(&ShowWhatIsDue);
// It runs some twenty times a second, on the game's own thread, and changes nothing that a frame would have to see.
class WhileHidden {
 public:
  explicit WhileHidden(void (*work)());
  // For the engine.
  static void RunAll();
};
