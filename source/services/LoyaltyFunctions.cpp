/*
 * Writes the events of the loyalty programme to ReportLog and decides what the player sees of it.
 * Initialize starts a session and listens to the game's currency actions. The session remembers
 * player, language and membership, and LoyaltyEnabled reads the last of these. The tracking
 * functions don't ask LoyaltyEnabled, so they report even when the programme is hidden. The
 * button, the hint and the introduction at home all depend on it.
 */
#include "services/LoyaltyFunctions.h"

#include <exception>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/ABTestManager.h"
#include "developer/Tester.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/StoreService.h"
#include "engine/EnumNames.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/RunState.h"
#include "engine/Setup.h"
#include "engine/Tween.h"
#include "foundation/CustomData.h"
#include "foundation/DataTexts.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/ReportLog.h"
#include "shell/Constants.h"
#include "shell/Feature.h"
#include "shell/Settings.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"

namespace LoyaltyFunctions {
namespace {

struct Session {
  std::string user;
  std::string language;
  bool isMember = false;  // as the service says
};
RunState<Session> session;

void Report(std::string_view name, const ReportLog::Data& data = {}) { ReportLog::Add("loyalty", name, data); }

// Balances are whole numbers there.
void OnGameActionTriggered(GameActionCustomData action) {
  // Earnings win over spending when both are set. The action's balance counts as the one before
  // it: spending 30 of 100 reports an amount of "-30" and a balance of "70". Fractions are cut
  // off.
  const double amount = action.currency_earn != 0 ? action.currency_earn : -action.currency_spent;
  Report("balance", {{"currency", action.currency_type},
                     {"amount", std::to_string(static_cast<std::int64_t>(amount))},
                     {"balance", std::to_string(static_cast<std::int64_t>(action.balance + amount))},
                     {"reason", action.action_type}});
}

// What the shop holds, one a line: first what costs money, then what reward points buy.
std::string AllProducts() {
  std::string forMoney, forPoints;
  for (const ShopDataRow& row : ShopData::Rows()) {
    const StoreProduct* product = StoreService::Instance()->Find(row.Id);
    // Rows for real money take price and currency from the store, and are left out when the store
    // doesn't know the product. Rows for points need no product, as their price stands in the row.
    if (row.Currency == ShopCurrency::real && product)
      forMoney += row.Id + " " + product->currency + " " + types::WriteNumber(product->price) + "\n";
    if (row.Currency == ShopCurrency::point) forPoints += row.Id + " PTS " + types::WriteNumber(row.Price) + "\n";
  }
  return forMoney + forPoints;
}

void OnStatus(bool isMember) {
  // Set before the refresh, since the loyalty button's isWanted reads it through LoyaltyEnabled.
  session->isMember = isMember;
  HomeButton::RefreshAll();
}

}  // namespace

void Initialize() {
  StartSession(true);
  EventBus::Instance().Subscribe<&OnGameActionTriggered>(EventBusType::GAME_ACTION_EVENT);
}

void StartSession(bool firstInit) {
  const BackendUser* user = BackendManager::User();
  // Leaves before the session is touched, so a later call can still start it once the backend, the
  // user and the key are there.
  if (!*BackendManager::IsInitialized || !user || Setup::Text("loyalty.key").empty()) return;
  const std::string language = Preferences::GetText(Constants::PP_LANGUAGE);
  // Both must be the same to skip: a change of language alone starts a new session for the same
  // player.
  if (session->user == user->UserId && session->language == language) return;
  session->user = user->UserId;
  session->language = language;

  ReportLog::Data attributes{{"locale", Utilities::ToLower(language)}};
  const auto& install = SaveManager::privateData().attributionData;
  // The install date goes out in whole seconds, and only with the first session, if attribution
  // data has been saved.
  if (firstInit && install)
    attributes["FIRST_INSTALL_DATE"] = std::to_string(install->installTime.UnixMilliseconds() / 1000);
  Report("session", attributes);
  // Membership is set only here; a later session for another player or language keeps the value.
  if (firstInit) OnStatus(Setup::IsOn("loyalty.available"));
}

bool LoyaltyEnabled() {
  // Passes over both conditions below. Without it the test value must be 1, and its default of 0
  // keeps the programme hidden.
  if (Tester::IsCalled("tester.name")) return true;
  return ABTests().GetValue(Constants::AB_LOYALTY, 0) == 1 && session->isMember;
}

void TrackAction(std::string_view name, const std::map<std::string, std::string>& data) { Report(name, data); }

void TrackBonus(const std::string& name, const std::vector<RegularData>& rewards,
                const std::vector<RegularData>& byFilm) {
  std::map<std::string, std::string> bonus{{"name", name}, {"ad", byFilm.empty() ? "0" : "1"}};
  // A gem of 5 and a hammer of 1 give "gem:5,hammer:1". The comma depends on comparing addresses,
  // so the loop must go by reference and not by copy. With an empty byFilm there is no "rewards"
  // entry at all.
  for (const RegularData& reward : byFilm)
    bonus["rewards"] += (&reward == &byFilm.front() ? "" : ",") + reward.texture + ":" + std::to_string(reward.amount);
  TrackAction("BONUS", bonus);
  // One report for each reward of the gift; those in byFilm appear only in the BONUS report above.
  for (const RegularData& reward : rewards)
    TrackAction(
        "REWARD_CLAIMED",
        {{"type", std::string(EnumName(reward.type))}, {"reason", "bonus"}, {"amount", std::to_string(reward.amount)}});
}

void TrackKVP(std::string_view key, std::string_view value) { Report(key, {{"value", std::string(value)}}); }

void TrackPurchaseIntent(std::string_view productId, std::string_view currency, double price) {
  Report(
      "purchase intent",
      {{"product", std::string(productId)}, {"currency", std::string(currency)}, {"price", types::WriteNumber(price)}});
}

void TrackPurchase(double revenue, std::string_view currency, std::string_view productId, std::string_view orderId) {
  // Purchases on Amazon aren't reported, though TrackPurchaseIntent still reports the intent
  // there.
  if (Settings::Get().targetPlatform == TargetPlatform::Amazon) return;
  Report("purchase", {{"revenue", types::WriteNumber(revenue)},
                      {"currency", std::string(currency)},
                      {"product", std::string(productId)},
                      {"order", std::string(orderId)},
                      {"source", "shop"}});
}

void TrackStoreImpression() { Report("store impression", {{"screen", "Shop"}, {"products", AllProducts()}}); }
void TrackStoreExit() { Report("store exit", {{"screen", "Shop"}}); }

void ShowLoyaltyView() { Report("loyalty view", {{"screen", "Decor"}}); }
void TrackLoyaltyImpression() { Report("loyalty impression", {{"screen", "Decor"}}); }

bool HandleRedeem(int quantity, std::string_view referenceCode, std::string_view redemptionId) {
  const std::string reward = std::to_string(quantity) + " " + std::string(referenceCode);
  try {
    // Both parsing and giving stand inside the try: an exception from either is logged and
    // answered with false.
    Utilities::AddRegular(Utilities::ParseRegular(reward), false);
  } catch (const std::exception& fault) {
    Log::Error("[LoyaltyFunctions] \"" + reward + "\" can't be given: " + fault.what());
    return false;
  }
  // Reached only after the reward was given, so a failed exchange never counts as complete.
  Report("redemption complete", {{"id", std::string(redemptionId)}});
  return true;
}

// --- At home

namespace {

const HomeButton button({.name = "Loyalty",
                         .place = HomeButton::Left,
                         .order = 90,
                         .icon = "leader_icon",
                         .isWanted = &LoyaltyEnabled,
                         .tap = &ShowLoyaltyView,
                         .label = [] { return outside->translate("prizes", "Prizes"); },
                         .pressedAs = "loyalty_program"});

// Now and then those who know the service are reminded of it.
void OnHomeVisit() {
  if (!LoyaltyEnabled()) return;
  // Reported on every visit with the programme enabled, whether or not a hint follows.
  TrackLoyaltyImpression();
  constexpr int visitsBetweenHints = 5;
  DecorSceneController* home = DecorSceneController::Find();
  // A decorSessionCount of 5, 10 or 15 brings the hint, 6 doesn't. Nobody gets it before the
  // introduction has been shown.
  if (SaveManager::privateData().hasShowedLoyaltyIntro && *home->decorSessionCount % visitsBetweenHints == 0)
    After(home, 1, [home] {
      home->ExplainButton("Loyalty", "", outside->translate("loyalty_hint", "Tap here to claim prizes!"));
    });
}
const Feature loyaltyFeature("loyalty", {.onHomeVisit = &OnHomeVisit});

void Introduce() {
  // A reference into the save, so that setting it below is what SaveGame writes.
  bool& wasShown = SaveManager::privateData().hasShowedLoyaltyIntro;
  // Opening stands last because it has an effect: it is tried only if the other checks pass. When
  // the page can't open, the flag stays false and a later call tries again.
  if (wasShown || !LoyaltyEnabled() || !HomePopUp::Open("Decor/WLoyaltyIntro")) return;
  wasShown = true;
  SaveManager::SaveGame();
}
const HomePopUp introduction("loyalty", &Introduce);

}  // namespace
}  // namespace LoyaltyFunctions
