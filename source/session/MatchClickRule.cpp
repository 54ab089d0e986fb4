/*
 * A level rule that reports moves as available at any time, while FindMoves lists none; taps and
 * control input change nothing.
 */
#include "session/MatchClickRule.h"

#include "engine/Classes.h"

static const Registered<MatchClickRule> registered;

void MatchClickRule::Describe(Fields& f) { LevelRule::Describe(f); }
Routine<> MatchClickRule::SessionModes(PlayingMode) { co_return; }
void MatchClickRule::Control(bool, bool, bool, Vector2) {}
bool MatchClickRule::IsThereAnyMoves() { return true; }
// Hands back a copy of the given colors and looks at neither neighbours nor type.
std::optional<LevelRule::Colors> MatchClickRule::ColorGeneration(const Colors& colors, const NearColors&, GenerationType) {
  return colors;
}
void MatchClickRule::Tap(Slot*) {}
std::vector<MatchClickRule::Group> MatchClickRule::FindMoves() const { return {}; }
// The group is just the slot that was passed in, without a search around it.
MatchClickRule::Group MatchClickRule::Matcher(Slot* first) { return {first}; }
