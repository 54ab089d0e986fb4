#pragma once

#include <string>

#include "engine/DateTime.h"
#include "engine/OrderedMap.h"
#include "foundation/Friend.h"
#include "foundation/Mail.h"

class Fields;

// The part of the player's record that holds mails and friends.
struct SocialData {
  DateTime lastUpdateUserMails;
  DateTime lastUpdateAdminMails;
  OrderedMap<std::string, Mail> adminMails;
  OrderedMap<std::string, int> receivedAdminMails;  // ids of all that ever came
  OrderedMap<std::string, Friend> friends;          // by user id
  DateTime lastUpdateFriendList;
  OrderedMap<std::string, Mail> userMails;
  OrderedMap<std::string, std::string> invitedFriends;

  void Describe(Fields& f);
};
