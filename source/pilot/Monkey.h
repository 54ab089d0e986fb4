#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

class Pilot;
class SceneObject;

// Plays as nobody is meant to: taps whatever takes taps, also twice or with another button at once, makes
// moves, presses the back key, leaves the game and comes back, turns the clock and the screen. It finds
// what happens only when two things meet. Fails on a fault and when nothing can be tapped any more, and
// tells what it did before. The same seed does the same.
class Monkey {
 public:
  Monkey(Pilot& pilot, std::uint64_t seed) : pilot(pilot), seed(seed) {}
  void Play(int acts);

  // --- For who plays with more sense
  static std::vector<SceneObject*> ButtonsInReach();
  static bool CanMove();
  void TapOn(const SceneObject& button);
  // For the tale of the last acts.
  void Note(std::string act);
  // Something new has begun, which can take its time.
  void Begin();
  void CheckThatItGoesOn();
  [[noreturn]] void Fail(std::string reason) const;

 private:
  void Act();
  void TapSome();
  void Disturb();

  Pilot& pilot;
  std::uint64_t seed;
  std::deque<std::string> lastActs;
  double lastButton = 0;  // when something could be done
};
