/*
 * Plays many games at once against several clouds that share one database, while clouds are killed
 * and replaced. Town forks a keeper process, which forks the clouds; they share one port, and a
 * piece of shared memory carries the orders and counts between the test and them. Each simulated
 * game acts on a thread of its own. The processes must be forked before those threads begin, so a
 * Town is made before its games. At the end the games compare what they know with what the clouds
 * have.
 */
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <functional>
#include <new>
#include <random>
#include <thread>
#include <vector>

#include "DatabaseServer.h"
#include "Folder.h"
#include "SimulatedGame.h"
#include "Testing.h"
#include "cloud/CloudServer.h"
#include "engine/DateTime.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace {

// Milliseconds since 1970 by the real clock. The clouds add what SetTime has stored, so they can
// live in 2027.
std::int64_t Now() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
      .count();
}

// A port that only clouds get, which share it.
class SharedPort {
 public:
  // Binds to port 0, so that the system picks a free one, and asks which it was. The socket never
  // listens and thus gets no connections; it only keeps the number taken while clouds die and
  // begin.
  SharedPort() {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    const int on = 1;
    // Must come before bind: sockets can share a port only if each has set this first.
    setsockopt(holder, SOL_SOCKET, SO_REUSEPORT, &on, sizeof on);
    REQUIRE(bind(holder, reinterpret_cast<sockaddr*>(&place), size) == 0);
    getsockname(holder, reinterpret_cast<sockaddr*>(&place), &size);
    number = ntohs(place.sin_port);
  }
  ~SharedPort() { Free(); }
  // For a cloud that shares it with nobody.
  void Free() {
    // The exchange leaves -1 behind, so the destructor closes nothing after an earlier Free.
    if (holder >= 0) close(std::exchange(holder, -1));
  }
  int Number() const { return number; }

 private:
  int holder = socket(AF_INET, SOCK_STREAM, 0), number = 0;
};

// Clouds in processes of their own behind one address, and somebody who kills one now and then.
class Town {
 public:
  // A place that isn't a database belongs to one cloud alone, so the port is let go for it. The
  // constructor returns once all clouds have reported.
  Town(std::string place, int clouds) : place(std::move(place)) {
    if (!this->place.starts_with("postgresql:")) port.Free();
    // Text still in the buffer would be copied into every child.
    std::fflush(stdout);
    keeper = fork();  // before there are threads
    // Doesn't return: the child stays in Keep until it's killed.
    if (keeper == 0) Keep(clouds);
    while (shared->begun < clouds) usleep(1000);
  }
  ~Town() {
    kill(keeper, SIGKILL);  // the clouds end with it
    waitpid(keeper, nullptr, 0);
    munmap(shared, sizeof *shared);
  }
  int Port() const { return port.Number(); }
  // The keeper looks at this only after each sleep, so one that is already past the check may
  // still kill a cloud.
  void Kill(bool mayKill) const { shared->mayKill = mayKill; }
  int Kills() const { return shared->kills; }
  // Turns the clocks of all clouds.
  void SetTime(const DateTime& time) const { shared->ahead = time.UnixMilliseconds() - Now(); }

 private:
  // Lies in memory that all the processes share, so it holds plain atomics and no pointers into
  // one of them.
  struct Shared {
    std::atomic<bool> mayKill = false;
    std::atomic<int> begun = 0, kills = 0;
    std::atomic<std::int64_t> ahead = 0;
  };

  [[noreturn]] void Keep(int clouds) {
    // The keeper ends with the test even if no destructor runs, and the clouds end with the
    // keeper.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    std::vector<pid_t> running;
    while (static_cast<int>(running.size()) < clouds) running.push_back(Begin());
    for (std::minstd_rand random(7);;) {
      // Sleeps at least one second and a little less than three. The random numbers have a fixed
      // seed.
      usleep(1'000'000 + random() % 2'000'000);
      if (!shared->mayKill) continue;
      // A reference, so that the new cloud takes the place of the killed one in the list.
      pid_t& cloud = running[random() % running.size()];
      kill(cloud, SIGKILL);
      // Collects the dead process before the next one begins, so that none pile up.
      waitpid(cloud, nullptr, 0);
      ++shared->kills;
      cloud = Begin();
    }
  }
  pid_t Begin() {
    const pid_t cloud = fork();
    if (cloud != 0) return cloud;
    // A child doesn't inherit this setting, so each cloud asks for it itself.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    Log::SetPrinted(Log::Level::Error);
    std::string error;
    const auto server = CloudServer::Start({.data = place,
                                            .seeds = Files::Assets() + "/cloud/seeds.json",
                                            .now = [this] { return Now() + shared->ahead; }},
                                           "127.0.0.1", Port(), error);
    if (!server) Log::Error(error);
    // Counted also after a failed start, or Town's constructor would wait for ever.
    ++shared->begun;
    while (server) pause();
    // Leaves without the destructors and exit handlers that were copied from the test.
    _exit(1);
  }

