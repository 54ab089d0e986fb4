/*
 * Hands the mails and friends to Fields under the keys a to h; friends and userMails go through
 * Json::eachRecord, adminMails directly.
 */
#include "foundation/SocialData.h"

#include "engine/Fields.h"
#include "engine/JsonRecords.h"

void SocialData::Describe(Fields& f) {
  f("a", lastUpdateUserMails, Json::milliseconds)("b", lastUpdateAdminMails, Json::milliseconds)("c", adminMails);
  f("d", receivedAdminMails)("e", friends, Json::eachRecord<Friend>())("f", lastUpdateFriendList, Json::milliseconds)(
      "g", userMails, Json::eachRecord<Mail>());
  f("h", invitedFriends);
}
