// Reports of what players do, for the game's makers.

#include <algorithm>

#include "backend/http/WebRequestManager.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "foundation/SaveManager.h"
#include "shell/Settings.h"

namespace {

std::int64_t Time(DateTime date) { return date.UnixMilliseconds(); }
// The local date is read when a report goes out. It does not come from the record that the report
// describes.
std::int64_t LocalTime() { return Clock::LocalNow().UnixMilliseconds(); }

// Testers report to places of their own, and only if they want to.
bool IsOn() {
  // Outside testing the setting is switched on again with each call, so the answer there is always
  // true. Only a testing setup can turn reports off.
  if (!Settings::IsForTesting()) Settings::Get().enableAnalytics = true;
  return Settings::Get().enableAnalytics;
}

// The four single reports below share this way out. The body goes to the server now, while the
// record is kept for a failure, when it joins the list that pending points to. When reports are
// off, the record is neither sent nor kept.
template <class Record>
void Send(const std::string& path, const WebRequestManager::Arguments& body, const Record& record,
          std::vector<Record> PlayerData::* pending, bool sendsPending) {
  if (!IsOn()) return;
  // Testing changes only the path: "LoginCustomAnalytics" becomes "LoginCustomAnalyticsTesting".
  WebRequestManager::Report(
      path + (Settings::IsForTesting() ? "Testing" : ""), body,
      {WebRequestManager::Instance(), [record, pending, sendsPending](std::optional<WebRequestError> error,
                                                                      std::optional<WebRequestResponse<>> response) {
         if (!error) {
           Log::Info("Custom analytics : " + response->message);
           // A success shows that the server can be reached, which is a good time for the backlog.
           // UpdatePendingCustomData doesn't go through Send, so this can't start a loop.
           if (sendsPending) WebRequestManager::UpdatePendingCustomData();
           return;
         }
         (SaveManager::playerData().*pending).push_back(record);
         // The list is saved at once, so that the failed record is still there after a restart.
         SaveManager::SaveGame();
         Log::Warning(error->message);
       }});
}

// Removes what was sent; records that came meanwhile stay.
template <class Record>
void RemoveFirst(std::vector<Record>& list, std::size_t count) {
  // Failed records are added at the end, so the first ones in the list are the oldest. The smaller
  // of the two numbers keeps the erase within the list: with a count of 3 and 2 records left, 2
  // go.
  list.erase(list.begin(), list.begin() + static_cast<std::ptrdiff_t>(std::min(count, list.size())));
}

}  // namespace

// The login is kept in its own pending list if it can't be sent, and a success sends the backlog
// too.
void WebRequestManager::LoginCustom(const LoginCustomData& data) {
  Send("LoginCustomAnalytics",
       {{"user_id", data.user_id},
        {"login_date", Time(data.login_date)},
        {"login_date_local", LocalTime()},
        {"installation_date", Time(data.installation_date)},
        {"installation_platform", data.installation_platform},
        {"installation_source", data.installation_source},
        {"installation_country", data.installation_country},
        {"version", Device::Version()}},
       data, &PlayerData::pendingLoginCustomDatas, true);
}

void WebRequestManager::FreeCurrencyCustom(const FreeCurrencyCustomData& data) {
  // The level is reported one higher than in the record, so 0 goes out as 1. The last argument is
  // false: a success here leaves the backlog alone, unlike with the other three reports.
  Send("FreeCurrencyCustomAnalytics",
       {{"collection_type", data.collection_type},
        {"user_id", data.user_id},
        {"collection_date", Time(data.collection_date)},
        {"collection_date_local", LocalTime()},
        {"collection_amount", data.collection_amount},
        {"level", data.level + 1},
        {"currency_type", data.currency_type},
        {"balance", data.balance},
        {"version", Device::Version()}},
       data, &PlayerData::pendingFreeCurrencyCustomDatas, false);
}

void WebRequestManager::PaymentCustom(const PaymentCustomData& data) {
  // The local payment date passes through Date() first, where the other reports send the full
  // local time.
  Send("PaymentCustomAnalytics",
       {{"payment_date", Time(data.payment_date)},
        {"payment_date_local", Time(Clock::LocalNow().Date())},
        {"user_id", data.user_id},
        {"installation_platform", data.installation_platform},
        {"amount_USD", data.amount_USD},
        {"version", Device::Version()}},
       data, &PlayerData::pendingPaymentCustomDatas, true);
}

void WebRequestManager::GameActionCustom(const GameActionCustomData& data) {
  // As with free currency, the level goes out one higher than the record holds it, but a success
  // here does send the backlog.
  Send("GameActionCustomAnalytics",
       {{"action_date", Time(data.action_date)},
        {"action_date_local", LocalTime()},
        {"user_id", data.user_id},
        {"action_type", data.action_type},
        {"level", data.level + 1},
        {"balance", data.balance},
        {"currency_spent", data.currency_spent},
        {"currency_earn", data.currency_earn},
        {"currency_type", data.currency_type},
        {"amount_USD", data.amount_USD},
        {"version", Device::Version()}},
       data, &PlayerData::pendingGameActionCustomDatas, true);
}

// Sends the waiting records of all four kinds in one request and removes them only after the
// server has accepted it.
void WebRequestManager::UpdatePendingCustomData() {
  const PlayerData& player = SaveManager::playerData();
  // The sizes are taken before the request and copied into its callback, because the lists may
  // grow until the answer comes.
  const std::size_t actions = player.pendingGameActionCustomDatas.size(),
                    currencies = player.pendingFreeCurrencyCustomDatas.size(),
                    payments = player.pendingPaymentCustomDatas.size(), logins = player.pendingLoginCustomDatas.size();
  Arguments body;
  // An empty list gets no key in the body, so an empty body means that nothing waits.
  if (actions) body.emplace_back("gameActionData", player.pendingGameActionCustomDatas);
  if (currencies) body.emplace_back("freeCurrencyData", player.pendingFreeCurrencyCustomDatas);
  if (payments) body.emplace_back("paymentData", player.pendingPaymentCustomDatas);
  if (logins) body.emplace_back("loginData", player.pendingLoginCustomDatas);
  // With reports off, the records stay in their lists.
  if (body.empty() || !IsOn()) return;
  Report(std::string("PendingDataAnalytics") + (Settings::IsForTesting() ? "Testing" : ""), body,
         {Instance(), [=](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> response) {
            // After a failure the lists are untouched, and a later call sends the same records
            // again.
            if (error) return Log::Warning(error->message);
            PlayerData& player = SaveManager::playerData();
            // If 2 actions were sent and a third failed meanwhile, the list holds 3, the first 2
            // go and the new one stays.
            RemoveFirst(player.pendingGameActionCustomDatas, actions);
            RemoveFirst(player.pendingFreeCurrencyCustomDatas, currencies);
            RemoveFirst(player.pendingPaymentCustomDatas, payments);
            RemoveFirst(player.pendingLoginCustomDatas, logins);
            // One save after all four removals. Without it the sent records would be back after a
            // restart and go out twice.
            SaveManager::SaveGame();
            Log::Info("Update Pending Analytics : " + response->message);
          }});
}
