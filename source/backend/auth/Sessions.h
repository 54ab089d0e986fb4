#pragma once

#include <optional>
#include <string>
#include <vector>

class Fields;

// The accounts that this device is signed in to, one for each cloud, encrypted in a file of their own: a new game and
// a log-out delete the preferences, but not these. One cloud may have several addresses: who signs in or out at one of
// them does so at all.
struct Session {
  std::string realm;  // the cloud, as the player calls it
  std::string id, name;
  std::vector<std::string> providers;
  std::string secret;  // gets tokens for as long as the cloud knows it
  bool isNew = false;  // the account was made by this device, and its record in the cloud is still empty

  void Describe(Fields& f);
};

namespace Sessions {

std::vector<Session> All();
std::optional<Session> Of(const std::string& realm);
void Keep(const Session& session);
void Forget(const std::string& realm);
// The cloud there doesn't know it. It may be another one than before, and the session's own may come back elsewhere.
void SetAside(const std::string& realm);

}  // namespace Sessions
