/*
 * Runs the game in a window until it is quit. Arguments are taken in first, because one of them
 * may name the folder, and that must be set before the claim, the key check and the engine start.
 * A wrong argument only prints the usage; each later failure is shown in a window too and ends the
 * program with 1.
 */
#include <cstdio>

#include "engine/Breakdown.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/FolderClaim.h"
#include "engine/Setup.h"
#include "engine/VaultKey.h"
#include "engine/Window.h"
#include "programs/Usage.h"
#include "shell/title/StartGame.h"

namespace {

// In a window too: who starts the game from a menu sees no terminal.
int EndWith(const std::string& reason) {
  std::fprintf(stderr, "%s\n", reason.c_str());
  Window::ShowMessage(reason);
  return 1;
}

}  // namespace

// The game in a window. Arguments are settings: lorvane folder=/tmp/second cloud.address=http://...
int main(int count, char** arguments) {
  constexpr const char* usage = "lorvane [SETTING=VALUE...]   (they stand in assets/settings.txt)";
  if (Usage::IsAskedFor(count, arguments)) return Usage::Tell(usage);
  for (int i = 1; i < count; ++i)
    if (const std::string fault = Setup::TakeArgument(arguments[i]); !fault.empty()) return Usage::Tell(usage, fault);
  const std::string folder = Setup::Text("folder");
  Files::SetData(folder);
  if (!FolderClaim::Take()) return EndWith("Lorvane is running already.");
  if (VaultKey::IsLost())
    return EndWith("Your saved game can't be opened: the file vault.key in " + Files::Data() +
                   " is missing or damaged. Nothing was changed; bring it back from a copy.");
  if (const std::string fault = Engine::Start({.dataFolder = folder, .window = true, .sound = true}); !fault.empty())
    return EndWith(fault);
  // An address that is already set stays; only an empty one becomes "own", and that before
  // StartGame.
  if (Setup::Text("cloud.address").empty()) Setup::Set("cloud.address", "own");
  StartGame();
  Engine::RunUntilQuit();
  // Copied before the engine stops; if empty, main ends with 0.
  const std::string failure = Breakdown::Reason();
  Engine::Stop();
  if (!failure.empty()) return EndWith("Lorvane can't go on: " + failure);
}
