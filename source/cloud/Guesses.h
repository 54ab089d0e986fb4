#pragma once

#include <cstdint>
#include <map>
#include <string>

// Whoever tries passwords waits longer after each failure. It's the sender who waits, never the account: nobody
// can shut out another player.
class Guesses {
 public:
  // Throws a Refusal for who has to wait.
  void Check(const std::string& sender, std::int64_t now) const;
  void NoteFailure(const std::string& sender, std::int64_t now);

 private:
  struct Sender {
    int failures = 0;
    std::int64_t end = 0;  // of the wait
  };
  std::map<std::string, Sender> senders;
};
