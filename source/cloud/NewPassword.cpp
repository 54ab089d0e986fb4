/*
 * Asks twice for a new password and stores its hash for an account. Ask opens the store, and
 * Replace reads, compares, hashes and only then writes, in one step. What fails on the way is
 * thrown as a Refusal, which Ask turns into a line on stderr and the answer 1.
 */
#include "cloud/NewPassword.h"

#include <termios.h>
#include <unistd.h>

#include <cstdio>
#include <iostream>

#include "cloud/Accounts.h"
#include "cloud/PasswordCheck.h"
#include "cloud/Refusal.h"
#include "cloud/Store.h"
#include "engine/Files.h"

namespace {

// The terminal doesn't show what is typed. Ctrl+C would leave it like that, so it's a letter, too.
std::string ReadUnseen(const std::string& question) {
  std::fputs(question.c_str(), stdout);
  std::fflush(stdout);
  termios before{};
  // Fails when the input is a pipe or a file; then there are no settings to change or restore.
  const bool isTerminal = tcgetattr(STDIN_FILENO, &before) == 0;
  termios unseen = before;
  unseen.c_lflag &= ~static_cast<tcflag_t>(ECHO | ISIG);
  if (isTerminal) tcsetattr(STDIN_FILENO, TCSAFLUSH, &unseen);
  std::string line;
  std::getline(std::cin, line);
  if (isTerminal) tcsetattr(STDIN_FILENO, TCSAFLUSH, &before);
  // The Enter key wasn't shown either, so the line is ended here.
  std::puts("");
  return line;
}

void Replace(Store& store, const std::string& name) {
  Accounts accounts(store);
  const std::string password = ReadUnseen("New password for " + name + ": ");
  PasswordCheck check = accounts.CheckFor({}, password);
  if (ReadUnseen("Once more: ") != password) throw Refusal{400, "these were two different ones"};
  // Runs after the comparison, so that two different entries cost no hashing, and outside the step
  // on the store.
  check.Run();
  if (check.lacksMemory) throw Refusal{503, "there is too little memory for that"};
  store.Do([&] { accounts.ReplacePassword(name, check.hash); });
  // Before Ask reports success, so that the message doesn't come ahead of the Sync.
  store.Sync();
}

}  // namespace

int NewPassword::Ask(const std::string& place, const std::string& name) try {
  // A mistyped folder would be made.
  const bool isDatabase = place.find("://") != place.npos;
  if (!isDatabase && !Files::Exists(place + "/cloud.db")) throw Refusal{404, "there is no cloud in " + place};
  std::string error;
  const std::unique_ptr<Store> store = Store::Open(place, error);
  if (!store) throw Refusal{503, error};
  Replace(*store, name);
  std::printf("%s signs in with it from now on.\n", name.c_str());
  return 0;
} catch (const Refusal& refusal) {
  std::fprintf(stderr, "cloud: %s\n", refusal.reason.c_str());
  return 1;
}
