#include <sys/resource.h>

#include <charconv>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <map>
#include <string>

#include "cloud/CloudServer.h"
#include "cloud/NewPassword.h"
#include "engine/Files.h"
#include "programs/Usage.h"

// The cloud for many players:
//   cloud --data FOLDER [--port 8080] [--listen 0.0.0.0] [--game ADDRESS]
//   cloud --data FOLDER --new-password NAME
// Games reach it with the setting cloud.address=http://HOST:8080. Who is invited reads where the game is to be had, if
// --game says it. It ends at Ctrl+C.
//
// Several clouds share a database, whose address then stands in place of the folder: "postgresql://USER@HOST/NAME".
// The password lies better in PGPASSWORD or ~/.pgpass: all on a machine can see how its programs were started.
int main(int count, char** arguments) {
  constexpr const char* usage =
      "cloud --data FOLDER [--port 8080] [--listen 127.0.0.1] [--game ADDRESS]\n"
      "--listen 0.0.0.0 lets other machines in; --game tells who is invited where to get the game\n"
      "--new-password NAME gives that player one in place of a forgotten one, also while the cloud runs";
  if (Usage::IsAskedFor(count, arguments)) return Usage::Tell(usage);
  std::map<std::string, std::string> options{
      {"--port", "8080"}, {"--data", ""}, {"--listen", "127.0.0.1"}, {"--game", ""}, {"--new-password", ""}};
  for (int i = 1; i < count; i += 2) {
    const std::string name = arguments[i];
    if (!options.contains(name)) return Usage::Tell(usage, "There is no option " + name + ".");
    if (i + 1 == count) return Usage::Tell(usage, name + " needs a value.");
    options[name] = arguments[i + 1];
  }
  const std::string& port = options["--port"];
  std::uint16_t number = 0;
  if (const auto [end, error] = std::from_chars(port.data(), port.data() + port.size(), number);
      error != std::errc() || end != port.data() + port.size())
    return Usage::Tell(usage, "--port takes a number up to 65535, not \"" + port + "\".");
  if (options["--data"].empty()) return Usage::Tell(usage, "--data is missing: the place for what it keeps.");
  if (!options["--new-password"].empty()) return NewPassword::Ask(options["--data"], options["--new-password"]);

  if (!options["--game"].empty() && options["--game"].find("://") == std::string::npos)
    return Usage::Tell(usage, "--game takes an address such as https://example.org/lorvane.");

  // Each player holds a connection.
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);

  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);

  std::string error;
  const auto server = CloudServer::Start({.data = options["--data"],
                                          .content = Files::Built() + "/bundles",
                                          .seeds = Files::Assets() + "/cloud/seeds.json",
                                          .game = options["--game"]},
                                         options["--listen"], number, error);
  if (!server) {
    std::fprintf(stderr, "cloud: %s\n", error.c_str());
    return 1;
  }
  for (const std::string& address : server->Addresses()) std::printf("The cloud runs at %s\n", address.c_str());
  std::fflush(stdout);
  int signal = 0;
  sigwait(&ends, &signal);
}
