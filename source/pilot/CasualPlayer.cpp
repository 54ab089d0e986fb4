#include "pilot/CasualPlayer.h"

#include <algorithm>

#include "board/Slot.h"
#include "engine/Random.h"
#include "session/SessionInfo.h"
#include "session/rules/MatchChainRule.h"
#include "session/rules/MatchClickRule.h"
#include "session/rules/MatchThreeSwapRule.h"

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
  if (wantsToLose) worth = 1 / worth;
  if (worth > best.worth) best = {worth, std::move(name), std::move(make)};
}

// What the goals ask for counts most, and a little also what lies beside it.
float CasualPlayer::WorthOf(Slot& slot) {
  constexpr int most = 4;  // that one goal can add
  float worth = 1;
  for (ILevelGoal* goal : SessionInfo::current->goals) {
    if (goal->IsComplete()) continue;
    worth += 2 * static_cast<float>(std::min(goal->GetAssess(slot), most));
    for (const Side side : Utils::straightSides)
      if (Slot* near = slot[side]) worth += 0.25f * static_cast<float>(std::min(goal->GetAssess(*near), most));
  }
  return worth;
}

float CasualPlayer::WorthOf(const std::vector<Slot*>& slots) {
  float worth = 0;
  for (Slot* slot : slots) worth += WorthOf(*slot);
  return worth;
}

// --- Taps

void CasualPlayer::ThinkOfTaps(MatchClickRule& rule) {
  for (const MatchClickRule::Group& group : rule.FindMoves()) {
    constexpr std::size_t sizeForBomb = 5;
    const Ref<Slot> slot = Random::Choice(group);
    Consider(WorthOf(group) + (group.size() < sizeForBomb ? 0.f : 6.f), slot->position.ToString(),
             [&rule, slot] { rule.Tap(slot); });
  }
  for (Slot* slot : *Slot::allActive) {
    const ISlotContent* content = slot->GetCurrentContent();
    if (!content || !slot->chip || !slot->chip->As<IBomb>()) continue;
    float worth = 2 * WorthOf(*slot);
    for (const Side side : Utils::allSides)
      if (Slot* near = (*slot)[side]) worth += WorthOf(*near) + (near->chip && near->chip->As<IBomb>() ? 10.f : 0.f);
    Consider(worth, slot->position.ToString(), [&rule, slot] { rule.Tap(slot); });
  }
}

// --- Swaps

void CasualPlayer::ThinkOfSwaps(MatchThreeSwapRule& rule) {
  for (const MatchThreeSwapRule::Move& move : rule.FindMoves()) {
    const auto isTheWay = [&move](Side side) { return move.from + side == move.to; };
    const auto side = std::find_if(Utils::straightSides.begin(), Utils::straightSides.end(), isTheWay);
    if (side == Utils::straightSides.end()) continue;
    std::vector<Slot*> slots;
    for (const ISlotContent* content : move.contents) slots.push_back(content->slot);
    const float worth = WorthOf(slots) + static_cast<float>(move.potencial);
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
    Consider(WorthOf(chain), start->position.ToString() + " and " + std::to_string(chain.size() - 1) + " more",
             [&rule, chain] {
               rule.StartFillingStack();
               for (Slot* slot : chain) rule.AddSlotToStack(slot);
               rule.ReleaseStack();
             });
  }
}
