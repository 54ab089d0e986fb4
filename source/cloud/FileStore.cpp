#include "cloud/FileStore.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "cloud/Beside.h"
#include "cloud/Refusal.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace {

void Bind(sqlite3_stmt* statement, int place, std::string_view text) {
  // A null pointer would be bound as no value.
  sqlite3_bind_text(statement, place, text.data() ? text.data() : "", static_cast<int>(text.size()), SQLITE_STATIC);
}

std::string_view Column(sqlite3_stmt* statement, int column) {
  const void* text = sqlite3_column_blob(statement, column);
  return {static_cast<const char*>(text), static_cast<std::size_t>(sqlite3_column_bytes(statement, column))};
}

// One bad page would fail what lies on it in every run.
bool IsWhole(sqlite3* database) {
  sqlite3_stmt* check = nullptr;
  sqlite3_prepare_v2(database, "PRAGMA quick_check(1)", -1, &check, nullptr);
  const bool isWhole = sqlite3_step(check) == SQLITE_ROW && Column(check, 0) == "ok";
  sqlite3_finalize(check);
  return isWhole;
}

// Waits for the disk.
bool SyncFile(sqlite3* database, int which) {
  sqlite3_file* file = nullptr;
  sqlite3_file_control(database, "main", which, &file);
  return !file || !file->pMethods || file->pMethods->xSync(file, SQLITE_SYNC_NORMAL) == SQLITE_OK;
}

// Says how long a value is without reading it.
class Value {
 public:
  explicit Value(sqlite3* database) : database(database) {}
  ~Value() { sqlite3_blob_close(blob); }
  Value(const Value&) = delete;

  std::size_t Find(sqlite3_int64 row) {
    Check(blob ? sqlite3_blob_reopen(blob, row)
               : sqlite3_blob_open(database, "main", "entries", "value", row, 0, &blob));
    return static_cast<std::size_t>(sqlite3_blob_bytes(blob));
  }
  std::string Read() {
    std::string text(static_cast<std::size_t>(sqlite3_blob_bytes(blob)), '\0');
    Check(sqlite3_blob_read(blob, text.data(), static_cast<int>(text.size()), 0));
    return text;
  }

 private:
  void Check(int result) {
    if (result == SQLITE_OK) return;
    Log::Error(std::string("[FileStore] ") + sqlite3_errmsg(database));
    throw Refusal{500, "the cloud can't read this"};
  }

  sqlite3* const database;
  sqlite3_blob* blob = nullptr;
};

// For its owner only: there are addresses in it, and passwords' hashes. What is made beside it later gets the same
// rights. One that is there isn't opened, since closing it would end the locks of whoever uses it.
void MakePrivate(const std::string& file) {
  if (const int made = open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600); made >= 0) close(made);
  for (const char* part : {"", "-wal", "-shm", ".damaged"}) chmod((file + part).c_str(), 0600);
}

}  // namespace

std::unique_ptr<Store> FileStore::Open(const std::string& file, std::string& error, bool replacesDamaged) {
  sqlite3* database = nullptr;
  // Values lie beside the keys, not among them: a search that meets a large one would have to read it whole.
  // A killed process loses nothing that it committed; only a power cut may cost what came after the last Sync.
  const char* setUp =
      "PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL; PRAGMA cache_size=-64000; PRAGMA cell_size_check=ON;"
      "CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value TEXT NOT NULL);";
  MakePrivate(file);
  int fault = sqlite3_open(file.c_str(), &database);
  if (fault == SQLITE_OK) {
    sqlite3_busy_timeout(database, 2000);
    fault = sqlite3_exec(database, setUp, nullptr, nullptr, nullptr);
    // A game goes on without a cloud that can write, while a cloud for many would refuse all of them for ever.
    if (fault == SQLITE_OK && !replacesDamaged)
      fault = sqlite3_exec(database, "PRAGMA user_version=1", nullptr, nullptr, nullptr);
    if (fault == SQLITE_OK && !IsWhole(database)) fault = SQLITE_CORRUPT;
    if (fault == SQLITE_OK) return std::unique_ptr<Store>(new FileStore(database));
  }
  error = file + ": " + sqlite3_errstr(fault);
  sqlite3_close(database);
  if (!replacesDamaged || (fault != SQLITE_NOTADB && fault != SQLITE_CORRUPT)) return nullptr;
  Log::Error("[FileStore] " + error + ". It's set aside.");
  if (!Files::Rename(file, file + ".damaged")) return nullptr;
  for (const char* part : {"-wal", "-shm"}) Files::Delete(file + part);
  return Open(file, error, false);
}

