#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Keeps texts by key, in the order of their bytes. A cloud alone has them in a file (FileStore.h), several share a
// database (DatabaseStore.h): all SQL of the cloud stands in these two.
//
// What was committed is there after the process was killed at any moment. What can't be read throws a Refusal:
// it isn't the same as what isn't there.
class Store {
 public:
  // The place is a folder or the address of a database, "postgresql://...". None, with the reason, when it can't be
  // used. If wished, a damaged file is set aside as "FILE.damaged" and an empty one takes its place.
  static std::unique_ptr<Store> Open(const std::string& place, std::string& error, bool replacesDamaged = false);
  Store() = default;
  virtual ~Store() = default;
  Store(const Store&) = delete;
  // Whether other clouds may use it at the same time.
  virtual bool IsShared() const = 0;
  // How far this machine's clock is ahead of the one that they go by, in milliseconds; less than a second is nothing.
  virtual std::int64_t Ahead() { return 0; }
  // What it takes, also by the running step, and what it could still take. A database's disk is for others to watch.
  virtual std::int64_t BytesTaken() { return 0; }
  virtual std::int64_t BytesLeft() { return std::numeric_limits<std::int64_t>::max(); }

  virtual std::optional<std::string> Get(std::string_view key) = 0;
  // Of many keys at once, as far as their values have no more than `longest` bytes.
  virtual std::vector<std::optional<std::string>> GetAll(const std::vector<std::string>& keys, std::size_t longest);
  virtual void Set(std::string_view key, std::string_view value) = 0;
  virtual void Delete(std::string_view key) = 0;

  // In order, the first `atMost` keys from `from` up to, but without, `before`.
  using Visit = std::function<void(std::string_view key, std::string_view value)>;
  virtual void ForEach(std::string_view from, std::string_view before, std::size_t atMost, const Visit& visit) = 0;
  // The keys alone: a file has the values elsewhere.
  using VisitKey = std::function<void(std::string_view key)>;
  virtual void ForKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) = 0;
  virtual void ForLastKeys(std::string_view from, std::string_view before, std::size_t atMost,
                           const VisitKey& visit) = 0;  // from the last one on
  // The same with how long each takes to be removed: one with a long value as long as several others.
  using VisitEffort = std::function<void(std::string_view key, std::size_t effort)>;
  virtual void ForEfforts(std::string_view from, std::string_view before, std::size_t atMost,
                          const VisitEffort& visit) = 0;
  // The first of them with its value.
  std::optional<std::pair<std::string, std::string>> First(std::string_view from, std::string_view before);
  virtual void DeleteRange(std::string_view from, std::string_view before) = 0;
  // What follows a key and a slash, up to the next one: each name once, whatever lies below it.
  std::vector<std::string> NamesBelow(const std::string& key);
  // What a key has: a value of its own, or `atMost` of those whose keys go on with a slash. None has both.
  void ForNode(const std::string& key, std::size_t atMost, const Visit& visit, std::size_t bytes = SIZE_MAX);
  // Whether it has any of that.
  virtual bool Has(const std::string& key);
  // The same as ForNode for many keys, in their order. A database is a long way off: that is gone once, not for each.
  // Its answer comes whole, so it gives a Refusal in place of one that is larger than `bytes`.
  using VisitOf = std::function<void(std::size_t place, std::string_view key, std::string_view value)>;
  virtual void ForNodes(const std::vector<std::string>& keys, std::size_t atMost, const VisitOf& visit,
                        std::size_t bytes = SIZE_MAX);
  static constexpr std::size_t anEntry = 50;  // counts as that many bytes at least
  // How long it takes to remove all keys that go on from these with a slash, counted up to about `atMost` in all: one
  // may lie below many of them.
  virtual std::size_t CountToRemove(const std::vector<std::string>& keys, std::size_t atMost);
  // The running step will ask for these nodes one by one: a database gives all of them now, but for very full ones, and
  // unless that is more than `bytes`.
  virtual void Foresee(const std::vector<std::string>& keys, std::size_t bytes = SIZE_MAX);

  // All that the step changes comes together, or not at all when it throws. A Refusal says when nothing can be
  // written. No step has another inside. One that collides with another cloud's runs again, so it does nothing that
  // lasts but to the store.
  virtual void Do(const std::function<void()>& step) = 0;
  // From then on all that was committed outlasts a power cut, too; a Refusal when it doesn't. Databases see to that
  // themselves.
  virtual void Sync() {}
};
