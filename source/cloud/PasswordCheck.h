#pragma once

#include <string>

// Whether a password is right takes a while on purpose, so somebody runs the check beside the cloud's thread
// before the cloud answers.
struct PasswordCheck {
  std::string password;
  std::string hash;      // the known one; of a new account none, until the check has run
  bool isRight = false;  // as each is for a new account

  void Run();
};
