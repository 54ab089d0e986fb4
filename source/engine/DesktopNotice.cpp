#include "engine/DesktopNotice.h"

#include <SDL.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <list>
#include <memory>
#include <vector>

#include "engine/Device.h"
#include "engine/RunState.h"
#include "engine/WhileHidden.h"

namespace {

// The program that shows one waits for a click, and then prints the name of the action. It ends with the run.
struct Shown {
  ~Shown() {
    close(output);
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
  }
  pid_t process;
  int output;
  std::function<void()> onClick;
};
RunState<std::list<std::unique_ptr<Shown>>> notices;
RunState<std::string> last;

// Without a shell, so that a text is only a text. None when the desktop has no such program.
std::unique_ptr<Shown> Start(const std::string& title, const std::string& text, std::function<void()> onClick) {
  std::array<int, 2> pipe{};
  if (pipe2(pipe.data(), O_CLOEXEC) != 0) return nullptr;
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, pipe[1], STDOUT_FILENO);
  std::vector<std::string> words{
      "notify-send", "--wait", "--action=default=" + Device::ProductName(), "--app-name=" + Device::ProductName(), "--",
      title,         text};
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t process = 0;
  const int fault = posix_spawnp(&process, arguments[0], &files, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  close(pipe[1]);
  if (fault) return close(pipe[0]), nullptr;
  fcntl(pipe[0], F_SETFL, O_NONBLOCK);
  return std::unique_ptr<Shown>(new Shown{process, pipe[0], std::move(onClick)});
}

void BringBack() {
  for (Uint32 id = 1; SDL_Window* window = SDL_GetWindowFromID(id); ++id) {
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
  }
}

// Its output ends when it was closed, with or without a click.
void LookForClicks() {
  for (auto notice = notices->begin(); notice != notices->end();) {
    std::array<char, 64> printed{};
    const ssize_t count = read((*notice)->output, printed.data(), printed.size());
    if (count < 0) {
      ++notice;
      continue;
    }
    const std::unique_ptr<Shown> ended = std::move(*notice);
    notice = notices->erase(notice);
    if (count == 0) continue;
    ended->onClick();
    BringBack();
  }
}
const WhileHidden clicks(&LookForClicks);

}  // namespace

void DesktopNotice::Show(const std::string& title, const std::string& text, std::function<void()> onClick) {
  *last = title + ": " + text;
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  if (auto shown = Start(title, text, std::move(onClick))) notices->push_back(std::move(shown));
}

const std::string& DesktopNotice::Last() { return *last; }
