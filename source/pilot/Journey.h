#pragma once

#include <string>

// A script that plays the game as a person does, headless and faster than real time.
class Journey {
 public:
  explicit Journey(std::string file) : file(std::move(file)) {}

  // False when a line failed; then these tell which and why.
  bool Run();
  int Line() const { return line; }
  const std::string& Error() const { return error; }

 private:
  std::string file;
  int line = 0;
  std::string error;
};
