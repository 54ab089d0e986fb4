#pragma once

#include <string>

#include "engine/DateTime.h"

class Fields;

// Reports of what players do: sent over the event bus, and kept in the player's record until they
// were delivered. Their names are those of the service that gets them.

struct LoginCustomData {
  std::string user_id;
  DateTime login_date;
  DateTime installation_date;
  std::string installation_platform;
  std::string installation_source;
  std::string installation_country;

  void Describe(Fields& f);
};

struct PaymentCustomData {
  std::string user_id;
  DateTime payment_date;
  std::string installation_platform;
  double amount_USD = 0;

  void Describe(Fields& f);
};

struct FreeCurrencyCustomData {
  std::string collection_type;
  std::string user_id;
  DateTime collection_date;
  int collection_amount = 0;
  int level = 0;
  std::string currency_type;
  double balance = 0;

  void Describe(Fields& f);
};

struct GameActionCustomData {
  std::string action_type;
  std::string user_id;
  DateTime action_date;
  std::string currency_type;
  int level = 0;
  double balance = 0;
  double currency_spent = 0;
  int currency_earn = 0;
  double amount_USD = 0;

  void Describe(Fields& f);
};
