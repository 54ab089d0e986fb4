#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <optional>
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

  // Whether a sender is there by the owner's will. Guests cost nothing, so all others together are one sender.
  using Knows = bool (*)(const Tree& tree, const std::string& node, const std::string& sender);

  // `fields` are those of a child that `judge` looks at.
  Crowd(const char* nodes, std::size_t most, std::vector<std::string> fields, Judge judge, Knows knows = nullptr);
  Crowd(const Crowd&) = delete;

  // A node that its owner has filled with other things is looked through soon afterwards, in a step of its own: who
  // writes there, maybe to hundreds of such at once, would hold up all others.
  void Limit(const Work& work, const std::string& node) const;
  // The same at once, however long it takes.
  static void LimitAll(const Work& work, const std::string& node);

 private:
  void ThinOut(const Work& work, const std::string& node, nlohmann::json left) const;

  const std::string nodes;
  const std::size_t most;
  const std::vector<std::string> fields;
  const Judge judge;
  const Knows knows;
};
