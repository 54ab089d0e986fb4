/*
 * Turns a filled report into an event on the bus, either as a free collection or as a game action.
 * Both methods leave silently when the type or the user id is empty. The date is taken at sending,
 * so a report belongs right beside the change it tells of.
 */
#include "foundation/BalanceReport.h"

#include "foundation/CustomData.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"

void BalanceReport::SendCollection(std::string_view type) const {
  const std::string user = outside->userId();
  if (type.empty() || user.empty()) return;
  // Spent and price aren't passed on here, so a report that carries them needs SendAction.
  EventBus::Instance().TriggerEvent(EventBusType::FREE_CURRENCY_EVENT,
                                    FreeCurrencyCustomData{.collection_type = std::string(type),
                                                           .user_id = user,
                                                           .collection_date = outside->now(),
                                                           .collection_amount = earned,
                                                           .level = level,
                                                           .currency_type = currency,
                                                           .balance = before});
}

void BalanceReport::SendAction(std::string_view type) const {
  const std::string user = outside->userId();
  if (type.empty() || user.empty()) return;
  // The balance is the one before the change: paying 200 out of 500 reports a balance of 500 and
  // 200 spent.
  EventBus::Instance().TriggerEvent(EventBusType::GAME_ACTION_EVENT,
                                    GameActionCustomData{.action_type = std::string(type),
                                                         .user_id = user,
                                                         .action_date = outside->now(),
                                                         .currency_type = currency,
                                                         .level = level,
                                                         .balance = before,
                                                         .currency_spent = spent,
                                                         .currency_earn = earned,
                                                         .amount_USD = price});
}
