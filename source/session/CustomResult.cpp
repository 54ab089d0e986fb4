/*
 * A registered component with empty steps; PlayCustomResultAnimation returns null, so its callers
 * can't count on a clip.
 */
#include "session/CustomResult.h"

#include "engine/Classes.h"

static const Registered<CustomResult> registered;

void CustomResult::Describe(Fields&) {}
void CustomResult::OnFirstFrame() {}
void CustomResult::InitReward() {}
ClipPlayer* CustomResult::PlayCustomResultAnimation() { return nullptr; }
void CustomResult::StartTweenReward() {}