FileStore::FileStore(sqlite3* database) : database(database) {
  get = Prepare("SELECT value FROM entries WHERE key = ?");
  // The first clouds made tables without rows' numbers. There these two are none, and long values have to be read.
  row = Prepare("SELECT rowid FROM entries WHERE key = ?");
  rows = Prepare("SELECT key, rowid FROM entries WHERE key >= ? AND key < ? ORDER BY key LIMIT ?");
  set = Prepare("INSERT INTO entries VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value");
  erase = Prepare("DELETE FROM entries WHERE key = ?");
  range = Prepare("SELECT key, value FROM entries WHERE key >= ? AND key < ? ORDER BY key LIMIT ?");
  keys = Prepare("SELECT key FROM entries WHERE key >= ? AND key < ? ORDER BY key LIMIT ?");
  lastKeys = Prepare("SELECT key FROM entries WHERE key >= ? AND key < ? ORDER BY key DESC LIMIT ?");
  eraseRange = Prepare("DELETE FROM entries WHERE key >= ? AND key < ?");
  pages = Prepare("PRAGMA page_count");
  pageSize = Prepare("PRAGMA page_size");
  freePages = Prepare("PRAGMA freelist_count");
  begin = Prepare("BEGIN IMMEDIATE");
  commit = Prepare("COMMIT");
  rollback = Prepare("ROLLBACK");
  sqlite3_wal_hook(
      database,
      [](void* self, sqlite3*, const char*, int pages) {
        static_cast<FileStore*>(self)->CarryOver(pages);
        return SQLITE_OK;
      },
      this);
}

FileStore::~FileStore() {
  beside.reset();
  sqlite3_close(carrier);
  for (sqlite3_stmt* statement : {get, row, set, erase, range, keys, rows, lastKeys, eraseRange, pages, freePages,
                                  pageSize, begin, commit, rollback})
    sqlite3_finalize(statement);
  sqlite3_close(database);
}

sqlite3_stmt* FileStore::Prepare(const char* sql) {
  sqlite3_stmt* statement = nullptr;
  sqlite3_prepare_v3(database, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
  return statement;
}

// Once until it can write again: on a full disk the log would take what is left.
void FileStore::Complain() {
  if (!std::exchange(hasComplained, true)) Log::Error(std::string("[FileStore] ") + sqlite3_errmsg(database));
}

void FileStore::Run(sqlite3_stmt* statement, std::string_view first, std::string_view second) {
  if (sqlite3_bind_parameter_count(statement) > 0) Bind(statement, 1, first);
  if (sqlite3_bind_parameter_count(statement) > 1) Bind(statement, 2, second);
  if (sqlite3_step(statement) != SQLITE_DONE) {
    hasFailed = true;
    Complain();
  }
  sqlite3_reset(statement);
}

bool FileStore::Next(sqlite3_stmt* statement) {
  const int result = sqlite3_step(statement);
  if (result == SQLITE_ROW) return true;
  sqlite3_reset(statement);
  if (result == SQLITE_DONE) return false;
  Complain();
  throw Refusal{500, "the cloud can't read this"};
}

std::int64_t FileStore::Number(sqlite3_stmt* statement) {
  const std::int64_t number = Next(statement) ? sqlite3_column_int64(statement, 0) : 0;
  sqlite3_reset(statement);
  return number;
}

std::int64_t FileStore::BytesTaken() { return (Number(pages) - Number(freePages)) * Number(pageSize); }

std::int64_t FileStore::BytesLeft() {
  std::error_code fault;
  const auto disk = std::filesystem::space(sqlite3_db_filename(database, "main"), fault);
  return static_cast<std::int64_t>(fault ? 0 : disk.available) + Number(freePages) * Number(pageSize);
}

std::optional<std::string> FileStore::Get(std::string_view key) {
  Bind(get, 1, key);
  if (!Next(get)) return {};
  std::string value(Column(get, 0));
  sqlite3_reset(get);
  return value;
}

// Long ones aren't read: players may have written megabytes where others look for a name.
std::vector<std::optional<std::string>> FileStore::GetAll(const std::vector<std::string>& keys, std::size_t longest) {
  if (!row) return Store::GetAll(keys, longest);
  std::vector<std::optional<std::string>> values(keys.size());
  Value value(database);
  for (std::size_t i = 0; i < keys.size(); ++i) {
    Bind(row, 1, keys[i]);
    if (!Next(row)) continue;
    const sqlite3_int64 place = sqlite3_column_int64(row, 0);
    sqlite3_reset(row);
    if (value.Find(place) <= longest) values[i] = value.Read();
  }
  return values;
}

void FileStore::Set(std::string_view key, std::string_view value) { Run(set, key, value); }
void FileStore::Delete(std::string_view key) { Run(erase, key); }
void FileStore::DeleteRange(std::string_view from, std::string_view before) { Run(eraseRange, from, before); }

template <class Visit>
void FileStore::VisitRange(sqlite3_stmt* range, std::string_view from, std::string_view before, std::size_t atMost,
                           const Visit& visit) {
  Bind(range, 1, from);
  Bind(range, 2, before);
  sqlite3_bind_int64(range, 3, static_cast<sqlite3_int64>(atMost));
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> end(range, &sqlite3_reset);
  while (Next(range)) visit();
}

void FileStore::ForEach(std::string_view from, std::string_view before, std::size_t atMost, const Visit& visit) {
  VisitRange(range, from, before, atMost, [&] { visit(Column(range, 0), Column(range, 1)); });
}

void FileStore::ForKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) {
  VisitRange(keys, from, before, atMost, [&] { visit(Column(keys, 0)); });
}

