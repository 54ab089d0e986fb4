#pragma once

// What sets the kinds of level apart for those who play them: what a try costs, what its loss means, and where more
// tries come from. Each kind has a row in LevelKind.cpp.
struct LevelKind {
  // Of the level that is being played.
  static const LevelKind& Current();
  // Pays for a try of it. Home tells who leaves the game before its end that it's lost.
  static void Begin();
  // It is won, given up or can't be played.
  static void End();

  // --- A try
  bool (*hasTry)();
  void (*pay)();
  void (*giveBack)();  // the level couldn't be played
  void (*countLoss)();

  // What leaving the level costs, with the words that say so.
  struct Loss {
    const char *picture, *key, *fallback;
    bool isFree = false;
  };
  Loss (*loss)();

  // --- At home
  // The window that has more tries, or tells when there are some.
  const char* window;
  // Whether it opens for everybody who comes home from such a level.
  bool (*leadsBack)();
};
