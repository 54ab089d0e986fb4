#include "DatabaseServer.h"

#include <fcntl.h>
#include <grp.h>
#include <pwd.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <vector>

#include "cloud/Database.h"
#include "engine/Files.h"
#include "engine/Vault.h"

namespace {

// Where Debian has the server's programs, of whatever version.
std::string ProgramFolder() {
  std::string folder(1000, '\0');
  FILE* output = popen("pg_config --bindir", "r");
  folder.resize(output ? std::fread(folder.data(), 1, folder.size(), output) : 0);
  if (output) pclose(output);
  return folder.substr(0, folder.find('\n'));
}

// The server refuses to run as root.
const passwd* OtherUser() {
  if (geteuid() != 0) return nullptr;
  const passwd* user = getpwnam("postgres");
  return user ? user : getpwnam("nobody");
}

// Begins a program that ends with this one.
pid_t Begin(const std::vector<std::string>& words, const std::string& log) {
  const passwd* user = OtherUser();
  std::vector<char*> arguments;
  for (const std::string& word : words) arguments.push_back(const_cast<char*>(word.c_str()));
  arguments.push_back(nullptr);
  const pid_t process = fork();
  if (process != 0) return process;
  if (user && (setgroups(0, nullptr) != 0 || setgid(user->pw_gid) != 0 || setuid(user->pw_uid) != 0)) _exit(1);
  prctl(PR_SET_PDEATHSIG, SIGQUIT);
  setsid();  // or it would go on, stopped by a test, when the shell that began the tests ends
  const int output = open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
  dup2(output, STDOUT_FILENO);
  dup2(output, STDERR_FILENO);
  execv(arguments[0], arguments.data());
  _exit(1);
}

bool IsReady(const std::string& address) {
  try {
    const Database database(address);
    return true;
  } catch (const Database::Fault&) {
    return false;
  }
}

}  // namespace

DatabaseServer::DatabaseServer()
    : folder(std::filesystem::temp_directory_path() / ("lorvane-database-" + Vault::RandomId().substr(0, 12))) {
  std::filesystem::create_directories(folder);
  if (const passwd* user = OtherUser())
    if (chown(folder.c_str(), user->pw_uid, user->pw_gid) != 0) throw std::runtime_error("no folder for a server");
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
  const std::string programs = ProgramFolder(), data = folder + "/data", log = folder + "/log";
  int result = 0;
  waitpid(Begin({programs + "/initdb", "-D", data, "-U", "lorvane", "-A", "trust", "--no-sync", "--locale=C", "-EUTF8"},
                log),
          &result, 0);
  if (result != 0) throw std::runtime_error("PostgreSQL's server can't be used: tools/setup tests installs it");
  // It waits for the disk no more than the cloud's file does, and for a copy of it, which never comes, only when a test
  // says so.
  process = Begin({programs + "/postgres", "-D", data, "-k", folder, "-c", "listen_addresses=", "-c", "fsync=off", "-c",
                   "synchronous_standby_names=copy", "-c", "synchronous_commit=local"},
                  log);
  for (int left = 1200; !IsReady(Address()); usleep(50'000))
    if (--left == 0) throw std::runtime_error("PostgreSQL's server doesn't start: " + Files::Read(log).value_or(""));
}

DatabaseServer::~DatabaseServer() {
  kill(process, SIGINT);  // ends its connections, too
  waitpid(process, nullptr, 0);
  std::filesystem::remove_all(folder);
}

std::string DatabaseServer::Address() const { return "postgresql://lorvane@/postgres?host=" + folder; }

// A schema is as good as a database here, and there at once.
std::unique_ptr<DatabaseServer>& DatabaseServer::Running() {
  static std::unique_ptr<DatabaseServer> server;
  return server;
}

void DatabaseServer::End() { Running().reset(); }

std::string DatabaseServer::NewDatabase() {
  if (!Running()) Running().reset(new DatabaseServer);
  DatabaseServer& server = *Running();
  const std::string name = "test" + std::to_string(++server.databases);
  Database database(server.Address());
  database.Prepare("make", "CREATE SCHEMA " + name);
  database.Ask("make", {});
  return server.Address() + "&options=-csearch_path%3D" + name;
}

std::string DatabaseServer::PlaceFor(const std::string& folder) {
  return std::getenv("STORE") ? NewDatabase() : folder;
}

bool DatabaseServer::HasTwoClouds() {
  const char* store = std::getenv("STORE");
  return store && std::string_view(store) == "clouds";
}
