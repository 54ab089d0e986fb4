/*
 * A level rule that leaves describing and initializing to LevelRule; its session modes end at once
 * and control input has no effect.
 */
#include "session/MatchChainRule.h"

#include "engine/Classes.h"

static const Registered<MatchChainRule> registered;

void MatchChainRule::Describe(Fields& f) { LevelRule::Describe(f); }
void MatchChainRule::Initialize() { LevelRule::Initialize(); }
Routine<> MatchChainRule::SessionModes(PlayingMode) { co_return; }
void MatchChainRule::Control(bool, bool, bool, Vector2) {}
// LevelRule::Shuffle asks this, so its answer is yes here too.
bool MatchChainRule::IsThereAnyMoves() { return true; }
// The colors come back as given, whatever the neighbours and the generation type.
std::optional<LevelRule::Colors> MatchChainRule::ColorGeneration(const Colors& colors, const NearColors&, GenerationType) {
  return colors;
}
void MatchChainRule::Serialize(XmlElement) const {}
void MatchChainRule::Deserialize(XmlElement) {}
void MatchChainRule::StartFillingStack() {}
void MatchChainRule::AddSlotToStack(Slot*) {}
void MatchChainRule::ReleaseStack() {}
