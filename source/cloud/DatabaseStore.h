#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "cloud/Database.h"
#include "cloud/KnownNodes.h"
#include "cloud/Store.h"

// The store that several clouds share: two tables of a PostgreSQL database, or of another that speaks its protocol.
//
// Steps are serializable: what they do is as if one came after the other. One that collides with another cloud's
// runs again, and nobody else writes meanwhile. A cloud that has lost its database refuses what it's asked until
// there's a connection again.
class DatabaseStore final : public Store {
 public:
  static std::unique_ptr<Store> Open(const std::string& address, std::string& error);

  bool IsShared() const override { return true; }
  std::int64_t Ahead() override;
  std::optional<std::string> Get(std::string_view key) override;
  std::vector<std::optional<std::string>> GetAll(const std::vector<std::string>& keys, std::size_t longest) override;
  void Set(std::string_view key, std::string_view value) override;
  void Delete(std::string_view key) override;
  void ForEach(std::string_view from, std::string_view before, std::size_t atMost, const Visit& visit) override;
  void ForKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) override;
  void ForEfforts(std::string_view from, std::string_view before, std::size_t atMost,
                  const VisitEffort& visit) override;
  void ForLastKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) override;
  void DeleteRange(std::string_view from, std::string_view before) override;
  void ForNodes(const std::vector<std::string>& keys, std::size_t atMost, const VisitOf& visit,
                std::size_t bytes) override;
  std::size_t CountToRemove(const std::vector<std::string>& keys, std::size_t atMost) override;
  void Foresee(const std::vector<std::string>& keys, std::size_t bytes) override;
  void Do(const std::function<void()>& step) override;

 private:
  using Clock = std::chrono::steady_clock;

  explicit DatabaseStore(const std::string& address) : address(address) {}
  void Connect();
  static bool PrepareTurns(Database& connected);
  Database::Rows Ask(const std::string& statement, Database::Values values);
  using Changes = std::map<std::string, std::optional<std::string>, std::less<>>;  // none for what goes
  void Change(std::string_view key, std::optional<std::string_view> value);
  void SendChanges(const Changes& sent);
  Database::Rows AskForNodes(const std::vector<std::string>& keys, std::size_t atMost, std::size_t longest,
                             std::size_t bytes);
  bool Knows(const std::vector<std::string>& keys) const;
  void Remember(const std::vector<std::string>& keys, std::size_t atMost, const Database::Rows& found);
  void Repeat(const std::function<void()>& act);
  void Undo();

  const std::string address;
  std::unique_ptr<Database> database;  // none while there is no connection
  Clock::time_point nextTry = {};      // after one that failed
  bool isInStep = false;
  Changes changes;        // of the running step, until it asks for something
  KnownNodes known;       // to it
  bool hasTurns = false;  // not every database can do that
};
