#pragma once

#include <string_view>
#include <vector>

#include "engine/Routine.h"

// A feature that follows the player's way through the game. It registers from its own file, for the moments that
// concern it, with plain functions:
//   static const Feature jars("booster jars", {.onHomeVisit = &EmptyLostOnes, .showWin = &Climb});
// Feature.cpp states by name in which order they hear of a moment. One that isn't named there comes last.
class Feature {
 public:
  struct Moments {
    // The home screen begins; nothing is open on it yet.
    void (*onHomeVisit)() = nullptr;
    // The same visit, for what is asked of the cloud: at once, or as soon as there is a connection.
    void (*onHomeOnline)() = nullptr;
    // Another record is the live one: another account's, a newer one from the cloud, or a new game's. What was read
    // from the last one is read anew.
    void (*onRecordReplaced)() = nullptr;
    // A level of whatever kind was won.
    void (*onLevelWon)() = nullptr;
    // A normal level was won. The player's level still is the one that was played; then it is counted. Both are saved
    // in one write with the win itself.
    void (*beforeWinCounts)() = nullptr;
    void (*afterWinCounts)() = nullptr;
    // What the screen of the won level shows of it, one feature after the other, before the player can go on.
    Routine<> (*showWin)() = nullptr;
    // A level of whatever kind was lost. Before that: is what it has brought for this feature lost with it?
    void (*onLevelLost)() = nullptr;
    bool (*isLostWithLevel)() = nullptr;
    // The board of a level is there, of whatever kind: counters can be hung beside it (FieldEvents.h).
    void (*onFieldMade)() = nullptr;
  };
  Feature(std::string_view name, const Moments& moments);

  // One that fails doesn't keep the others from hearing of it.
  static void Tell(void (*Moments::*moment)());
  // One of them says yes.
  static bool Any(bool (*Moments::*question)());
  // The routines to await.
  static std::vector<Routine<> (*)()> WinShows();
};
