#pragma once

#include <map>
#include <string>
#include <string_view>

// The programme for loyal players. It is not held yet.
namespace LoyaltyFunctions {
inline void Initialize() {}
inline void StartSession(bool /*firstInit*/ = false) {}
inline bool LoyaltyEnabled() { return false; }
inline void ShowLoyaltyView() {}
inline void TrackLoyaltyImpression() {}
inline void TrackStoreImpression() {}
inline void TrackStoreExit() {}
inline void TrackPurchaseIntent(std::string_view /*productId*/, std::string_view /*currency*/, double /*price*/) {}
inline void TrackAction(std::string_view, const std::map<std::string, std::string>& = {}) {}
inline void TrackKVP(std::string_view, std::string_view) {}
}  // namespace LoyaltyFunctions
