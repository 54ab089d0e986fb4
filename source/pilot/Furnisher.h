#pragma once

struct DecorDataRow;
class LevelPlayer;

// Plays one level after the other, opens star boxes and saves for one piece of furniture at a time, by
// the game's own tables. No adverts, tasks, events or purchases help: whoever has those waits less.
class Furnisher {
 public:
  // Each seed plays and chooses otherwise.
  Furnisher(LevelPlayer& player, int seed);
  // Furnishes all rooms and prints when each piece is bought. Gives the most levels that one of them took;
  // three less for those of downloaded rooms, which may take longer.
  int Furnish();

 private:
  void Buy(const DecorDataRow& row);
  void WinLevel();
  void OpenStarBox();
  void ClaimGifts(int room);

  LevelPlayer& player;
  const int firstSeed;
  int games = 0;
  int levelOfLastPiece = 0, longestWait = 0;
};
