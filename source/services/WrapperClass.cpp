#include "services/WrapperClass.h"

#include "engine/Log.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"

void WrapperClass::LogEvent(std::string_view eventName, const std::map<std::string, std::string>&, bool) {
  Log::Debug("[WrapperClass] " + std::string(eventName));
}

bool WrapperClass::NoAdsStatus() {
  const PrivateData& player = SaveManager::playerData().privateData;
  return player.noAdsStatus || player.temporaryNoAdsEndDate > outside->now();
}
