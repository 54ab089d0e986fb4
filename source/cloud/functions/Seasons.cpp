// The season that players hear of.

#include <nlohmann/json.hpp>

#include "cloud/EachDay.h"

namespace {

// Testers read nodes of their own, and the version that players read.
const EachDay season("season", [](const EachDay::Call& call) {
  const auto [first, end] = Schedule::Season(call.today);
  const nlohmann::json data = {{"seasonType", 0},
                               {"startDate", Schedule::Text(first)},
                               {"endDate", Schedule::Text(end)},
                               {"minVersionAmazon", "1.0.0"},
                               {"minVersionGooglePlay", "1.0.0"},
                               {"minVersionHuawei", "1.0.0"}};
  const int version = Schedule::SeasonVersion(call.today);
  call.Write({{"config/seasonalGP",
               {{"version", version}, {"data", data}, {"testingVersion", version}, {"testingData", data}}}});
});

}  // namespace
