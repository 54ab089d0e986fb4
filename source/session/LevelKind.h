#pragma once

// What sets the kinds of level apart for those who play them: what a try costs, what its loss means, and where more
// tries come from. Each kind has a row in LevelKind.cpp.
struct LevelKind {
  // Of the level that is being played.
  static const LevelKind& Current();
  // Pays for a try of it, with the boosters that were picked. Home tells whoever leaves the game before its end that
  // it's lost.
  static void Begin();
  // It is won or given up.
  static void End();
  // It can't be played: all that was paid for it comes back.
  static void Undo();

  // --- A try
  bool (*hasTry)();
  void (*pay)();
  void (*giveBack)();
  void (*countLoss)(bool declinedMoves);
  // Its event may end while it's played, and then most levels bring nothing any more.
  bool (*isWorthWinning)();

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
