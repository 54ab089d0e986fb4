#include "foundation/SocialData.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void SocialData::Describe(Fields& f) {
  f("a", lastUpdateUserMails, Json::milliseconds)("b", lastUpdateAdminMails, Json::milliseconds)("c", adminMails);
  f("d", receivedAdminMails)("e", friends)("f", lastUpdateFriendList, Json::milliseconds)("g", userMails);
  f("h", invitedFriends);
}
