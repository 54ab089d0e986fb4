#include "cloud/DatabaseStore.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <random>
#include <thread>
#include <unordered_map>

#include "cloud/Refusal.h"
#include "engine/Log.h"

namespace {

// What clouds tell each other goes within a minute. In a table of its own it leaves no holes among what stays.
constexpr std::array tables{"entries", "news"};
std::string TableOf(std::string_view key) { return key.starts_with("news/") ? tables[1] : tables[0]; }

constexpr const char *get = " get", *getAll = " get all", *set = " set", *erase = " delete", *range = " range",
                     *keys = " keys", *efforts = " efforts", *lastKeys = " last keys", *nodes = " nodes",
                     *eraseRange = " delete range", *count = " count";
constexpr std::array<std::array<const char*, 2>, 11> statements{{
    {get, "SELECT value FROM TABLE WHERE key = $1"},
    {getAll, "SELECT key, value FROM TABLE WHERE key = ANY ($1::BYTEA[]) AND octet_length(value) <= $2::BIGINT"},
    {set,
     "INSERT INTO TABLE SELECT * FROM unnest($1::BYTEA[], $2::BYTEA[]) "
     "ON CONFLICT (key) DO UPDATE SET value = excluded.value"},
    {erase, "DELETE FROM TABLE WHERE key = ANY ($1::BYTEA[])"},
    {range, "SELECT key, value FROM TABLE WHERE key >= $1 AND key < $2 ORDER BY key LIMIT $3"},
    {keys, "SELECT key FROM TABLE WHERE key >= $1 AND key < $2 ORDER BY key LIMIT $3"},
    {efforts,
     "SELECT key, (1 + octet_length(value) / 1000)::BIGINT FROM TABLE WHERE key >= $1 AND key < $2 ORDER BY key "
     "LIMIT $3"},
    {lastKeys, "SELECT key FROM TABLE WHERE key >= $1 AND key < $2 ORDER BY key DESC LIMIT $3"},
    {eraseRange, "DELETE FROM TABLE WHERE key >= $1 AND key < $2"},
    {count,
     "SELECT COALESCE(SUM(1 + octet_length(value) / 1000), 0)::BIGINT FROM (SELECT value FROM unnest($1::BYTEA[]) "
     "AS node, LATERAL (SELECT value FROM TABLE WHERE key >= node || '/' AND key < node || '0' ORDER BY key LIMIT $2) "
     "AS found LIMIT $2) AS counted"},
    // Up to and with the value, or the entry, that makes it too much.
    {nodes,
     "SELECT place, key, value FROM ("
     "SELECT place, key, value, SUM(octet_length(value)) OVER (ORDER BY place, key) - octet_length(value) AS before "
     "FROM (SELECT place, found.key, CASE WHEN octet_length(value) <= $3::BIGINT THEN value ELSE '' END AS value "
     "FROM unnest($1::BYTEA[]) WITH ORDINALITY AS asked (node, place), LATERAL ("
     "SELECT key, value FROM TABLE WHERE key = node UNION ALL "
     "(SELECT key, value FROM TABLE WHERE key >= node || '/' AND key < node || '0' ORDER BY key LIMIT $2)"
     ") AS found LIMIT $5) AS entries) AS counted WHERE before <= $4::BIGINT ORDER BY place, key"},
}};

constexpr std::size_t longest = 1000;  // bytes of a value that's worth to be remembered

// Bytes of one answer, which lies in memory whole before anybody can look at it. No request reads so much.
constexpr std::size_t tooMuch = 32 << 20;

constexpr const char *among = "among others", *alone = "alone";

constexpr std::array settings{
    // Who is held up within a step would hold up all others that want to write the same.
    "idle_in_transaction_session_timeout = 3000",
    // And whose machine is gone.
    "tcp_keepalives_idle = 3",
    "tcp_keepalives_interval = 1",
    "tcp_keepalives_count = 3",
    "tcp_user_timeout = 5000",
    // All statements go by the key, and planning each anew takes longer than what it does. A bitmap would hold all keys
    // of a list of which only the first are wanted.
    "plan_cache_mode = force_generic_plan",
    "enable_seqscan = off",
    "enable_bitmapscan = off",
    // On large tables the server would compile each statement, which takes longer than all that it does.
    "jit = off",
};

std::string ForTable(std::string statement, const std::string& table) {
  for (std::size_t at = 0; (at = statement.find("TABLE", at)) != statement.npos;) statement.replace(at, 5, table);
  return statement;
}

void VisitAll(const Database::Rows& rows, const Store::Visit& visit) {
  for (std::size_t row = 0; row < rows.Count(); ++row) visit(rows.At(row, 0), rows.At(row, 1));
}

void VisitKeys(const Database::Rows& rows, const Store::VisitKey& visit) {
  for (std::size_t row = 0; row < rows.Count(); ++row) visit(rows.At(row, 0));
}

bool IsMoreThan(std::size_t most, const Database::Rows& found) {
  std::size_t bytes = 0;
  for (std::size_t row = 0; row < found.Count(); ++row) bytes += found.At(row, 2).size();
  return std::max(bytes, found.Count() * Store::anEntry) > most;
}

// Of the node that was asked for.
std::size_t PlaceIn(const Database::Rows& found, std::size_t row) {
  return static_cast<std::size_t>(Database::ToNumber(found.At(row, 0))) - 1;
}

std::int64_t Milliseconds() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// The more have met, the longer the way around each other.
void GiveWay(int run) {
  static thread_local std::minstd_rand random(std::random_device{}());
  std::this_thread::sleep_for(std::chrono::microseconds(random() % (500 * run)));
}

}  // namespace

