/*
 * Chooses and makes one move in the running level. Move lets the methods for the level's kind of
 * rule collect candidates; each candidate is rated, mostly through WorthOf, and handed to
 * Consider, which blurs the rating by chance and keeps the highest in best. A candidate carries
 * its move as a function, and that is called only after all were compared, so the board stays as
 * it is while they are rated. The manner changes both the rating and the blur.
 */
#include "pilot/CasualPlayer.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "board/blockers/Balloon.h"
#include "board/blockers/ClosingBlocker.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/Foam.h"
#include "board/blockers/ShootingGenerator.h"
#include "engine/Random.h"
#include "pilot/Foresight.h"
#include "session/rules/MatchChainRule.h"
#include "session/rules/MatchClickRule.h"
#include "session/rules/MatchThreeSwapRule.h"

std::string CasualPlayer::Move() {
  // Drops the last move's idea, whose function refers to that level's rule, and sets the worth to
  // beat back to 0.
  best = {};
  LevelRule& rule = *SessionInfo::current->rule;
  if (auto* taps = rule.As<MatchClickRule>()) ThinkOfTaps(*taps);
  if (auto* swaps = rule.As<MatchThreeSwapRule>()) ThinkOfSwaps(*swaps);
  if (auto* chains = rule.As<MatchChainRule>()) ThinkOfChains(*chains);
  if (best.make && beforeMove) beforeMove(*best.slot);
  if (best.make) best.make();
  // Still empty when no candidate was rated above 0.
  return best.name;
}

// A thoughtful player sees between half and all of a move's worth, so a move of 6 can beat one of
// 10 that looks like 5. A careless one sees at least 0.99 of it, which does little more than break
// ties.
void CasualPlayer::Consider(float worth, const Slot& slot, const std::string& way, std::function<void()> make) {
  constexpr float leastAttention = 0.5f, leastToCount = 0.99f, leastToChoose = 0.001f;
  // A random player ignores the worth; the lower end lies above 0 so that each candidate can be
  // chosen.
  worth = manner == Manner::Random
              ? Random::Range(leastToChoose, 1.f)
              : worth * Random::Range(manner == Manner::Careless ? leastToCount : leastAttention, 1.f);
  // Turns the order round: 4 becomes 0.25 and loses to 0.5, which becomes 2. What is below 0 stays
  // there and isn't chosen.
  if (manner == Manner::Losing) worth = 1 / worth;
  if (worth > best.worth) best = {worth, &slot, slot.position.ToString() + way, std::move(make)};
}

namespace {

// How much a match in this slot does for what lies beside it.
float HarmBeside(const Slot& slot, const Slot& near) {
  constexpr float hit = 1.5f, hope = 0.25f, lastHit = 6;
  ISlotContent* content = near.GetCurrentContent();
  // An empty slot leaves here too, as the cast of a null pointer gives null; the lines below rely
  // on having content.
  if (!dynamic_cast<DamagedBeside*>(content)) return hope;
  if (dynamic_cast<ClosingBlocker*>(content) && content->As<ILayered>()->layer == 1) return lastHit;  // it closes again
  if (content->As<Foam>()) return lastHit;  // it grows after each move that spares it
  if (const auto* safe = content->As<IDestroyable>(); safe && !safe->CanDestroy()) return hope;
  const bool hasColor = ItemColorUtils::IsPhysicalColor(near.Color());
  // A blocker with a colour of its own counts as hit only by a match of that colour.
  return !hasColor || near.Color() == slot.Color() ? hit : hope;
}

// What leaves the board above this slot sinks with each chip that goes; balloons rise while nothing does.
float HelpToLeave(const Slot& slot) {
  constexpr float help = 4;
  float worth = 0;
  for (const Slot* above : *Slot::allActive) {
    // Only the same column counts, and a larger y is higher up. Two items to drop and one balloon
    // above the slot give 4 + 4 - 4 = 4.
    if (above->x() != slot.x() || above->y() <= slot.y()) continue;
    ISlotContent* content = above->GetCurrentContent();
    if (!content || !content->As<IDropItem>()) continue;
    worth += content->As<Balloon>() ? -help : help;
  }
  return worth;
}

// What a goal asks for in that slot.
float AskedIn(Slot& slot) {
  constexpr int most = 4;  // that one goal can add
  int worth = 0;
  for (ILevelGoal* goal : SessionInfo::current->goals)
    if (!goal->IsComplete()) worth += std::min(goal->GetAssess(slot), most);
  // Finished goals add nothing, and one goal that asks for 10 here adds no more than 4.
  return static_cast<float>(worth);
}

float WorthBeside(const Slot& slot, Slot& near) {
  constexpr float shot = 6, much = 1;
  if (dynamic_cast<ShootingGenerator*>(near.GetCurrentContent())) return shot;
  const float harm = HarmBeside(slot, near);
  // A blocker that is hit and that goals ask for twice gives 1.5 * 2 = 3, one that is merely near
  // 0.25 * 2 = 0.5. Only a real hit lets things sink, so only then does the column above it count,
  // and balloons there take nothing off.
  return harm * AskedIn(near) + (harm > much ? std::max(0.f, HelpToLeave(near)) : 0);
}

}  // namespace

