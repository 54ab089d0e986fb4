#pragma once

#include "BoardFixture.h"
#include "board/levels/LevelDesign.h"

// A bomb that takes its whole row with it.
struct TestRocket final : IChip, IColored, IBomb, IRandomBomb {
  void Explode() override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 5; }
};

// A small level that is really played, without a screen. It is drawn as a Board is, with the design's
// colours, ? for any and * for rockets. Nothing refills it unless `refills` is set.
struct Level : Board {
  explicit Level(const Rows& rows, int moves = 10);
  virtual ~Level() = default;

  LevelDesign design;
  bool refills = false;

  // A rule to play by; its template can be changed until the start.
  template <class Rule>
  Rule* Use() {
    Rule* made = Register<Rule>("Rule");
    design.type = made;
    return made;
  }
  // Asks for chips of a colour, by its letter.
  void AskFor(char color, int count);
  // Until the player may act.
  void Start();
  Rows Read() const;
  SessionInfo& Session() const { return *SessionInfo::current; }
  template <class Rule>
  Rule& Played() const {
    return *Session().rule->As<Rule>();
  }
  // Frames until a mode is reached or a time has passed; gives the modes on the way.
  std::vector<PlayingMode> RunUntil(PlayingMode mode, float atMost = 20);

 protected:
  // What a letter of the drawing stands for.
  virtual std::vector<SlotContent> ContentsOf(char letter) const;
  static SlotContent Setting(std::string name, SlotContent::Type type);

 private:
  Rows rows;
};
