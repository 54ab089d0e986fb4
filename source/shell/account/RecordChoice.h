#pragma once

#include <compare>
#include <cstdint>

// Whose record the player goes on with, when the one of this device and the copy that the cloud has of
// the signed-in account meet. It only decides: AccountRecord reads, takes over and sends.
struct RecordChoice {
  // A game that has lost its save begins with a record of nobody's. One that was played on with another cloud, or as a
  // guest after the session was lost, counts as such, too: the player is the same.
  enum class Owner { Account, Another, Nobody };
  enum class Part { Read, Missing, Damaged };

  // How far a record is, when its works (Works.h) don't tell: by the levels won, which only ever grow, else by what the
  // player did last. Purchases don't count: they are handed over whichever record wins.
  struct Progress {
    int levels = 0;
    int challengeLevels = 0;  // all that grows once the last level is won
    std::int64_t saved = 0;   // milliseconds
    auto operator<=>(const Progress&) const = default;
  };

  // --- This device
  Owner owner = Owner::Account;
  Progress here;
  // Whether it follows the copy, or the copy follows it. Unordered: they were played apart.
  std::partial_ordering works = std::partial_ordering::equivalent;
  bool isWaiting = false;     // the cloud hasn't got all that changed
  bool isPlaying = false;     // nobody leaves the game for a copy that is no further
  bool prefersCloud = false;  // after a sign-in, or when this record is in doubt

  // --- The cloud's copy
  Part privatePart = Part::Read;
  Part publicPart = Part::Read;
  Progress there;
  bool isKnown = false;    // nobody else has written there since this device did
  bool isOrdered = false;  // by the operators, who have put this account right

  enum class Winner { Device, Cloud, Nobody, Open };
  // Nobody: the cloud's copy should be taken and can't be read. All stays as it is, and the next Play asks again.
  // Open: only the player can say which game goes on (TwoGames.h).
  Winner Decide() const;
};
