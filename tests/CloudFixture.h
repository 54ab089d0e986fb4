#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <utility>

#include "DatabaseServer.h"
#include "Folder.h"
#include "Testing.h"
#include "cloud/CloudServer.h"
#include "engine/Files.h"

// A cloud of its own process's, on a free port, whose games are told its address. There may be a second one behind it.
struct CloudFixture {
  // `now` is the cloud's own clock; without it that of this machine.
  explicit CloudFixture(std::function<std::int64_t()> now = {}, bool asksPasswords = false)
      : now(std::move(now)), asksPasswords(asksPasswords) {
    Files::SetData(folder.path);
    Start();
  }
  void Start() {
    StartOne(server);
    if (DatabaseServer::HasTwoClouds()) StartOne(second);
  }
  void StartOne(std::unique_ptr<CloudServer>& one) {
    const Cloud::Options options{.data = place,
                                 .content = Files::Built() + "/bundles",
                                 .seeds = seeds,
                                 .now = now,
                                 .asksPasswords = asksPasswords};
    std::string error;
    // While the cloud was gone, a connection of another test may have got its port for a moment.
    for (int left = 100; !(one = CloudServer::Start(options, "127.0.0.1", port, error)) && port && left; --left)
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    INFO(error);
    REQUIRE(one);
    port = one->Port();
    address = one->Address();
  }
  void Stop() {
    server.reset();
    second.reset();
  }
  void Restart() {
    Stop();
    Start();
  }

  const Folder folder;
  const std::string place = DatabaseServer::PlaceFor(folder.path);
  std::string seeds = Files::Assets() + "/cloud/seeds.json";
  const std::function<std::int64_t()> now;
  const bool asksPasswords;
  std::unique_ptr<CloudServer> server, second;
  int port = 0;  // kept when it starts again
  std::string address;
};
