#include "pilot/CasualPlayer.h"

#include <algorithm>

#include "board/CollectionGoal.h"
#include "board/ColorCollectionGoal.h"
#include "board/Slot.h"
#include "engine/Random.h"
#include "session/MatchChainRule.h"
#include "session/MatchClickRule.h"
#include "session/MatchThreeSwapRule.h"
#include "session/SessionInfo.h"

std::string CasualPlayer::Move() {
  best = {};
  LevelRule& rule = *SessionInfo::current->rule;
  if (auto* taps = rule.As<MatchClickRule>()) ThinkOfTaps(*taps);
  if (auto* swaps = rule.As<MatchThreeSwapRule>()) ThinkOfSwaps(*swaps);
  if (auto* chains = rule.As<MatchChainRule>()) ThinkOfChains(*chains);
  if (best.make) best.make();
  return best.name;
}

void CasualPlayer::Consider(float worth, std::string name, std::function<void()> make) {
  constexpr float leastAttention = 0.5f;
  worth *= Random::Range(leastAttention, 1.f);
  if (worth > best.worth) best = {worth, std::move(name), std::move(make)};
}

float CasualPlayer::WorthOf(ISlotContent& content) {
  float worth = 1;
  const auto* colored = content.As<IColored>();
  for (ILevelGoal* goal : SessionInfo::current->goals) {
    if (const auto* colors = goal->As<ColorCollectionGoal>(); colors && colored) {
      const auto wanted = colors->colorTarget.find(colored->color);
      if (wanted != colors->colorTarget.end() && wanted->second > 0) worth += 2;
    }
    if (auto* things = goal->As<CollectionGoal>(); things && !things->IsComplete() && content.EqualContent(things->target))
      worth += 8;
  }
  return worth;
}

template <class List>
float CasualPlayer::WorthOf(const List& contents) {
  float worth = 0;
  for (ISlotContent* content : contents) worth += WorthOf(*content);
  return worth;
}

// --- Taps

void CasualPlayer::ThinkOfTaps(MatchClickRule& rule) {
  for (const MatchClickRule::Group& group : rule.FindMoves()) {
    std::vector<ISlotContent*> contents;
    for (const Slot* slot : group) contents.push_back(slot->GetCurrentContent());
    const bool makesBomb = std::any_of(rule.combinations.begin(), rule.combinations.end(),
                                       [&](const auto& combination) { return combination.IsSuitable(contents); });
    const Ref<Slot> slot = Random::Choice(group);
    Consider(WorthOf(contents) + (makesBomb ? 6.f : 0.f), slot->position.ToString(), [&rule, slot] { rule.Tap(slot); });
  }
  for (Slot* slot : *Slot::allActive) {
    ISlotContent* content = slot->GetCurrentContent();
    if (!content || !content->As<IBomb>()) continue;
    float worth = 9 + WorthOf(*content);
    for (const Side side : Utils::straightSides)
      if (const Slot* near = (*slot)[side]; near && near->chip && near->chip->As<IBomb>()) worth += 15;
    Consider(worth, slot->position.ToString(), [&rule, slot] { rule.Tap(slot); });
  }
}

// --- Swaps

void CasualPlayer::ThinkOfSwaps(MatchThreeSwapRule& rule) {
  for (const MatchThreeSwapRule::Move& move : rule.FindMoves()) {
    const auto isTheWay = [&move](Side side) { return move.from + side == move.to; };
    const auto side = std::find_if(Utils::straightSides.begin(), Utils::straightSides.end(), isTheWay);
    if (side == Utils::straightSides.end()) continue;
    const float worth = WorthOf(move.contents) + static_cast<float>(move.potencial);
    Consider(worth, move.from.ToString() + " to " + move.to.ToString(),
             [&rule, move, side = *side] { rule.SwapByPlayer(Slot::HasSlot(move.from), side); });
  }
}

// --- Chains

namespace {

// People draw on from neighbour to neighbour until they are stuck.
std::vector<Slot*> DrawFrom(Slot* slot) {
  std::vector<Slot*> chain{slot};
  while (true) {
    std::vector<Slot*> next;
    for (const Side side : Utils::straightSides) {
      Slot* near = (*chain.back())[side];
      const bool isFree = near && near->isActiveSlot && std::find(chain.begin(), chain.end(), near) == chain.end();
      if (isFree && ItemColorUtils::IsMatchWith(near->Color(), slot->Color())) next.push_back(near);
    }
    if (next.empty()) return chain;
    chain.push_back(Random::Choice(next));
  }
}

}  // namespace

void CasualPlayer::ThinkOfChains(MatchChainRule& rule) {
  for (Slot* start : *Slot::allActive) {
    if (!ItemColorUtils::IsMatchableColor(start->Color())) continue;
    const std::vector<Slot*> chain = DrawFrom(start);
    if (chain.size() < 2) continue;
    std::vector<ISlotContent*> contents;
    for (const Slot* slot : chain) contents.push_back(slot->GetCurrentContent());
    Consider(WorthOf(contents), start->position.ToString() + " and " + std::to_string(chain.size() - 1) + " more",
             [&rule, chain] {
               rule.StartFillingStack();
               for (Slot* slot : chain) rule.AddSlotToStack(slot);
               rule.ReleaseStack();
             });
  }
}
