// What games report: it's kept for the game's makers, and no player reads it.

#include <array>

#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "engine/Vault.h"

namespace {

Function::Result Keep(const Function::Call& call) {
  if (!call.arguments.is_object()) throw Refusal{400, "a report is an object"};
  call.Write({{"reports/" + call.name + "/" + call.caller + "/" + Vault::RandomId(), call.arguments}});
  return {};
}

const std::array reports{
    Function("TrackLevelReached", Keep),           Function("LogCustomAnalytics", Keep),
    Function("LoginCustomAnalytics", Keep),        Function("LoginCustomAnalyticsTesting", Keep),
    Function("FreeCurrencyCustomAnalytics", Keep), Function("FreeCurrencyCustomAnalyticsTesting", Keep),
    Function("PaymentCustomAnalytics", Keep),      Function("PaymentCustomAnalyticsTesting", Keep),
    Function("GameActionCustomAnalytics", Keep),   Function("GameActionCustomAnalyticsTesting", Keep),
    Function("PendingDataAnalytics", Keep),        Function("PendingDataAnalyticsTesting", Keep),
};

}  // namespace
