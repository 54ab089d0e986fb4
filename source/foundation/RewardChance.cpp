/*
 * Turns weighted lists of reward texts into finished rewards, one for each list. A text is drawn
 * by its weight, a range in it is replaced by one drawn amount, and ParseRegular reads the result.
 * The rewards drawn so far go along to each further draw, so that a "booster" can avoid them.
 */
#include "foundation/RewardChance.h"

#include <numeric>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/Random.h"
#include "foundation/Utilities.h"

namespace {

// "50-100 money" to "73 money".
std::string WithDrawnAmount(const std::string& text) {
  const std::size_t blank = text.find(' ');
  if (blank == std::string::npos) throw std::invalid_argument("An amount without a reward: " + text);
  const int amount = Utilities::GetAmountFromRange(text.substr(0, blank));
  // Keeps the blank and the second word; what follows a further blank is cut off.
  return std::to_string(amount) + text.substr(blank, text.find(' ', blank + 1) - blank);
}

}  // namespace

// Compares with "not more than", so the first one has one chance more and the last one less.
int RewardChance::Draw(const std::vector<int>& chances) {
  int left = Random::Range(0, 10 * std::accumulate(chances.begin(), chances.end(), 0));
  std::size_t drawn = 0;
  // With chances 1 and 3, a draw of 10 gives index 0, while 11 is reduced to 1 and gives index 1.
  // The last index needs no comparison.
  for (; drawn + 1 < chances.size() && left > chances[drawn] * 10; ++drawn) left -= chances[drawn] * 10;
  return static_cast<int>(drawn);
}

std::vector<RegularData> RewardChance::GenerateRewards(std::vector<PairList>& pairs, ParseRegularFormat format) {
  std::vector<RegularData> drawn;
  for (PairList& pair : pairs) drawn.push_back(GenerateRewards(pair, format, drawn));
  return drawn;
}

RegularData RewardChance::GenerateRewards(PairList& pair, ParseRegularFormat format,
                                          const std::vector<RegularData>& drawn) {
  while (pair.chance.size() < pair.rewardStr.size()) {
    Log::Warning("RewardChancePair has invalid chances, adding default value!");
    pair.chance.push_back(1);
  }
  // Surplus chances are cut, or Draw could return an index without a text.
  pair.chance.resize(pair.rewardStr.size());
  std::string text = pair.rewardStr.at(static_cast<std::size_t>(Draw(pair.chance)));
  if (text.find('-') != std::string::npos) text = WithDrawnAmount(text);
  return Utilities::ParseRegular(text, format, &drawn).at(0);
}
