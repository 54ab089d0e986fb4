/*
 * A level rule in which swaps and control input have no effect, and the session modes end at once.
 */
#include "session/MatchThreeSwapRule.h"

#include "engine/Classes.h"

static const Registered<MatchThreeSwapRule> registered;

void MatchThreeSwapRule::Describe(Fields& f) { LevelRule::Describe(f); }
Routine<> MatchThreeSwapRule::SessionModes(PlayingMode) { co_return; }
void MatchThreeSwapRule::Control(bool, bool, bool, Vector2) {}
// The result always holds a value: the same colors that came in, with neighbours and type unused.
std::optional<LevelRule::Colors> MatchThreeSwapRule::ColorGeneration(const Colors& colors, const NearColors&,
                                                                    GenerationType) {
  return colors;
}
void MatchThreeSwapRule::SwapByPlayer(Slot*, Side) {}
// An empty optional means no solution for the slot, in line with the empty lists that
// FindSolutions and FindMoves return.
std::optional<MatchThreeSwapRule::Solution> MatchThreeSwapRule::MatchAnaliz(Slot*) const { return {}; }
std::vector<MatchThreeSwapRule::Solution> MatchThreeSwapRule::FindSolutions() const { return {}; }
std::vector<MatchThreeSwapRule::Move> MatchThreeSwapRule::FindMoves() const { return {}; }
