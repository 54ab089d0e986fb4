// What games report: nobody reads it, so it's taken and not kept.

#include <array>

#include "cloud/EachDay.h"
#include "cloud/Forget.h"
#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"

namespace {

// Shared by all the functions below. Only the shape is checked; the game gets an empty result, and
// nothing is written.
Function::Result Take(const Function::Call& call) {
  if (!call.arguments.is_object()) throw Refusal{400, "a report is an object"};
  return {};
}

// Older clouds have kept them.
const EachDay noReports("reports", [](const EachDay::Call& call) {
  // Once the branch is gone, the daily work ends at this question.
  if (call.tree.Has("reports")) Forget::At(call, "reports", call.now);
});

// One entry for each name that a game may call. A further report needs only its name here, with
// the same Take.
const std::array reports{
    Function("TrackLevelReached", Take),           Function("LogCustomAnalytics", Take),
    Function("LoginCustomAnalytics", Take),        Function("LoginCustomAnalyticsTesting", Take),
    Function("FreeCurrencyCustomAnalytics", Take), Function("FreeCurrencyCustomAnalyticsTesting", Take),
    Function("PaymentCustomAnalytics", Take),      Function("PaymentCustomAnalyticsTesting", Take),
    Function("GameActionCustomAnalytics", Take),   Function("GameActionCustomAnalyticsTesting", Take),
    Function("PendingDataAnalytics", Take),        Function("PendingDataAnalyticsTesting", Take),
};

}  // namespace