std::unique_ptr<Store> DatabaseStore::Open(const std::string& address, std::string& error) {
  std::unique_ptr<DatabaseStore> store(new DatabaseStore(address));
  try {
    store->Connect();
    return store;
  } catch (const Database::Fault& fault) {
    error = "the database can't be used: " + fault.reason;
    return nullptr;
  }
}

// All steps hold a table that is empty: together at first, but one that has collided alone, or it could collide again
// and again. The other tables won't do, since the server tidies them now and then and would be waited for.
bool DatabaseStore::PrepareTurns(Database& connected) {
  try {
    connected.Prepare("turns", "CREATE TABLE IF NOT EXISTS turns (nothing INT)");
    connected.Ask("turns", {});
  } catch (const Database::Fault& fault) {
    Log::Info("[DatabaseStore] " + fault.reason);  // another cloud may make it at this moment
  }
  try {
    connected.Prepare(among, "LOCK TABLE turns IN ROW EXCLUSIVE MODE");
    connected.Prepare(alone, "LOCK TABLE turns IN EXCLUSIVE MODE");
    return true;
  } catch (const Database::Fault& fault) {
    Log::Info("[DatabaseStore] " + fault.reason);
    return false;
  }
}

void DatabaseStore::Connect() {
  auto connected = std::make_unique<Database>(address);
  for (const char* table : tables) {
    const std::string create =
        std::string("CREATE TABLE IF NOT EXISTS ") + table + " (key BYTEA PRIMARY KEY, value BYTEA NOT NULL)";
    // Another cloud may make it at this moment. If it isn't there then, the next statement says so.
    try {
      connected->Prepare(table, create);
      connected->Ask(table, {});
    } catch (const Database::Fault& fault) {
      Log::Info("[DatabaseStore] " + fault.reason);
    }
    for (const auto& [name, statement] : statements)
      connected->Prepare(std::string(table) + name, ForTable(statement, table));
  }
  // Not every database knows these.
  for (const char* setting : settings) try {
      connected->Prepare(setting, std::string("SET ") + setting);
      connected->Ask(setting, {});
    } catch (const Database::Fault& fault) {
      Log::Info("[DatabaseStore] " + fault.reason);
    }
  connected->Prepare("time", "SELECT CAST(EXTRACT(EPOCH FROM now()) * 1000 AS BIGINT)");
  connected->Prepare("begin", "START TRANSACTION ISOLATION LEVEL SERIALIZABLE");
  connected->Prepare("commit", "COMMIT");
  connected->Prepare("rollback", "ROLLBACK");
  hasTurns = PrepareTurns(*connected);
  database = std::move(connected);
}

// --- Steps

// Runs it until it went through, however often it collides. Without a connection it gets one new one.
void DatabaseStore::Repeat(const std::function<void()>& act) {
  constexpr int mostRuns = 100;
  for (int run = 1;; ++run) try {
      if (!database) {
        if (Clock::now() < nextTry) throw Refusal{503, "the cloud has lost its database"};
        try {
          Connect();
        } catch (const Database::Fault&) {
          nextTry = Clock::now() + std::chrono::seconds(1);  // it may have taken a while to fail
          throw;
        }
        Log::Info("[DatabaseStore] There's a new connection");
      }
      return act();
    } catch (const Database::Fault& fault) {
      if (fault.kind != Database::Fault::Collision || run == mostRuns) Log::Error("[DatabaseStore] " + fault.reason);
      if (fault.kind == Database::Fault::Other || run == mostRuns) throw Refusal{503, "the cloud can't write now"};
      if (fault.kind == Database::Fault::Lost) database.reset();
      GiveWay(run);
    }
}

