#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "cloud/Work.h"

// A node to which anybody may add: a mailbox, a chat, a list of friends. The oldest goes when there is too much, or its
// owner's game could no longer read it, and of several senders who has sent most gives way. What is larger than any
// game writes it goes at once. One object for each, in the file of its topic:
//   const Crowd friends("users/*/social/e", 300, {"d"}, [](const std::string& id, const nlohmann::json& entry) { ...
//   });
// What players write is looked at by itself. Whoever adds to it in the cloud's name calls Limit afterwards.
class Crowd {
 public:
  struct Place {
    std::int64_t time;
    int kind = 0;  // each has the limit for itself
    std::string sender = {};
  };
  // None for what always stays.
  using Judge = std::optional<Place> (*)(const std::string& name, const nlohmann::json& child);

  // Who sends there by the owner's will. Guests cost nothing, so all others together are one sender.
  using Known = std::set<std::string> (*)(const Tree& tree, const std::string& node);

  // `fields` are those of a child that `judge` looks at.
  Crowd(const char* nodes, std::size_t most, std::vector<std::string> fields, Judge judge, Known known = nullptr);
  Crowd(const Crowd&) = delete;

  // A node that its owner has filled with other things, and many at once, are looked through soon afterwards, each in a
  // step of its own: who writes there would hold up all others.
  void Limit(const Work& work, const std::string& node) const;
  static void Remove(const Work& work, const std::string& node);

 private:
  void ThinOut(const Work& work, const std::string& node, const nlohmann::json& all) const;

  const std::string nodes;
  const std::size_t most;
  const std::vector<std::string> fields;
  const Judge judge;
  const Known known;
};
