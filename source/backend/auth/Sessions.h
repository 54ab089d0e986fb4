#pragma once

#include <optional>
#include <string>
#include <vector>

// The accounts that this device is signed in to, one for each cloud, encrypted in a file of their own: a new game and
// a log-out delete the preferences, but not these.
struct Session {
  std::string realm;  // the cloud, as the player calls it
  std::string id, name;
  std::vector<std::string> providers;
  std::string secret;  // gets tokens for as long as the cloud knows it
  bool isNew = false;  // the account was made by this device, and its record in the cloud is still empty
};

namespace Sessions {

std::vector<Session> All();
std::optional<Session> Of(const std::string& realm);
void Keep(const Session& session);
void Forget(const std::string& realm);

}  // namespace Sessions
