#pragma once

#include <string>

// Ways to sign in, as stored in settings and reports.
enum class AuthType { Anonymous, Facebook, Apple, Google };

// Who is signed in to the cloud.
struct BackendUser {
  std::string UserId;
  std::string DisplayName;
  std::string ProviderId;
};
