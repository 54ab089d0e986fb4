/*
 * Lets the player choose between two games that neither record can be ranked above. Ask passes a
 * choice that is already clear straight on; otherwise it describes both games, shows them in a
 * window and turns the button into an order of `works`. The same RecordChoice then goes to the
 * callback, where Decide() gives a clear winner.
 */
#include "shell/account/TwoGames.h"

#include <string>

#include "backend/cloud/PlayerParts.h"
#include "engine/Json.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

namespace {

struct Game {
  int level = 0, furniture = 0;
  double age = 0;  // seconds since the player last did something there; below 0 by another clock
};

// The level shown is the one being played, so one more than the levels won. Furniture is the
// number of free decorations plus the bits set in each entry of decorItemBought, without the
// lowest: 7 (binary 111) becomes 6 and counts as 2.
Game Describe(const RecordChoice::Progress& progress, const PrivateData& player) {
  const double age = outside->now() - DateTime::FromUnixMilliseconds(progress.saved);
  Game game{progress.levels + 1, static_cast<int>(player.freeDecorSaveDatas.size()), age};
  for (const std::vector<int>& room : player.decorItemBought)
    for (const int looks : room) game.furniture += Utilities::BitCount(looks & ~1);
  return game;
}

// "{1}" is replaced in the result of the first step, so `first` must not contain "{1}" itself.
std::string Fill(const char* key, const char* text, const std::string& first, const std::string& second) {
  return Utilities::Replace(Utilities::Replace(outside->translate(key, text), "{0}", first), "{1}", second);
}

// The level, and what tells the two apart where that is the same.
std::string NameOf(const Game& game, const Game& other) {
  // Furniture is compared first: two games at level 12 with 8 and 11 pieces read "12, furniture:
  // 8" and "12, furniture: 11". If only the levels differ, they are enough. If both are equal the
  // age is added, but not below one second, which also covers the negative ages of a clock that
  // runs ahead.
  const std::string level = std::to_string(game.level);
  if (game.furniture != other.furniture)
    return Fill("level_and_furniture", "{0}, furniture: {1}", level, std::to_string(game.furniture));
  if (game.level != other.level || game.age < 1) return level;
  return Fill("level_and_age", "{0}, played {1} ago", level, CooldownManager::GetPeriodText(game.age));
}

}  // namespace

void TwoGames::Ask(const RecordChoice& choice, const PlayerParts& copy, Callback<RecordChoice> onChosen) {
  // Called before Ask returns, and without the save that follows an answer in the window.
  if (choice.Decide() != RecordChoice::Winner::Open) return onChosen(choice);
  // Open comes only from unordered works, with a readable copy and no foreign owner. So `less`
  // makes Decide() return Cloud, and `greater` makes it return Device.
  const auto answer = [choice, onChosen](std::partial_ordering works) {
    return Callback<>{Core::Instance(), [=] {
                        RecordChoice chosen = choice;
                        chosen.works = works;
                        onChosen(chosen);
                        // All other devices follow.
                        if (works > 0) RecordMirror::NoteDeed(RecordMirror::Deed::Work);
                        // Last, so that the save holds what onChosen has settled and the deed
                        // noted above.
                        SaveManager::SaveGame();
                      }};
  };
  // Read only to count the furniture: level and time of the other game come from choice.there.
  PrivateData other;
  Json::Read(copy.privateJson, other);
  const Game here = Describe(choice.here, SaveManager::privateData()), there = Describe(choice.there, other);
  // The window can't be left with the back button, since onChosen is called only from the two
  // answers.
  Windows().ShowInfo({.title = outside->translate("two_games_title", "Two games"),
                      .message = Fill("played_apart",
                                      "You played on two devices separately.\nOnly one of the games can go on.\n"
                                      "This device: Level {0}\nThe other: Level {1}",
                                      NameOf(here, there), NameOf(there, here)),
                      .posButtonText = outside->translate("other_device", "The other"),
                      .negButtonText = outside->translate("this_device", "This device"),
                      .posAction = answer(std::partial_ordering::less),
                      .negAction = answer(std::partial_ordering::greater),
                      .closeableByPressingBack = false});
}
