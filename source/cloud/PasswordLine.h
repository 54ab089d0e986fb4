#pragma once

#include <cstddef>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "cloud/Beside.h"
#include "cloud/Exchange.h"

// Requests whose passwords are still to be checked, which takes long on purpose: one after the other, and the addresses
// by turns.
class PasswordLine {
 public:
  // `goOn` gets each request once it's answered. `ring` is called from another thread: then the cloud's calls Finish.
  PasswordLine(Cloud& cloud, std::function<void(Exchange&)> goOn, std::function<void()> ring)
      : cloud(cloud), goOn(std::move(goOn)), beside(std::move(ring)) {}

  void Add(const std::shared_ptr<Exchange>& exchange);
  void Finish() { beside.Finish(); }

 private:
  void DropGuess();
  void CheckNext();
  void EndCheck(const Exchange::Waiting& waiting);

  Cloud& cloud;
  const std::function<void(Exchange&)> goOn;
  std::map<std::string, std::deque<Exchange::Waiting>> guesses;  // by address
  std::size_t guessCount = 0;
  std::string lastGuesser;
  bool isChecking = false;
  Beside beside;
};
