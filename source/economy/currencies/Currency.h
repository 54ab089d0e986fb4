#pragma once

#include "foundation/GlobalPanelType.h"

class Core;
class GlobalPanelBase;

// Where the manager of a currency is, and what the currency looks and sounds like.
struct Currency {
  GlobalPanelType type;
  GlobalPanelBase* (*manager)(const Core& core);
  const char* icon;
  const char* panel = "";  // the template of its counter; none where changes aren't shown
  const char* gainSound = nullptr;

  // An empty one for a type that the game doesn't have.
  static const Currency& Of(GlobalPanelType type);
};
