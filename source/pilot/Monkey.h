#pragma once

#include <cstdint>
#include <deque>
#include <string>

class Pilot;

// Plays as nobody is meant to: taps whatever takes taps, also twice or with another button at once, makes
// moves, presses the back key, leaves the game and comes back, turns the clock and the screen. It finds
// what happens only when two things meet. Fails on a fault and when nothing can be tapped any more, and
// tells what it did before. The same seed does the same.
class Monkey {
 public:
  Monkey(Pilot& pilot, std::uint64_t seed) : pilot(pilot), seed(seed) {}
  void Play(int acts);
  // Each day some of that, then the game is started again, now and then without a cloud.
  void Live(int days);

 private:
  void Act();
  void TapSome();
  void Disturb();
  void CheckThatItGoesOn();
  void Note(std::string act);

  Pilot& pilot;
  std::uint64_t seed;
  std::deque<std::string> lastActs;
  double lastButton = 0;  // when something could be done
};
