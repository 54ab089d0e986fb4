#pragma once

#include <string>

// What a provider gives who signed in there; the cloud takes it for an account.
struct Credential {
  std::string Provider;
  std::string Account;
  std::string Password = {};  // for a cloud that asks for one
};
