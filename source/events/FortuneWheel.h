#pragma once

// The wheel that gives a prize a day. It stands still yet.
class FortuneWheel {
 public:
  static FortuneWheel& Instance() {
    static FortuneWheel wheel;
    return wheel;
  }
  void GenerateNewRewards() {}
};
