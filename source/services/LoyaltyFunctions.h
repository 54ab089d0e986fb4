#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/RegularData.h"

// The programme for loyal players. It isn't held in this country, unless the setting
// "loyalty.available" says so; what the player does is reported to it all the same.
namespace LoyaltyFunctions {

void Initialize();
// A new session for another player or language; else nothing.
void StartSession(bool firstInit = false);
// Whether the player sees anything of the programme.
bool LoyaltyEnabled();

void TrackAction(std::string_view name, const std::map<std::string, std::string>& data = {});
// A gift that was taken, with what of it a film paid for.
void TrackBonus(const std::string& name, const std::vector<RegularData>& rewards,
                const std::vector<RegularData>& byFilm = {});
void TrackKVP(std::string_view key, std::string_view value);

// --- Purchases and visits of the shop
void TrackPurchaseIntent(std::string_view productId, std::string_view currency, double price);
void TrackPurchase(double revenue, std::string_view currency, std::string_view productId, std::string_view orderId);
void TrackStoreImpression();
void TrackStoreExit();

// --- The programme's own page, and its button at home
void ShowLoyaltyView();
void TrackLoyaltyImpression();
// The player exchanged something there: gives it, as in 5 of "gem". False when there is no such thing.
bool HandleRedeem(int quantity, std::string_view referenceCode, std::string_view redemptionId);

}  // namespace LoyaltyFunctions