void DatabaseStore::Do(const std::function<void()>& step) {
  bool isFirst = true;
  Repeat([&] {
    const bool isFirstRun = std::exchange(isFirst, false);
    isInStep = true;
    bool isEnding = false;
    try {
      database->Send("begin");
      if (hasTurns) database->Send(isFirstRun ? among : alone);
      step();
      SendChanges(std::exchange(changes, {}));
      isEnding = true;
      database->Ask("commit", {});
      known.Clear();
    } catch (const Database::Fault& fault) {
      Undo();
      // It may be written, and must not be written twice.
      if (isEnding && fault.kind == Database::Fault::Lost) throw Refusal{503, "the cloud has lost its database"};
      throw;
    } catch (...) {
      Undo();
      throw;
    }
    isInStep = false;
  });
}

void DatabaseStore::Undo() {
  isInStep = false;
  changes.clear();
  known.Clear();
  try {
    database->Finish();
  } catch (const Database::Fault&) {
    // It's undone because of this.
  }
  try {
    database->Ask("rollback", {});
  } catch (const Database::Fault&) {
    database.reset();  // and what it had begun goes with it
  }
}

Database::Rows DatabaseStore::Ask(const std::string& statement, Database::Values values) {
  Database::Rows rows;
  const auto ask = [&] { rows = database->Ask(statement, values); };
  if (!isInStep) return Repeat(ask), rows;
  SendChanges(std::exchange(changes, {}));
  ask();
  return rows;
}

void DatabaseStore::Change(std::string_view key, std::optional<std::string_view> value) {
  if (!isInStep)
    Repeat([&] { SendChanges({{std::string(key), std::optional<std::string>(value)}}), database->Finish(); });
  else if (known.Change(key, value))
    changes.insert_or_assign(std::string(key), value);
}

// One statement for all costs little more than for one.
void DatabaseStore::SendChanges(const Changes& sent) {
  for (const char* table : tables) {
    std::vector<std::string_view> written, values, erased;
    for (const auto& [key, value] : sent) {
      if (TableOf(key) != table) continue;
      (value ? written : erased).push_back(key);
      if (value) values.push_back(*value);
    }
    if (!erased.empty()) database->Send(std::string(table) + erase, {Database::List(erased)});
    if (!written.empty()) database->Send(std::string(table) + set, {Database::List(written), Database::List(values)});
  }
}

// The answer may have been held up: only a time before the question or after the answer is another one.
std::int64_t DatabaseStore::Ahead() {
  constexpr std::int64_t nothing = 1000;
  const std::int64_t before = Milliseconds();
  const std::int64_t time = Database::ToNumber(Ask("time", {}).At(0, 0)), after = Milliseconds();
  return time < before - nothing ? before - time : time > after + nothing ? after - time : 0;
}

// --- Entries

std::optional<std::string> DatabaseStore::Get(std::string_view key) {
  if (known.HasKey(key)) return known.Get(key);
  const Database::Rows rows = Ask(TableOf(key) + get, {key});
  const auto value = rows.Count() ? std::optional<std::string>(rows.At(0, 0)) : std::nullopt;
  if (isInStep && (!value || value->size() <= longest)) known.AddKey(key, value);
  return value;
}

std::vector<std::optional<std::string>> DatabaseStore::GetAll(const std::vector<std::string>& keys,
                                                              std::size_t longest) {
  if (keys.empty() || std::ranges::all_of(keys, [this](const std::string& key) { return known.HasKey(key); }))
    return Store::GetAll(keys, longest);
  const Database::Rows rows =
      Ask(TableOf(keys[0]) + getAll, {Database::List({keys.begin(), keys.end()}), Database::Number(longest)});
  std::unordered_map<std::string_view, std::string_view> found;
  for (std::size_t row = 0; row < rows.Count(); ++row) found.emplace(rows.At(row, 0), rows.At(row, 1));
  std::vector<std::optional<std::string>> values;
  for (const std::string& key : keys) {
    const auto value = found.find(key);
    values.push_back(value == found.end() ? std::nullopt : std::optional<std::string>(value->second));
  }
  return values;
}

void DatabaseStore::Set(std::string_view key, std::string_view value) { Change(key, value); }
void DatabaseStore::Delete(std::string_view key) { Change(key, {}); }

void DatabaseStore::DeleteRange(std::string_view from, std::string_view before) {
  const std::string statement = TableOf(from) + eraseRange;
  if (!isInStep) return Repeat([&] { database->Ask(statement, {from, before}); });
  if (known.HasRange(from, before)) {
    std::vector<std::string> gone;
    known.ForEach(from, before, SIZE_MAX, [&gone](std::string_view key, std::string_view) { gone.emplace_back(key); });
    for (const std::string& key : gone) Delete(key);
    return;
  }
  known.DeleteRange(from, before);
  changes.erase(changes.lower_bound(from), changes.lower_bound(before));
  database->Send(statement, {from, before});
}

