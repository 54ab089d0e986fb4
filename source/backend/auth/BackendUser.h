#pragma once

#include <string>
#include <vector>

// Ways to sign in, as stored in settings and reports.
enum class AuthType { Anonymous, Facebook, Apple, Google };

// Who is signed in to the cloud.
struct BackendUser {
  std::string UserId;
  std::string DisplayName;
  std::vector<std::string> ProviderData;  // ids of all providers that sign in to it
  bool IsAnonymous() const { return ProviderData.empty(); }
};
