/*
 * Signs up one player on a cloud desk and gives her a record, then offers shortcuts for winning
 * levels, moving the clock and sending or counting mails.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>

#include "CloudDesk.h"

// A cloud with a player who has just begun.
struct Newcomer : CloudDesk {
  Newcomer() : id(Join("mira")), home("/tree/users/" + id) {
    Ask("mira", "PUT", home + ".json", R"({"public":{"a":"Mira","b":0},"private":{"ap":0}})");
  }
  void Win(int count = 1) {
    for (; count > 0; --count) {
      Pass(90'000);
      Ask("mira", "PUT", home + "/public/b.json", std::to_string(++levels));
    }
  }
  // Renews the token after the clock has moved, so later requests carry one issued at the new
  // time.
  void Pass(std::int64_t time) {
    now += time;
    const std::string secret = players["mira"]["secret"];
    players["mira"]["token"] = Ask("", "POST", "/accounts/renew", R"({"secret":")" + secret + "\"}")["token"];
  }
  nlohmann::json Social() { return Ask("mira", "GET", home + "/social.json"); }
  // How many mails of a kind wait in the box.
  int Mails(int type) {
    const nlohmann::json mails = Social().value("g", nlohmann::json::object());
    return static_cast<int>(
        std::count_if(mails.begin(), mails.end(), [&](const auto& mail) { return mail["e"] == type; }));
  }
  // The mail's key is the time: two mails to the same person share one key while the clock stands
  // still.
  void Send(const std::string& person, int type) {
    const nlohmann::json mail{{"a", id}, {"c", "Mira"}, {"d", {"1 lives"}}, {"e", type}, {"h", now}};
    const nlohmann::json values{{"a", now}, {"g/" + std::to_string(now), mail}};
    CHECK(Ask("mira", "PATCH", "/tree/users/" + person + "/social.json", values.dump()) == nlohmann::json::object());
  }

  // The id stands first because home is built from it.
  const std::string id, home;
  int levels = 0;
};
