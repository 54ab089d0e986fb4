#include "shell/account/TwoGames.h"

#include <string>

#include "backend/cloud/PlayerParts.h"
#include "engine/Clock.h"
#include "engine/Json.h"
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
  std::string lastPlayed;
};

Game Describe(const RecordChoice::Progress& progress, const PrivateData& player) {
  // As the clock on the wall showed it.
  const DateTime time = DateTime::FromUnixMilliseconds(progress.saved).AddSeconds(Clock::LocalNow() - Clock::UtcNow());
  Game game{progress.levels + 1, static_cast<int>(player.freeDecorSaveDatas.size()),
            Utilities::Replace(time.Iso().substr(0, 16), "T", " ")};
  for (const std::vector<int>& room : player.decorItemBought)
    for (const int looks : room) game.furniture += Utilities::BitCount(looks & ~1);
  return game;
}

// The level, and what tells the two apart where that is the same.
std::string NameOf(const Game& game, const Game& other) {
  const std::string level = std::to_string(game.level);
  if (game.level != other.level) return level;
  const bool isFurniture = game.furniture != other.furniture;
  const std::string name = isFurniture ? outside->translate("level_and_furniture", "{0} (furniture: {1})")
                                       : outside->translate("level_and_day", "{0} (last played: {1})");
  return Utilities::Replace(Utilities::Replace(name, "{0}", level), "{1}",
                            isFurniture ? std::to_string(game.furniture) : game.lastPlayed);
}

}  // namespace

void TwoGames::Ask(const RecordChoice& choice, const PlayerParts& copy, Callback<RecordChoice> onChosen) {
  if (choice.Decide() != RecordChoice::Winner::Open) return onChosen(choice);
  const auto answer = [choice, onChosen](std::partial_ordering works) {
    return Callback<>{Core::Instance(), [=] {
                        RecordChoice chosen = choice;
                        chosen.works = works;
                        onChosen(chosen);
                        // All other devices follow.
                        if (works > 0) RecordMirror::NoteDeed(RecordMirror::Deed::Work);
                        SaveManager::SaveGame();
                      }};
  };
  PrivateData other;
  Json::Read(copy.privateJson, other);
  const Game here = Describe(choice.here, SaveManager::privateData()), there = Describe(choice.there, other);
  const std::string question = outside->translate(
      "played_apart", "Which game goes on: level {1} from this device, or level {0} from the other?");
  Core::Instance()->windowManager->ShowInfo(
      {.title = outside->translate("two_games_title", "Two games"),
       .message =
           Utilities::Replace(Utilities::Replace(question, "{0}", NameOf(there, here)), "{1}", NameOf(here, there)),
       .posButtonText = outside->translate("this_device", "This device"),
       .negButtonText = outside->translate("other_device", "The other"),
       .posAction = answer(std::partial_ordering::greater),
       .negAction = answer(std::partial_ordering::less),
       .closeableByPressingBack = false});
}
