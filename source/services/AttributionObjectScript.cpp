/*
 * Turns the pairs of the attribution service into two fields on Core and a saved AttributionData.
 * The first frame makes up an organic answer and sends it through OnConversionData, the same way a
 * real one would come.
 */
#include "services/AttributionObjectScript.h"

#include "engine/Classes.h"
#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"

template struct Registered<AttributionObjectScript>;

// Who installs the game plays it on the same day.
void AttributionObjectScript::OnFirstFrame() {
  const DateTime firstDay = SaveManager::publicData().firstDayPlayed;
  const DateTime installed = firstDay.IsUnset() ? outside->now().Date() : firstDay;
  OnConversionData({{"af_status", "Organic"}, {"install_time", installed.Iso()}});
}

namespace {

// False when a date can't be read.
bool Read(const std::map<std::string, std::string>& data, AttributionData& install) {
  const auto take = [&data](const char* key, std::string& value) {
    if (const auto found = data.find(key); found != data.end()) value = found->second;
  };
  take("af_status", install.status);
  take("campaign", install.campaignName);
  take("campaign_id", install.campaignId);
  take("media_source", install.mediaSource);
  const auto time = data.find("install_time");
  // A missing time is accepted and leaves installTime at its default; one that is there but can't
  // be parsed fails the whole reading.
  return time == data.end() || DateTime::ParseIso(time->second, install.installTime);
}

}  // namespace

void AttributionObjectScript::OnConversionData(const std::map<std::string, std::string>& data) {
  Core& core = *Core::Instance();
  if (const auto status = data.find("af_status"); status != data.end())
    core.organicPlayer = Utilities::ToLower(status->second) == "organic";
  if (const auto source = data.find("media_source"); source != data.end()) core.mediaSource = source->second;
  // Until alreadyInit is set only Core's fields change, and the save stays untouched.
  if (!*Core::alreadyInit) return;

  AttributionData install;
  if (!Read(data, install)) return Log::Error("[AttributionObjectScript] The time of the install can't be read");
  std::optional<AttributionData>& known = SaveManager::privateData().attributionData;
  // Replaces the whole record, so a key that is absent this time ends up empty and doesn't keep
  // its earlier value.
  known = install;
  SaveManager::SaveGame();
}
