/*
 * A registered component whose preview and first animation are empty steps.
 */
#include "session/GoalPreview.h"

#include "engine/Classes.h"

static const Registered<GoalPreview> registered;

void GoalPreview::Describe(Fields&) {}
void GoalPreview::SetInitialAnimation() {}
void GoalPreview::ShowPreview() {}
