#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/JsonText.h"
#include "engine/Object.h"
#include "engine/OrderedMap.h"

struct HttpAnswer;

// Values by which the game's makers change it without a release. Until they were fetched those of the
// last run hold, and before the first fetch the defaults.
class RemoteConfigManager final : public Object {
 public:
  RemoteConfigManager();

  // Comes once the new values hold, or with false when there are none.
  void FetchData(Callback<bool> onDone);
  // Whether they were fetched in this run.
  bool IsNew() const { return isNew; }

  int GetIntValue(std::string_view key) const;
  std::string GetStringValue(std::string_view key) const;
  bool GetBoolValue(std::string_view key) const { return GetIntValue(key) != 0 || GetStringValue(key) == "true"; }

  // --- Keys
  static constexpr const char* RC_MIN_VERSION = "min_version";
  static constexpr const char* RC_CURRENT_VERSION = "current_version";
  static constexpr const char* RC_ANNOUNCEMENT_DATA = "announcement_v2";
  static constexpr const char* RC_ANNOUNCEMENT_DATA_DEBUG = "announcement_v2_debug";
  static constexpr const char* RC_AUDIOMOB_VARIANT = "audiomob_enabled_v2";
  static constexpr const char* RC_MINI_TOURNAMENT_TUTORIAL_VARIANT = "mini_tournament_tutorial_variant";
  static constexpr const char* RC_DAILY_BONUS_VARIANT = "daily_bonus_variant";
  static constexpr const char* RC_LOYALTY_VARIANT = "loyalty_enabled";
  static constexpr const char* RC_CONNECT_FACEBOOK_GIFT_VARIANT = "connect_facebook_gift_variant";
  static constexpr const char* RC_LEVELING_1_TO_50_VARIANT = "leveling_1_to_50_variant";
  static constexpr const char* RC_LEVELING_200_TO_300_VARIANT = "leveling_200_to_300_variant";
  static constexpr const char* RC_LEVEL_FAIL_GEM_COST_VARIANT = "level_fail_gem_cost_variant";
  static constexpr const char* RC_TAVISSA = "tavissa_enabled";

 private:
  bool Take(const std::string& json);

  OrderedMap<std::string, JsonText> values;
  bool isNew = false;
};
