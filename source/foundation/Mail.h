#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/DateTime.h"

class Fields;

enum class MailType { MESSAGE, ASK_LIVES, SEND_LIVES, GIFT };
enum class MailLocation { ADMIN, USER };

// A mail in the player's inbox.
struct Mail {
  std::string id;                                   // the key of the entry; not stored
  MailLocation mailLocation = MailLocation::ADMIN;  // not stored
  std::string senderID;
  std::string socialID;
  std::string sender;
  std::vector<std::string> items;  // rewards
  MailType type = MailType::MESSAGE;
  std::string title;
  std::string message;
  std::int64_t date = 0;  // milliseconds since 1970
  bool readStatus = false;
  std::string titleLocalizeKey;
  std::string messageLocalizeKey;

  DateTime Date() const { return DateTime::FromUnixMilliseconds(date); }
  void Describe(Fields& f);
};
