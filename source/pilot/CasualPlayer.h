#pragma once

#include <functional>
#include <string>
#include <vector>

class MatchChainRule;
class MatchClickRule;
class MatchThreeSwapRule;
class Slot;

// Chooses moves as people do who play for fun: large groups, what the goals ask for, power-ups when
// they lie there. Now and then the second best move looks better.
class CasualPlayer {
 public:
  // Makes one move in the running level and says which; nothing when there is none.
  std::string Move();
  // Careless ones take the largest group and aim at nothing, random ones take any; who wants to lose makes
  // the poorest moves.
  enum class Manner { Thoughtful, Careless, Random, Losing };
  Manner manner = Manner::Thoughtful;
  // Told where the finger is about to go, for whoever has to reach it.
  std::function<void(const Slot&)> beforeMove;

 private:
  // A move that could be made, and how good it looks.
  struct Idea {
    float worth = 0;
    const Slot* slot = nullptr;
    std::string name;
    std::function<void()> make;
  };
  void Consider(float worth, const Slot& slot, const std::string& way, std::function<void()> make);
  bool IsAimless() const { return manner == Manner::Careless || manner == Manner::Random; }
  static float WorthOf(Slot& slot);
  float WorthOf(const std::vector<Slot*>& slots) const;

  void ThinkOfTaps(MatchClickRule& rule);
  void TapCarelessly(MatchClickRule& rule);
  void ThinkOfSwaps(MatchThreeSwapRule& rule);
  void ThinkOfChains(MatchChainRule& rule);

  Idea best;
};
