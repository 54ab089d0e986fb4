/*
 * Sets its layers up in Initialize and not from a level, and lets new bulbs come only while fewer
 * are counted than the goal still wants.
 */
#include "board/blockers/LightBulb.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Log.h"

template struct Registered<LightBulb>;

void LightBulb::Initialize() {
  LayeredBlocker::Initialize();
  // The number has to come from the template, since the empty setup override reads no layer from
  // the level.
  SetUpLayers(startLayer);
}

bool LightBulb::GenerationCondition() const {
  const int wanted = SessionInfo::current->ChipCompleteTargetLeft<LightBulb>(), alive = Count<LightBulb>();
  Log::Debug("Target:" + std::to_string(wanted) + ";active:" + std::to_string(alive));
  return alive < wanted;
}