// What the goals ask for counts most, also beside a match or on its way out.
float CasualPlayer::WorthOf(Slot& slot) {
  constexpr float least = 0.2f;
  float worth = 1 + HelpToLeave(slot) + 2 * AskedIn(slot);
  for (const Side side : Utils::straightSides)
    if (Slot* near = slot[side]) worth += WorthBeside(slot, *near);
  // A plain slot under one balloon would come to 1 - 4 = -3 and drag its whole group down; the
  // floor makes it 0.2.
  return std::max(worth, least);
}

float CasualPlayer::WorthOf(const std::vector<Slot*>& slots) const {
  // The size alone is the worth, so a careless player goes for the largest group.
  if (IsAimless()) return static_cast<float>(slots.size());
  float worth = 0;
  for (Slot* slot : slots) worth += WorthOf(*slot);
  return worth;
}

// --- Taps

namespace {

bool Reaches(const IChip& bomb, int2 from, int2 to) {
  const std::string& name = bomb.object->name;
  if (name == "HorizontalRocket") return from.y == to.y;
  if (name == "VerticalRocket") return from.x == to.x;
  // Anything but the two rockets is taken to reach its own slot and the eight around it.
  return std::max(std::abs(from.x - to.x), std::abs(from.y - to.y)) <= 1;
}

// What only power-ups break, and what no match reaches now.
std::vector<int2> FindTargets(const Foresight& foresight) {
  std::vector<int2> targets = foresight.Unreached();
  for (Slot* slot : *Slot::allActive) {
    ISlotContent* content = slot->GetCurrentContent();
    // Neither a chip nor something that a match beside it damages, so only a power-up is left to
    // break it.
    const bool isTough =
        content && content->As<IDestroyable>() && !content->As<SimpleChip>() && !dynamic_cast<DamagedBeside*>(content);
    if (isTough && Foresight::IsWanted(*slot)) targets.push_back(slot->position);
  }
  return targets;
}

// The power-up comes where one taps: beside such a target, if there are any.
Slot* PlaceForBomb(const std::vector<Slot*>& group, const std::vector<int2>& targets) {
  // Stays the choice when there are no targets, as the loops below then change nothing.
  Slot* best = Random::Choice(group);
  int least = std::numeric_limits<int>::max();
  for (Slot* slot : group)
    for (const int2 target : targets) {
      const int2 way = target - slot->position;
      // Steps along the grid: from (1, 3) to (3, 4) it is 2 + 1 = 3. Of equally near slots the
      // first is kept.
      const int distance = std::abs(way.x) + std::abs(way.y);
      if (distance >= least) continue;
      least = distance;
      best = slot;
    }
  return best;
}

}  // namespace

// Whatever is large; a power-up as soon as it lies there.
void CasualPlayer::TapCarelessly(MatchClickRule& rule) {
  // Groups are worth their size here, so a power-up competes like a group of five.
  constexpr float worthOfBomb = 5;  // as the group that it came from
  for (const MatchClickRule::Group& group : rule.FindMoves()) {
    const Ref<Slot> slot = Random::Choice(group);
    Consider(WorthOf(group), *slot, {}, [&rule, slot] { rule.Tap(slot); });
  }
  for (Slot* slot : *Slot::allActive) {
    ISlotContent* content = slot->GetCurrentContent();
    if (content && content->As<IBomb>()) Consider(worthOfBomb, *slot, {}, [&rule, slot] { rule.Tap(slot); });
  }
}

