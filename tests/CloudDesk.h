#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>

#include "DatabaseServer.h"
#include "Folder.h"
#include "Testing.h"
#include "cloud/Cloud.h"
#include "cloud/Request.h"
#include "engine/Files.h"

// A cloud without sockets, its clock, and who asks it.
struct CloudDesk {
  CloudDesk() : place(DatabaseServer::PlaceFor(folder.path)) { Open(); }
  // With a store that others may share.
  explicit CloudDesk(const std::string& place) : place(place) { Open(); }
  void Open() {
    cloud.reset();
    std::string error;
    cloud = Cloud::Open({.data = place, .seeds = seeds, .now = [this] { return now; }, .asksPasswords = asksPasswords},
                        error);
    INFO(error);
    REQUIRE(cloud);
  }
  // The answer, or the status of a refusal.
  nlohmann::json Ask(const std::string& who, const char* method, const std::string& address,
                     const std::string& body = {}) {
    Request request(method, address);
    request.body = body;
    request.sender = sender;
    if (!who.empty()) request.token = players[who]["token"];
    const Answer answer = cloud->Respond(request);
    return answer.status < 400 ? nlohmann::json::parse(answer.body) : nlohmann::json(answer.status);
  }
  std::string Join(const std::string& who) {
    players[who] = Ask("", "POST", "/accounts/new");
    return players[who]["id"];
  }

  // A token lasts an hour.
  void Renew(const std::string& who) {
    const nlohmann::json secret = players[who]["secret"];
    players[who] = Ask("", "POST", "/accounts/renew", nlohmann::json{{"secret", secret}}.dump());
    players[who]["secret"] = secret;
  }

  const Folder folder;
  const std::string place;
  std::string seeds = Files::Assets() + "/cloud/seeds.json";  // from the next Open on, like the next one
  bool asksPasswords = false;
  std::string sender;
  std::int64_t now = 1'700'000'000'000;
  std::unique_ptr<Cloud> cloud;
  std::map<std::string, nlohmann::json> players;
};
