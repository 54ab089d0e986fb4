#pragma once

#include <string>
#include <vector>

// Whether a password is right takes a while on purpose, so somebody runs the check beside the cloud's thread
// before the cloud answers.
struct PasswordCheck {
  std::string password;
  std::vector<std::string> known;  // hashes that it may fit; none for a new account
  std::string hash = {};           // the one that it fits, or of a new account its own, once the check has run
  bool isRight = false;            // as each is for a new account
  bool lacksMemory = false;        // then nothing is known of it

  void Run();
};
