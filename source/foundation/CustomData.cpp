/*
 * Lists the fields of the four player reports, each under a key equal to its member's name. The
 * receiving service knows these names, and undelivered reports wait in the player's record under
 * them, so changing a key affects both. A new member needs an entry here as well, or whatever goes
 * through Fields won't see it.
 */
#include "foundation/CustomData.h"

#include "engine/Fields.h"

void LoginCustomData::Describe(Fields& f) {
  f("user_id", user_id)("login_date", login_date)("installation_date", installation_date);
  f("installation_platform", installation_platform)("installation_source", installation_source);
  f("installation_country", installation_country);
}

void PaymentCustomData::Describe(Fields& f) {
  f("user_id", user_id)("payment_date", payment_date)("installation_platform", installation_platform);
  f("amount_USD", amount_USD);
}

void FreeCurrencyCustomData::Describe(Fields& f) {
  f("collection_type", collection_type)("user_id", user_id)("collection_date", collection_date);
  f("collection_amount", collection_amount)("level", level)("currency_type", currency_type)("balance", balance);
}

void GameActionCustomData::Describe(Fields& f) {
  f("action_type", action_type)("user_id", user_id)("action_date", action_date)("currency_type", currency_type);
  f("level", level)("balance", balance)("currency_spent", currency_spent)("currency_earn", currency_earn);
  f("amount_USD", amount_USD);
}
