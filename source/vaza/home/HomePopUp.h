#pragma once

#include <any>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Routine.h"

// Something that may come up by itself when the player comes home. A feature adds it from its own file:
//   static const HomePopUp cards("daily cards", &ShowCards);
// Each visit asks all of them in turn, in the order that HomePopUp.cpp states by name. Most have nothing to show. What
// one opens is closed before the next is asked. A new name goes into that list. After four windows the rest waits for
// the next visit.
// One that waits for something, such as an answer of the cloud, tells whether it's ready, and is asked only then. When
// that comes late in a visit, it is asked as soon as home is quiet. It's asked in each frame, so it has to answer
// quickly:
//   static const HomePopUp fair("fair", &ShowFair, &IsFairOpen);
class HomePopUp {
 public:
  HomePopUp(std::string_view name, void (*show)(), bool (*isReady)() = nullptr);
  // For those that show several things, one after the other, while they have room, and wait for `Read` between them.
  HomePopUp(std::string_view name, Routine<> (*show)(), bool (*isReady)() = nullptr);

  // All of them, for the home screen.
  static Routine<> ShowAll();

  // The player is in the room and has its buttons, nobody speaks, no window is open, and neither an ad nor a reward
  // that flies blocks all taps. What comes later in a visit, such as a result, waits for the same.
  static Until Quiet();
  // The same, after something was opened: it counts, with the windows that it leads to.
  static Until Read(int windows = 1);
  static bool HasRoom(int windows = 1);
  // Tells what an answer of the cloud brings, by the text's key: at once, or, if a level or a talk was begun meanwhile,
  // once home is quiet.
  static void Tell(const std::string& key, const std::string& text);
  static void Tell(const std::string& message);

  // --- For those that decide whether to show
  // Opens a window. False for one that this game doesn't have: some belong to a service.
  static bool Open(const std::string& window, std::any data = {});
  // In the calm plan, offers wait for later visits, and events come up when they are new.
  static bool IsCalm();
  // Whether this run has seen as many visits, less one.
  static bool IsVisit(int calm, int otherwise);
  // A feature that was unlocked since the last visit is new only once.
  static void NoLongerNew(bool& isNew);
};
