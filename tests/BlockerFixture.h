#pragma once

#include "LevelFixture.h"

// A level that shows one kind of blocker, drawn as a Level is. In it
//   1 to 9        stand for the kind with so many layers, or with room for so many chips; all others
//                 are a 1
//   R G B Y P C   for the kind in that colour, or for a block over a chip of that colour
// The player taps, and no group makes a bomb. Signs of the game's own templates are at hand.
struct BlockerLevel : Level {
  // The kind's own goal asks for so many, if any.
  BlockerLevel(std::string kind, const Rows& rows, int asked = 0);

  // Some of these acts, one after the other, each until the player may act again:
  //   tap 1 0        the slot in that column and row, from the lower left
  //   hit 1 0        a booster does it
  //   blast 1 0      a bomb
  //   vacuum 1 0     a vacuum cleaner
  void Play(const std::string& acts);
  Rows Read() const;

 private:
  std::vector<SlotContent> ContentsOf(char letter) const override;
  char LetterOf(const Slot& slot, char otherwise) const;
  std::string kind;
};

// What a kind does, in drawn boards before and after some acts.
struct BlockerCase {
  std::string what;
  Rows before;
  std::string acts;
  Rows after;
};
void CheckBlocker(const std::string& kind, const std::vector<BlockerCase>& cases);
