#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

// What the person at the machine can set: addresses, keys and switches, a line each, as in
//   cloud.address = http://127.0.0.1:8080
// assets/settings.txt lists them all with what they are for; a line in settings.txt in the player's
// folder counts before it, and an argument of the program, "cloud.address=...", before both.
namespace Setup {

// A setting that no file lists is a fault and reads as empty.
std::string Text(std::string_view name);
int Number(std::string_view name);
// "on" or "off".
bool IsOn(std::string_view name);

// For this run only.
void Set(std::string_view name, std::string_view value);
// Takes an argument "name=value", which holds for all runs of the program. Returns what is wrong with one that it
// refuses, else nothing.
std::string TakeArgument(std::string_view argument);

// Arguments that are taken while it lives end with it.
class Scope {
 public:
  Scope();
  ~Scope();
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;

 private:
  std::map<std::string, std::string, std::less<>> before;
};

}  // namespace Setup
