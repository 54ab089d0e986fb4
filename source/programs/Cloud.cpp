#include <sys/resource.h>

#include <csignal>
#include <cstdio>
#include <map>
#include <string>

#include "cloud/CloudServer.h"
#include "engine/Files.h"

// The cloud for many players:
//   cloud --data FOLDER [--port 8080] [--listen 0.0.0.0]
// Games reach it with the setting cloud.address=http://HOST:8080. It ends at Ctrl+C.
//
// Several clouds share a database, whose address then stands in place of the folder: "postgresql://USER@HOST/NAME".
// The password lies better in PGPASSWORD or ~/.pgpass: all on a machine can see how its programs were started.
int main(int count, char** arguments) {
  std::map<std::string, std::string> options{{"--port", "8080"}, {"--data", ""}, {"--listen", "127.0.0.1"}};
  bool isGood = count % 2 == 1;
  for (int i = 1; isGood && i < count; i += 2) {
    isGood = options.contains(arguments[i]);
    options[arguments[i]] = arguments[i + 1];
  }
  if (!isGood || options["--data"].empty()) {
    std::fputs("usage: cloud --data FOLDER [--port 8080] [--listen 127.0.0.1]   (0.0.0.0 lets other machines in)\n",
               stderr);
    return 2;
  }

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
                                          .seeds = Files::Assets() + "/cloud/seeds.json"},
                                         options["--listen"], std::atoi(options["--port"].c_str()), error);
  if (!server) {
    std::fprintf(stderr, "cloud: %s\n", error.c_str());
    return 1;
  }
  std::printf("The cloud runs at %s\n", server->Address().c_str());
  std::fflush(stdout);
  int signal = 0;
  sigwait(&ends, &signal);
}
