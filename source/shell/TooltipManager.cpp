#include "shell/TooltipManager.h"

#include "engine/Classes.h"

static const Registered<TooltipManager> registered;

// No tooltip is shown yet.
void TooltipManager::OnFirstFrame() {}
void TooltipManager::HideTooltipImmediately() {}
void TooltipManager::ShowGotSomethingText(std::string_view, Vector2, Color, float, float, bool, float) {}
