#pragma once

#include <string>

// A file that the pilot plays, one act or one look a line:
//   tap Play               see WInfo              shot home.png
//   drag Chip1 Chip2       see Coins "55"         clock +1d      (or to 2026-03-06T12:00:00)
//                          (a text of two lines has a blank between them)
//   type Mia               gone WInfo             restart
//   key Escape             wait 2                 # a remark
//   play                   play badly             play 5     (the level that waits: until it is won, lost, or 5 moves;
//   play well               as luck wants it)
//   screen 1200 900        (its size in pixels)
//   frames 20              (a second from now on, as on a slow computer; without it 60)
//   setting cloud.address=own    (before all else; assets/settings.txt has them all)
//   rest                   (until nothing moves on the screen)
//   fumble 300             (taps anywhere)
//   monkey 900 7           (does 900 things that can be done, as chance 7 wants it)
//   live 7 1               (seven days of somebody who comes back each day, and keeps watch: pilot/DailyPlayer.h)
//   mornings 30            (only looks in each day, and prints what comes up by itself)
//   met WShop WInbox       (those windows were open at least once)
//   listen                 (to a dialogue, to its end, doing what it asks for)
//   film tap.png 1.5       (pictures 50 ms apart on one sheet, through all that follows; rarer ones over 6 s)
//   film tap.png 1.5 Slot_4x4 500    (only that many canvas units around it)
//   open reward            (a window with sample data, see pilot/Sample.h; or open AllScene/WSettings)
//   furnish LIVING_ROOM 9    (with the first nine pieces; without a number all)
//   give "250 money|2 hammer"        level 12    (the next one, from now on)
//   news WShop             (closes what comes up at home by itself, until that does; without a name all)
//   download               (what the home offers from level 5 on, when there is a cloud)
//   answers 2              (each of the cloud's takes 2 s from now on; `answers lost`: no request reaches it)
//   answers 2 Claim        (only those to requests with that word in their address or body)
//   levels tests/levels    (plays those that lie there in place of the game's own)
//   look                     (names in the log what can be tapped: for whoever writes a journey)
//   poke Play              (taps it at once, though it still moves)
// The tests set PICTURES=shots, which leaves out films, or PICTURES=none: most of the time goes into pictures.
// An object is the first of its name. Taps and looks wait until it rests.
// A game with a cloud takes the time from there once, when it starts: `clock +1d` needs a `restart` after it.
// One that begins with `start TEMPLATE` shows only that; all others play the whole game, as somebody
// named Robin who agreed to the use of data before and knows the story, or from the very first start if they begin
// with `newcomer`.
class Journey {
 public:
  // Pictures and the player's data go below that folder. The argument "folder=..." plays with the data
  // that lies there, instead of a new player's.
  Journey(std::string file, std::string folder) : file(std::move(file)), folder(std::move(folder)) {}

  // False when a line failed; Error then tells the file, the line and the reason. A picture of that
  // moment lies beside the others.
  bool Run();
  const std::string& Error() const { return error; }

 private:
  std::string file;
  std::string folder;
  std::string error;
};