void CasualPlayer::ThinkOfTaps(MatchClickRule& rule) {
  if (IsAimless()) return TapCarelessly(rule);
  const Foresight foresight;
  // Found once for the whole turn, since all candidates are rated on the same board.
  const std::vector<int2> targets = FindTargets(foresight);
  for (const MatchClickRule::Group& group : rule.FindMoves()) {
    constexpr std::size_t sizeForBomb = 5;
    const Ref<Slot> slot = PlaceForBomb(group, targets);
    constexpr float worthOfBomb = 6, worthOfWay = 6;
    const float prospect = worthOfWay * static_cast<float>(foresight.WaysOpened(group));
    // A group of five worth 5 that opens one way comes to 5 + 6 + 6 = 17, while four slots worth 4
    // that open none stay at 4.
    Consider(WorthOf(group) + prospect + (group.size() < sizeForBomb ? 0 : worthOfBomb), *slot, {},
             [&rule, slot] { rule.Tap(slot); });
  }
  for (Slot* slot : *Slot::allActive) {
    ISlotContent* content = slot->GetCurrentContent();
    if (!content || !content->As<IBomb>()) continue;  // below a block it does nothing
    constexpr float waste = 0.7f;                     // to hit what nobody asks for
    float worth = 2 * WorthOf(*slot);
    // Each other slot in reach has to earn its place: a plain one worth 1 adds 0.3, one at the
    // floor of 0.2 takes 0.5 away.
    for (Slot* other : *Slot::allActive)
      if (other != slot && Reaches(*slot->chip, slot->position, other->position)) worth += WorthOf(*other) - waste;
    for (const Side side : Utils::allSides)
      if (Slot* near = (*slot)[side]; near && near->chip && near->chip->As<IBomb>()) worth += 10;
    // One that is needed elsewhere is kept.
    const bool isAimed = std::any_of(targets.begin(), targets.end(),
                                     [&](int2 target) { return Reaches(*slot->chip, slot->position, target); });
    // With targets about, a worth of 8 becomes 28 when one is in reach and 2 when none is; without
    // targets it stays 8.
    if (!targets.empty()) worth = isAimed ? worth + 20 : worth / 4;
    Consider(worth, *slot, {}, [&rule, slot] { rule.Tap(slot); });
  }
}

// --- Swaps

void CasualPlayer::ThinkOfSwaps(MatchThreeSwapRule& rule) {
  for (const MatchThreeSwapRule::Move& move : rule.FindMoves()) {
    // The rule wants a side and not a goal slot, so the side that leads from one to the other is
    // looked up; a move that isn't to a straight neighbour is passed over.
    const auto isTheWay = [&move](Side side) { return move.from + side == move.to; };
    const auto side = std::find_if(Utils::straightSides.begin(), Utils::straightSides.end(), isTheWay);
    if (side == Utils::straightSides.end()) continue;
    std::vector<Slot*> slots;
    for (const ISlotContent* content : move.contents) slots.push_back(content->slot);
    const float worth = WorthOf(slots) + static_cast<float>(move.potencial);
    Slot* from = Slot::HasSlot(move.from);
    // The function is called after this loop has ended, so it holds the slot and the side by value
    // and not the move.
    Consider(worth, *from, " to " + move.to.ToString(), [&rule, from, side = *side] { rule.SwapByPlayer(from, side); });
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
      // No slot joins twice, which also makes the drawing come to an end.
      const bool isFree = near && near->isActiveSlot && std::find(chain.begin(), chain.end(), near) == chain.end();
      // Compared with the first slot and not the last, so the chain can't drift to another colour.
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
    // One chance walk for each start: slots of the same patch can give chains of different length,
    // which then compete in Consider.
    const std::vector<Slot*> chain = DrawFrom(start);
    if (chain.size() < 2) continue;
    Consider(WorthOf(chain), *start, " and " + std::to_string(chain.size() - 1) + " more", [&rule, chain] {
      rule.StartFillingStack();
      // In the order drawn, so that each slot is a neighbour of the one before it.
      for (Slot* slot : chain) rule.AddSlotToStack(slot);
      rule.ReleaseStack();
    });
  }
}
