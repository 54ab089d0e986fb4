#pragma once

#include <functional>
#include <string>

class ISlotContent;

// Chooses moves as people do who play for fun: large groups, what the goals ask for, power-ups when
// they lie there. Now and then the second best move looks better.
class CasualPlayer {
 public:
  // Makes one move in the running level and says which; nothing when there is none.
  std::string Move();

 private:
  // A move that could be made, and how good it looks.
  struct Idea {
    float worth = 0;
    std::string name;
    std::function<void()> make;
  };
  void Consider(float worth, std::string name, std::function<void()> make);
  // What goes when these are taken.
  template <class List>
  static float WorthOf(const List& contents);
  static float WorthOf(ISlotContent& content);

  void ThinkOfTaps(class MatchClickRule& rule);
  void ThinkOfSwaps(class MatchThreeSwapRule& rule);
  void ThinkOfChains(class MatchChainRule& rule);

  Idea best;
};
