#include "session/TargetPanel.h"

#include "engine/Classes.h"

static const Registered<TargetPanel> registered;

void TargetPanel::OnEnable() {}
void TargetPanel::HideCounters(bool) {}
void TargetPanel::ShowCounters() {}
std::vector<TargetCounter*> TargetPanel::EmitCounters() { return {}; }
