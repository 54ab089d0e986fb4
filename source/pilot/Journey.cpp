#include "pilot/Journey.h"

#include <fstream>

#include "engine/Engine.h"

bool Journey::Run() {
  std::ifstream lines(file);
  if (!lines) return error = "there is no such file", false;
  Engine::Start({});
  for (std::string text; std::getline(lines, text) && error.empty();) {
    ++line;
    if (text.starts_with("wait ")) {
      for (float left = std::stof(text.substr(5)); left > 0; left -= 1 / 60.f) Engine::Frame(1 / 60.f);
    } else if (!text.empty() && text[0] != '#') {
      error = "there is no act like " + text;
    }
  }
  Engine::Stop();
  return error.empty();
}
