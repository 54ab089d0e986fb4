#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "board/ISlotContent.h"
#include "board/goals/ILevelGoal.h"
#include "board/levels/LevelData.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Setup.h"
#include "engine/Vault.h"
#include "foundation/kit/Content.h"
#include "pilot/Furnisher.h"
#include "pilot/LevelPlayer.h"
#include "pilot/LevelSketch.h"
#include "programs/Usage.h"

// Plays the levels and prints a line for each:
//   bot --levels 1-500 --plays 20 --seed 1
// It ends with 1 when a level can't be read or gets stuck, and then tells the seed and the moves that
// led there. Other options:
//   --moves 200     gives that many moves in place of the level's own, and no bonus for those left
//   levels=FOLDER   plays the level files that lie there
//   --careless      taps the largest group and aims at nothing
//   --random        taps whatever can be tapped
//   --each          also prints what each won game took, as moves:score
//   --mixed 1000    plays so many boards of chance instead, with all blockers mixed, and before them
//                   boards with one kind each, until the goal that asks for it was met
//   --furnish 5     furnishes the rooms instead and prints when each piece is bought; it ends with 1 when
//                   one of them takes more levels than that, or three more in a downloaded room

namespace {

using Game = LevelPlayer::Game;
using End = LevelPlayer::End;

template <class T>
T Median(std::vector<T> values) {
  if (values.empty()) return 0;
  std::sort(values.begin(), values.end());
  return values[values.size() / 2];
}

struct Options {
  std::map<std::string, std::string> given{{"--levels", "1-500"}, {"--plays", "20"}, {"--seed", "1"},
                                           {"--moves", "0"},      {"--mixed", "0"},  {"--furnish", "0"}};

  Options(int count, char** arguments) {
    for (int i = 1; i < count; ++i) {
      const std::string name = arguments[i];
      if (name == "--each" || name == "--careless" || name == "--random")
        given[name] = "1";
      else if (given.contains(name) && i + 1 < count)
        given[name] = arguments[++i];
      else if (const std::string fault = Setup::TakeArgument(name); !fault.empty())
        throw std::invalid_argument(fault + "   (bot --help tells what there is)");
    }
  }
  int Number(const std::string& name) const { return given.contains(name) ? std::stoi(given.at(name)) : 0; }
  CasualPlayer::Manner Manner() const {
    using enum CasualPlayer::Manner;
    return Number("--random") ? Random : Number("--careless") ? Careless : Thoughtful;
  }
  std::pair<int, int> Levels() const {
    const std::string& text = given.at("--levels");
    const std::size_t dash = text.find('-');
    const int first = std::stoi(text);
    return {first, dash == std::string::npos ? first : std::stoi(text.substr(dash + 1))};
  }
};

void TellOfStuck(const std::string& level, int seed, const Game& game) {
  std::printf("%s got stuck: seed %d, moves", level.c_str(), seed);
  for (const std::string& move : game.moves) std::printf(" %s,", move.c_str());
  std::printf("\n");
}

// False when a kind has a goal that is never met.
bool PlayKinds(LevelPlayer& player) {
  constexpr int tries = 10;
  bool isGood = true;
  for (ISlotContent* blocker : LevelSketch::Blockers()) {
    const std::string& name = blocker->object->name;
    if (!Content::GetTemplate<ILevelGoal>(name + "Goal")) continue;
    int seed = 1;
    for (; seed <= tries; ++seed) {
      Random::Seed(static_cast<std::uint64_t>(seed));
      if (player.Play(LevelSketch::Only(*blocker), static_cast<std::uint64_t>(seed)).end == End::Won) break;
    }
    isGood &= seed <= tries;
    if (seed > tries) std::printf("%s: its goal can't be met\n", name.c_str());
  }
  return isGood;
}

// False when one of the boards got stuck.
bool PlayMixed(LevelPlayer& player, const Options& options) {
  std::map<End, int> ends;
  const int first = options.Number("--seed"), count = options.Number("--mixed");
  for (int seed = first; seed < first + count; ++seed) {
    Random::Seed(static_cast<std::uint64_t>(seed));
    const Game game = player.Play(LevelSketch::Mix(), static_cast<std::uint64_t>(seed));
    if (game.end == End::Stuck) TellOfStuck("a mixed board", seed, game);
    ++ends[game.end];
  }
  std::printf("%d mixed boards: %d won, %d lost, %d stuck\n", count, ends[End::Won], ends[End::Lost], ends[End::Stuck]);
  return ends[End::Stuck] == 0;
}

// False when something is wrong with the level.
bool PlayLevel(LevelPlayer& player, int level, const Options& options) {
  const std::shared_ptr<LevelDesign> design = LevelData::Instance()->LoadLevel(level - 1, false);
  if (const int moves = options.Number("--moves")) {
    design->movesCount = moves;
    design->bonus = nullptr;  // it would count moves that the level doesn't have
  }

  const auto start = std::chrono::steady_clock::now();
  const int plays = std::max(1, options.Number("--plays"));
  std::vector<int> movesLeft, scores;
  std::vector<float> waits, waitsAfterMixes;
  std::string each;
  int frames = 0, stuck = 0;
  for (int play = 0; play < plays; ++play) {
    const int seed = options.Number("--seed") + play;
    const Game game = player.Play(*design, static_cast<std::uint64_t>(seed));
    frames += game.frames;
    waits.insert(waits.end(), game.waits.begin(), game.waits.end());
    waitsAfterMixes.insert(waitsAfterMixes.end(), game.waitsAfterMixes.begin(), game.waitsAfterMixes.end());
    if (game.end == End::Won) {
      movesLeft.push_back(game.movesLeft);
      scores.push_back(game.score);
      each += " " + std::to_string(design->movesCount - game.movesLeft) + ":" + std::to_string(game.score);
    } else if (game.end == End::Stuck) {
      ++stuck;
      TellOfStuck("level " + std::to_string(level), seed, game);
    }
  }
  const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
  const int wins = static_cast<int>(scores.size());
  std::printf(
      "level %3d: %d of %d won, %d moves left, score %d, %.2f s from tap to tap, %.2f s after mixes, %d frames, %d "
      "ms%s\n",
      level, wins, plays, Median(movesLeft), Median(scores), Median(waits), Median(waitsAfterMixes), frames / plays,
      static_cast<int>(time.count()) / plays, options.Number("--each") ? each.c_str() : "");
  return stuck == 0;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string folder = std::filesystem::temp_directory_path() / ("lorvane-bot-" + Vault::RandomId());
  if (Usage::IsAskedFor(count, arguments))
    return Usage::Tell(
        "bot [--levels 1-500] [--plays 20] [--seed 1] [--moves 30] [--careless] [--random] [--each] [--mixed 1000] "
        "[--furnish 5]");
  bool isGood = true;
  try {
    const Options options(count, arguments);
    Log::SetPrinted(Log::Level::Warning);
    LevelPlayer player(folder, options.Manner());
    const auto [first, last] = options.Levels();
    if (const int longestWait = options.Number("--furnish"))
      isGood = Furnisher(player, options.Number("--seed")).Furnish() <= longestWait;
    else if (options.Number("--mixed") > 0)
      isGood = PlayKinds(player) && PlayMixed(player, options);
    else
      for (int level = first; level <= last; ++level) isGood &= PlayLevel(player, level, options);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    isGood = false;
  }
  std::filesystem::remove_all(folder);
  return isGood ? 0 : 1;
}
