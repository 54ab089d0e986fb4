/*
 * Pairs each member with its field name; the install time is exchanged in milliseconds.
 */
#include "foundation/AttributionData.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void AttributionData::Describe(Fields& f) {
  f("installTime", installTime, Json::milliseconds)("status", status)("campaignName", campaignName);
  f("campaignId", campaignId)("mediaSource", mediaSource);
}
