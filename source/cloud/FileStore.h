#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cloud/Store.h"

class Beside;
struct sqlite3;
struct sqlite3_stmt;

// The store of a cloud alone: one file, which needs no other program.
//
// What steps change is only noted at first, in a log beside the file. From there it's carried over by a thread of its
// own, since that waits for the disk.
class FileStore final : public Store {
 public:
  static std::unique_ptr<Store> Open(const std::string& file, std::string& error, bool replacesDamaged);
  ~FileStore() override;

  bool IsShared() const override { return false; }
  std::int64_t BytesTaken() override;
  std::int64_t BytesLeft() override;
  std::optional<std::string> Get(std::string_view key) override;
  std::vector<std::optional<std::string>> GetAll(const std::vector<std::string>& keys, std::size_t longest) override;
  void Set(std::string_view key, std::string_view value) override;
  void Delete(std::string_view key) override;
  void ForEach(std::string_view from, std::string_view before, std::size_t atMost, const Visit& visit) override;
  void ForKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) override;
  bool Has(const std::string& key) override;
  void ForEfforts(std::string_view from, std::string_view before, std::size_t atMost,
                  const VisitEffort& visit) override;
  void ForLastKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) override;
  void DeleteRange(std::string_view from, std::string_view before) override;
  void Do(const std::function<void()>& step) override;
  void Sync() override;

 private:
  explicit FileStore(sqlite3* database);
  sqlite3_stmt* Prepare(const char* sql);
  // Steps through the answer of a statement whose values are bound.
  bool Next(sqlite3_stmt* statement);
  // Calls `visit` for each row.
  template <class Visit>
  void VisitRange(sqlite3_stmt* range, std::string_view from, std::string_view before, std::size_t atMost,
                  const Visit& visit);
  std::int64_t Number(sqlite3_stmt* statement);
  // Runs a statement that answers nothing.
  void Run(sqlite3_stmt* statement, std::string_view first = {}, std::string_view second = {});

  void Complain();

  // After each step that wrote something; the log has that many pages by then.
  void CarryOver(int pages);

  sqlite3* database;
  sqlite3* carrier = nullptr;  // the file once more, for that thread
  std::unique_ptr<Beside> beside;
  bool isCarrying = false;
  int carried = 0;  // pages of the log
  sqlite3_stmt *get, *row, *set, *erase, *range, *keys, *rows, *lastKeys, *eraseRange, *pages, *freePages, *pageSize,
      *begin, *commit, *rollback;
  bool isSynced = true;
  bool hasFailed = false;      // since the step began
  bool hasComplained = false;  // since it could last write
};
