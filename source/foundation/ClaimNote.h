#pragma once

#include <string>

#include "engine/JsonText.h"
#include "engine/OrderedMap.h"

class Fields;

// A prize that was claimed and may not have been paid yet (Claims.h).
struct ClaimNote {
  std::string id;
  std::string player;
  std::string kind;
  std::string mark;                          // the node that is taken in the cloud
  OrderedMap<std::string, JsonText> values;  // written in the same step, by path
  std::string details;                       // for whoever pays
  int number = 0;                            // among the prizes that this device has paid; 0 until it has

  void Describe(Fields& f);
};
