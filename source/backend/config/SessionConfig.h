#pragma once

#include "engine/Fields.h"

// Switches that the cloud can change for the running game.
struct SessionConfig {
  bool enableVisitDecor = false;  // visits to other players' rooms are offered
  int minDecorToSubmit = 0;       // items that a room needs to enter the contest
  void Describe(Fields& f) { f("enableVisitDecor", enableVisitDecor)("minDecorToSubmit", minDecorToSubmit); }
};