void DatabaseStore::ForEach(std::string_view from, std::string_view before, std::size_t atMost, const Visit& visit) {
  if (known.HasRange(from, before)) return known.ForEach(from, before, atMost, visit);
  VisitAll(Ask(TableOf(from) + range, {from, before, Database::Number(atMost)}), visit);
}

void DatabaseStore::ForKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) {
  if (known.HasRange(from, before))
    return known.ForEach(from, before, atMost, [&visit](std::string_view key, std::string_view) { visit(key); });
  VisitKeys(Ask(TableOf(from) + keys, {from, before, Database::Number(atMost)}), visit);
}

void DatabaseStore::ForEfforts(std::string_view from, std::string_view before, std::size_t atMost,
                               const VisitEffort& visit) {
  const Database::Rows found = Ask(TableOf(from) + efforts, {from, before, Database::Number(atMost)});
  for (std::size_t row = 0; row < found.Count(); ++row)
    visit(found.At(row, 0), static_cast<std::size_t>(Database::ToNumber(found.At(row, 1))));
}

void DatabaseStore::ForLastKeys(std::string_view from, std::string_view before, std::size_t atMost,
                                const VisitKey& visit) {
  VisitKeys(Ask(TableOf(from) + lastKeys, {from, before, Database::Number(atMost)}), visit);
}

// Values that are longer than `longest` come empty.
Database::Rows DatabaseStore::AskForNodes(const std::vector<std::string>& keys, std::size_t atMost, std::size_t longest,
                                          std::size_t bytes) {
  return Ask(TableOf(keys[0]) + nodes,
             {Database::List({keys.begin(), keys.end()}), Database::Number(atMost), Database::Number(longest),
              Database::Number(bytes), Database::Number(bytes / anEntry + 1)});
}

void DatabaseStore::ForNodes(const std::vector<std::string>& keys, std::size_t atMost, const VisitOf& visit,
                             std::size_t bytes) {
  if (Knows(keys)) return Store::ForNodes(keys, atMost, visit, bytes);
  bytes = std::min(bytes, tooMuch);
  const Database::Rows found = AskForNodes(keys, atMost, INT64_MAX, bytes);
  if (IsMoreThan(bytes, found)) throw Refusal{413, "this is too much for one request"};
  for (std::size_t row = 0; row < found.Count(); ++row) visit(PlaceIn(found, row), found.At(row, 1), found.At(row, 2));
  constexpr std::size_t few = 500;  // more are seldom read twice, and to keep them takes longer
  if (found.Count() < few) Remember(keys, atMost, found);
}

std::size_t DatabaseStore::CountToRemove(const std::vector<std::string>& keys, std::size_t atMost) {
  if (Knows(keys)) return Store::CountToRemove(keys, atMost);
  const Database::Rows found =
      Ask(TableOf(keys[0]) + count, {Database::List({keys.begin(), keys.end()}), Database::Number(atMost)});
  return static_cast<std::size_t>(Database::ToNumber(found.At(0, 0)));
}

// --- What needs no second question

bool DatabaseStore::Knows(const std::vector<std::string>& keys) const {
  return std::ranges::all_of(keys, [this](const std::string& key) { return known.HasNode(key); });
}

void DatabaseStore::Foresee(const std::vector<std::string>& keys, std::size_t bytes) {
  constexpr std::size_t full = 1000;  // entries
  std::vector<std::string> asked;
  std::ranges::copy_if(keys, std::back_inserter(asked), [this](const std::string& key) { return !known.HasNode(key); });
  if (!isInStep || asked.empty()) return;
  bytes = std::min(bytes, tooMuch);
  const Database::Rows found = AskForNodes(asked, full, longest, bytes);
  if (!IsMoreThan(bytes, found)) Remember(asked, full, found);
}

// Only nodes of which all is there, without long values.
void DatabaseStore::Remember(const std::vector<std::string>& keys, std::size_t atMost, const Database::Rows& found) {
  constexpr std::size_t most = 100'000;  // or memory would end before a long step does
  if (!isInStep) return;
  if (known.Size() > most) known.Clear();
  std::vector<std::size_t> counts(keys.size());
  for (std::size_t row = 0; row < found.Count(); ++row) {
    const std::size_t place = PlaceIn(found, row), bytes = found.At(row, 2).size();
    const bool isNode = found.At(row, 1) == keys[place];
    counts[place] += bytes == 0 || bytes > longest ? atMost : !isNode;
  }
  for (std::size_t row = 0; row < found.Count(); ++row)
    if (counts[PlaceIn(found, row)] < atMost) known.AddEntry(found.At(row, 1), found.At(row, 2));
  for (std::size_t place = 0; place < keys.size(); ++place)
    if (counts[place] < atMost) known.Add(keys[place]);
}