  const std::string place;
  SharedPort port;
  Shared* const shared =
      new (mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Shared;
  pid_t keeper = 0;
};

int Wanted(const char* name, int usual) {
  const char* wanted = std::getenv(name);
  return wanted ? std::atoi(wanted) : usual;
}

// Tries 600 times with a tenth of a second between, so it gives up after about a minute.
bool Soon(const std::function<bool()>& isSo) {
  for (int left = 600; left > 0; --left, usleep(100'000))
    if (isSo()) return true;
  return false;
}

// All at once, each on a thread of its own.
template <class Act>
void ForAll(std::vector<SimulatedGame>& games, const Act& act) {
  // All threads are joined before this returns, so act may refer to the caller's variables.
  std::vector<std::thread> threads;
  for (SimulatedGame& game : games) threads.emplace_back([&] { act(game); });
  for (std::thread& thread : threads) thread.join();
}

}  // namespace

// The clocks stand on the race's first day while the games play, and three days later when they
// take prizes. Neither depends on the real date.
TEST_CASE("Many games on three clouds lose nothing and get no prize twice, whichever cloud is killed") {
  const std::string race = "mini_tournament_20270301";
  const Town town(DatabaseServer::NewDatabase(), 3);
  town.SetTime({2027, 3, 1, 1});
  std::vector<SimulatedGame> games;
  for (int i = Wanted("GAMES", 20); i > 0; --i) games.emplace_back(town.Port(), i);
  ForAll(games, [](SimulatedGame& game) { game.SignUp(); });

  // Kills begin only after everybody has signed up.
  town.Kill(true);
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(Wanted("SECONDS", 4));
  ForAll(games, [&](SimulatedGame& game) {
    game.Join(race);
    while (std::chrono::steady_clock::now() < end || town.Kills() == 0) game.Play(games, race);
  });
  // The prizes are taken without further kills; what is tested is whether the earlier ones left
  // anything wrong.
  town.Kill(false);
  town.SetTime({2027, 3, 4});
  ForAll(games, [&](SimulatedGame& game) { game.TakePrize(race); });
  CHECK(Soon([&] { return std::ranges::all_of(games, &SimulatedGame::HasHeardAll); }));
  for (SimulatedGame& game : games) game.Leave();
  // What killed clouds have left takes some seconds.
  std::string faults;
  // Begins afresh with each try, so only faults that remain to the last one count.
  Soon([&] {
    faults.clear();
    for (SimulatedGame& game : games) faults += game.Compare(games);
    return faults.empty();
  });
  CHECK(faults == "");
}

// Prints them: unit --no-skip --test-case="Writes a second*"
TEST_CASE("Writes a second, with a file and with clouds that share a database" * doctest::skip()) {
  const Folder folder;
  // Signing up isn't measured, as the end is set after it. With 1000 saves in 5 seconds the result
  // is 200.
  const auto measure = [](const std::string& place, int clouds) {
    const Town town(place, clouds);
    std::vector<SimulatedGame> games;
    for (int i = 0; i < 200; ++i) games.emplace_back(town.Port(), i);
    ForAll(games, [](SimulatedGame& game) { game.SignUp(); });
    constexpr int seconds = 5;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    ForAll(games, [&](SimulatedGame& game) {
      while (std::chrono::steady_clock::now() < end) game.Save();
    });
    int saves = 0;
    for (const SimulatedGame& game : games) saves += game.Saves();
    return saves / seconds;
  };
  std::printf("Writes a second by 200 games at once\n  a cloud with a file      %6d\n", measure(folder.path, 1));
  for (const int clouds : {1, 2, 4})
    std::printf("  %d with a database        %6d\n", clouds, measure(DatabaseServer::NewDatabase(), clouds));
}
