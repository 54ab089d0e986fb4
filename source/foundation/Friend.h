/*
 * Holds one friend's entry with its times as plain numbers. The DateTime getters convert anew on
 * each call, so the numbers are the only state, and one left at 0 reads as the start of 1970.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/DateTime.h"

class Fields;

// One of the player's friends. Times are milliseconds since 1970.
struct Friend {
  std::string Id;  // the key of the entry; not stored
  std::string name;
  std::int64_t lastAskLives = 0;
  std::int64_t lastSendLives = 0;
  std::int64_t friendSince = 0;
  // Text, so convert it before comparing: as strings, "10" sorts before "9".
  std::string level;
  std::string facebookId;
  std::int64_t lastUpdateProfile = 0;
  std::string challengeLevel;
  std::string currentVersion;
  bool hasClaimedReferralReward = false;
  bool isInvited = false;
  bool isInviter = false;
  std::string profileFaceName;

  DateTime FriendSince() const { return DateTime::FromUnixMilliseconds(friendSince); }
  DateTime LastAskLives() const { return DateTime::FromUnixMilliseconds(lastAskLives); }
  DateTime LastSendLives() const { return DateTime::FromUnixMilliseconds(lastSendLives); }
  void Describe(Fields& f);
};