// Without a look at the values, which may be long.
bool FileStore::Has(const std::string& key) {
  bool isThere = false;
  const auto note = [&isThere](std::string_view) { isThere = true; };
  ForKeys(key, key + '\x01', 1, note);  // only the key itself lies before that
  if (!isThere) ForKeys(key + "/", key + "0", 1, note);
  return isThere;
}

void FileStore::ForEfforts(std::string_view from, std::string_view before, std::size_t atMost,
                           const VisitEffort& visit) {
  constexpr std::size_t aKey = 1000;  // bytes that go in the same time
  if (!rows)
    return ForEach(from, before, atMost,
                   [&visit](std::string_view key, std::string_view value) { visit(key, 1 + value.size() / aKey); });
  Value value(database);
  VisitRange(rows, from, before, atMost,
             [&] { visit(Column(rows, 0), 1 + value.Find(sqlite3_column_int64(rows, 1)) / aKey); });
}

void FileStore::ForLastKeys(std::string_view from, std::string_view before, std::size_t atMost, const VisitKey& visit) {
  VisitRange(lastKeys, from, before, atMost, [&] { visit(Column(lastKeys, 0)); });
}

// The log begins anew when all of it was carried over before the next step. Where too much is written for that, it
// grows until the last few pages are done between two steps. Where the disk can't keep up at all, steps wait for it: the
// log would fill it.
void FileStore::CarryOver(int pages) {
  constexpr int many = 2000, tooMany = 20'000, farTooMany = 100'000;
  isSynced = hasComplained = false;
  if (beside) pages > farTooMany ? beside->Wait() : beside->Finish();
  if (isCarrying) return;
  if (pages < carried) carried = 0;  // the log has begun anew
  if (pages < many) return;
  if (!beside) {
    // One that has read nothing yet knows of no log.
    if (sqlite3_open(sqlite3_db_filename(database, "main"), &carrier) != SQLITE_OK ||
        sqlite3_exec(carrier, "SELECT 1 FROM entries LIMIT 1", nullptr, nullptr, nullptr) != SQLITE_OK) {
      Log::Error(std::string("[FileStore] ") + sqlite3_errmsg(carrier));
      sqlite3_close(std::exchange(carrier, nullptr));
      return;  // when the next step has ended it may be possible
    }
    beside = std::make_unique<Beside>([] {});
  }
  const auto carry = [this](sqlite3* connection) {
    sqlite3_wal_checkpoint_v2(connection, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, &carried);
  };
  if (pages > farTooMany || (pages > tooMany && pages - carried <= pages / 20)) return carry(database);
  isCarrying = true;
  beside->Do(
      [this, carry] {
        carry(carrier);
        SyncFile(carrier, SQLITE_FCNTL_FILE_POINTER);  // it would be left to the last ones to wait for that
      },
      [this] { isCarrying = false; });
}

void FileStore::Sync() {
  if (std::exchange(isSynced, true) || SyncFile(database, SQLITE_FCNTL_JOURNAL_POINTER)) return;
  isSynced = false;
  throw Refusal{503, "the cloud can't write now"};
}

void FileStore::Do(const std::function<void()>& step) {
  hasFailed = false;
  Run(begin);
  if (hasFailed) throw Refusal{503, "the cloud can't write now"};
  try {
    step();
  } catch (...) {
    Run(rollback);
    throw;
  }
  if (!hasFailed) Run(commit);
  if (!hasFailed) return;
  Run(rollback);
  throw Refusal{503, "the cloud can't write now"};
}
