/*
 * Compares the player's public name with words from the setup; nothing is kept, so a changed name
 * counts at once.
 */
#include "developer/Tester.h"

#include "engine/Setup.h"
#include "foundation/SaveManager.h"

namespace {
const std::string& Name() { return SaveManager::publicData().playerName; }
std::string Marker() { return Setup::Text("cloud.testMarker"); }
}  // namespace

bool Tester::HasDevice() { return Setup::IsOn("tester.device"); }

bool Tester::IsCalled(std::string_view setting) {
  const std::string word = Setup::Text(setting);
  return HasDevice() && !word.empty() && Name() == word;
}

// An empty marker would be found in every name, so it is ruled out first.
bool Tester::HasMarker() { return !Marker().empty() && Name().find(Marker()) != std::string::npos; }

// With the marker "xx", the name "annxx7" gives "7"; the first place where it occurs counts.
std::string Tester::AfterMarker() {
  return HasMarker() ? Name().substr(Name().find(Marker()) + Marker().size()) : std::string();
}
