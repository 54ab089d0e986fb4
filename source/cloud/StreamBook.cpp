/*
 * Keeps up to two entries for a stream in the store: the number of its last turn, which also marks
 * it as open, and, if something was left, a will as JSON. Open starts the turns at 0, TakeTurn
 * raises them, Leave adds to the will and Close removes both. None of them begins a step, so what
 * they read and write holds together only inside the caller's Store::Do.
 */
#include "cloud/StreamBook.h"

#include <nlohmann/json.hpp>

#include "cloud/Limits.h"
#include "cloud/Refusal.h"
#include "cloud/Store.h"

namespace {

// Its last turn, which changes with each write, and what changes hardly ever.
std::string TurnKey(const std::string& stream) { return "stream/" + stream; }
std::string WillKey(const std::string& stream) { return "stream-end/" + stream; }

}  // namespace

void StreamBook::Open(const std::string& stream) { store.Set(TurnKey(stream), "0"); }

bool StreamBook::IsOpen(const std::string& stream) const { return store.Get(TurnKey(stream)).has_value(); }

void StreamBook::TakeTurn(const std::string& stream, int turn) {
  const auto last = store.Get(TurnKey(stream));
  if (!last) throw Refusal{410, "the game that wrote this has gone"};
  // Gaps are fine: after 3 may come 5, and then a late 4 is refused.
  if (turn <= std::stoi(*last)) throw Refusal{409, "a newer write came before this one"};
  store.Set(TurnKey(stream), std::to_string(turn));
}

std::optional<StreamBook::Will> StreamBook::Find(const std::string& stream) const {
  const auto text = store.Get(WillKey(stream));
  if (!text) return {};
  const nlohmann::json will = nlohmann::json::parse(*text);
  return Will{will["player"], will["values"]};
}

void StreamBook::Leave(const std::string& stream, const Will& will) {
  std::optional<Will> left = Find(stream);
  if (!left && will.values.empty()) return;
  if (!left) left.emplace();
  // The newest name stands for the whole will, also for values left earlier.
  left->player = will.player;
  for (const auto& [path, value] : will.values) {
    left->values[path] = value;
    // Thrown before Set, so the stored will stays as it was.
    if (left->values.size() > Limits::registered || value.dump().size() > Limits::name)
      throw Refusal{413, "nobody leaves so much to be written"};
  }
  store.Set(WillKey(stream), nlohmann::json{{"player", left->player}, {"values", left->values}}.dump());
}

std::optional<StreamBook::Will> StreamBook::Close(const std::string& stream) {
  // Read before the deletes; a second Close finds nothing and gives none.
  const std::optional<Will> left = Find(stream);
  store.Delete(TurnKey(stream));
  if (left) store.Delete(WillKey(stream));
  return left;
}

std::vector<std::string> StreamBook::OfCloud(const std::string& cloud, std::size_t atMost) const {
  std::vector<std::string> streams;
  const std::string first = TurnKey(cloud);
  store.ForEach(first, first + "g", atMost, [&](std::string_view key, std::string_view) {  // 'g' follows all digits
    streams.emplace_back(key.substr(TurnKey("").size()));
  });
  return streams;
}
