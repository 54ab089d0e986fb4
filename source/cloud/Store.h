#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

struct sqlite3;
struct sqlite3_stmt;

// Keeps texts by key, in the order of the keys, in one file. All SQL of the cloud stands in this class,
// so that a cloud of many machines only needs another one of its kind.
//
// What was committed is there after the process was killed at any moment. What can't be read throws a Refusal:
// it isn't the same as what isn't there.
class Store {
 public:
  // None, with the reason, when the file can't be used. If wished, a damaged one is set aside as
  // "FILE.damaged" and an empty one takes its place.
  static std::unique_ptr<Store> Open(const std::string& file, std::string& error, bool replacesDamaged = false);
  ~Store();
  Store(const Store&) = delete;

  std::optional<std::string> Get(std::string_view key);
  void Set(std::string_view key, std::string_view value);
  void Delete(std::string_view key);

  // Keys from `from` up to, but without, `before`.
  using Visit = std::function<void(std::string_view key, std::string_view value)>;
  void ForEach(std::string_view from, std::string_view before, const Visit& visit);
  // The first of them with its value.
  std::optional<std::pair<std::string, std::string>> First(std::string_view from, std::string_view before);
  void DeleteRange(std::string_view from, std::string_view before);

  // All changes made during its life come together or not at all. A step inside another is part of it.
  class Step {
   public:
    explicit Step(Store& store);
    ~Step();
    Step(const Step&) = delete;
    // False when anything went wrong: then nothing was changed.
    [[nodiscard]] bool Commit();

   private:
    Store& store;
    const bool isOutermost;
    bool isOpen = true;
  };

 private:
  explicit Store(sqlite3* database);
  sqlite3_stmt* Prepare(const char* sql);
  // Steps through the answer of a statement whose values are bound.
  bool Next(sqlite3_stmt* statement);
  // Runs a statement that answers nothing.
  void Run(sqlite3_stmt* statement, std::string_view first = {}, std::string_view second = {});

  sqlite3* database;
  sqlite3_stmt *get, *set, *erase, *range, *first, *eraseRange, *begin, *commit, *rollback;
  int depth = 0;
  bool hasFailed = false;  // since the outermost step began
};
