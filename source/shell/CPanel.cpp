#include "shell/CPanel.h"

#include "engine/Classes.h"

static const Registered<CPanel> registered;

RunState<int> CPanel::uiAnimation;

void CPanel::Describe(Fields&) {}
void CPanel::OnEnable() {}
