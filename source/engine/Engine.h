#pragma once

#include <string>

// Runs the game, frame by frame. Order of a frame: input; posted actions; OnFirstFrame; OnFrame;
// routines; tweens and delayed calls; clips and particles; OnLateFrame; layout; drawing;
// end-of-frame waits; removals; the switch of scenes.
class Engine {
 public:
  struct Options {
    std::string dataFolder;  // empty: the player's own
    bool window = false;     // else headless
    bool drawing = false;    // headless, and each frame is drawn all the same
    bool sound = false;
    int width = 1600;
    int height = 900;
  };

  // Begins a run with a clean state; several runs may follow each other in one process. Returns why nothing can be
  // drawn that should be, else nothing.
  static std::string Start(const Options& options);
  // One frame. `simulated` steps by exactly that time, as fast as the machine can.
  static void Frame(float seconds, bool simulated = true);
  // Frames in real time until the player quits.
  static void RunUntilQuit();
  // Last hooks run, everything is removed.
  static void Stop();

  static void Quit();  // asks the game to end after this frame
  static bool WantsToQuit();
  static bool IsQuitting();  // true while the last hooks run
  // The app lies in the background or is back; nothing moves meanwhile.
  static void Pause(bool paused);
  static void Focus(bool focused);
};
