/*
 * Binds the members of the team records to the keys they are read and written by. Some keys differ
 * from the member, such as "ap" for activePoint, and times pass through Json::milliseconds.
 */
#include "social/teams/TeamRecords.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void TeamInfo::Describe(Fields& f) {
  f("teamId", teamId)("badge", badge)("created", created, Json::milliseconds)("description", description);
  f("memberCount", memberCount)("name", name)("required_level", required_level)("open", open);
  f("open_index", open_index)("leader", leader)("country", country)("ap", activePoint);
}

void TeamMember::Describe(Fields& f) { f("helps", helps)("joinedSince", joinedSince, Json::milliseconds); }

void PlayerTeamStatus::Describe(Fields& f) {
  f("teamId", teamId)("pendingTeams", pendingTeams)("leaveCounter", leaveCounter)("ap", activePoint);
  f("lastAskedLives", lastAskedLives, Json::milliseconds)("lastLeave", lastLeave, Json::milliseconds);
}

// The chat's id doubles as its time in Unix milliseconds: "1000" gives one second after the start
// of 1970, and an id without leading digits gives that start itself.
DateTime TeamChat::Time() const { return DateTime::FromUnixMilliseconds(std::atoll(chatId.c_str())); }

void TeamChat::Describe(Fields& f) {
  f("userId", userId)("type", type)("livesRecieved", livesRecieved)("message", message);
  f("autoGenMsgType", autoGenMsgType)("name", name);
}
