#pragma once

#include <string>

#include "engine/DateTime.h"

class Fields;

// Which advertisement brought the player here.
struct AttributionData {
  DateTime installTime;
  std::string status;
  std::string campaignName;
  std::string campaignId;
  std::string mediaSource;

  void Describe(Fields& f);
};
