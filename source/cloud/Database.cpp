#include "cloud/Database.h"

#include <poll.h>
#include <postgresql/libpq-fe.h>
#include <sys/socket.h>

#include <algorithm>
#include <array>
#include <optional>
#include <utility>

namespace {

using Result = std::unique_ptr<PGresult, decltype(&PQclear)>;

// The server gives up whoever stops while it waits for the next portion, but for the rest of one it waits for ever. So
// each leaves at once and whole, and what is larger comes alone. The library sends a part of what it has from 8,192
// bytes on.
constexpr std::size_t portion = 8000;

// The first line, without the break that the library puts behind it.
std::string Line(const char* text) {
  const std::string_view lines = text ? text : "";
  return std::string(lines.substr(0, lines.find('\n')));
}

// The library quotes what it can't read, and takes what follows a stray '@', '/' or ':' of a password for the name
// of a machine.
void CheckAddress(const std::string& address) {
  const std::unique_ptr<PQconninfoOption, decltype(&PQconninfoFree)> options(PQconninfoParse(address.c_str(), nullptr),
                                                                             &PQconninfoFree);
  bool isClear = options != nullptr;
  for (const PQconninfoOption* option = options.get(); isClear && option->keyword; ++option) {
    const std::string_view name = option->keyword, value = option->val ? option->val : "";
    if (name == "port") isClear = value.find_first_not_of("0123456789,") == value.npos;
    if (name == "host" || name == "dbname") isClear = value.find('@') == value.npos;
  }
  if (!isClear)
    throw Database::Fault{
        Database::Fault::Other,
        "the address can't be read; signs such as @, / and : in a password are written %40, %2F, %3A"};
}

pg_conn* Connect(const std::string& address) {
  CheckAddress(address);
  // What the address says itself counts more. A server that is gone without a word is given up soon.
  const std::array names{"connect_timeout",     "tcp_user_timeout", "keepalives_idle",
                         "keepalives_interval", "dbname",           static_cast<const char*>(nullptr)};
  const std::array values{"3", "10000", "5", "2", address.c_str(), static_cast<const char*>(nullptr)};
  return PQconnectdbParams(names.data(), values.data(), true);
}

Database::Fault FaultOf(const PGresult* result) {
  const char* state = PQresultErrorField(result, PG_DIAG_SQLSTATE);
  const std::string_view code = state ? state : "08000";  // the library's own faults are those of the connection
  const bool isLost = code.starts_with("08") || code.starts_with("57P");
  // The last one is of a step that took too long: it's undone for certain, though the connection is lost with it.
  const bool isCollision = code == "40001" || code == "40P01" || code == "25P03";
  const char* reason = PQresultErrorField(result, PG_DIAG_MESSAGE_PRIMARY);
  return {isLost        ? Database::Fault::Lost
          : isCollision ? Database::Fault::Collision
                        : Database::Fault::Other,
          Line(reason ? reason : PQresultErrorMessage(result))};
}

}  // namespace

Database::Database(const std::string& address) : connection(Connect(address)) {
  PQsetNoticeProcessor(connection, [](void*, const char*) {}, nullptr);
  if (PQstatus(connection) == CONNECTION_OK && PQenterPipelineMode(connection)) return;
  const std::string reason = Line(PQerrorMessage(connection));
  PQfinish(connection);
  throw Fault{Fault::Lost, reason};
}

Database::~Database() { PQfinish(connection); }

void Database::Check(int isSent) const {
  if (!isSent) throw Fault{Fault::Lost, Line(PQerrorMessage(connection))};
}

void Database::Prepare(const std::string& name, const std::string& statement) {
  Check(PQsendPrepare(connection, name.c_str(), statement.c_str(), 0, nullptr));
  Finish();
}

void Database::Send(const std::string& name, Values values) {
  if (Put(name, values) > portion) ReadAnswers();
}

std::size_t Database::Put(const std::string& name, Values values) {
  std::array<const char*, 5> texts{};
  std::array<int, 5> sizes{}, areBytes{1, 1, 1, 1, 1};
  std::size_t count = 0, size = 100 + name.size();
  for (const std::string_view value : values) {
    size += value.size();
    texts.at(count) = value.data() ? value.data() : "";  // a null pointer would be no value
    sizes.at(count++) = static_cast<int>(value.size());
  }
  if (unsent && unsent + size > portion) ReadAnswers();
  Check(PQsendQueryPrepared(connection, name.c_str(), static_cast<int>(count), texts.data(), sizes.data(),
                            areBytes.data(), true));
  return unsent += size;
}

Database::Rows Database::Ask(const std::string& name, Values values) {
  Put(name, values);
  const std::vector<Rows> all = Finish();
  return all.empty() ? Rows() : all.back();
}

std::vector<Database::Rows> Database::Finish() {
  ReadAnswers();
  return std::exchange(answers, {});
}

// The library itself would wait for ever when the server has stopped.
void Database::WaitForAnswer() const {
  constexpr int pause = 100, longest = 10'000;  // milliseconds
  pollfd server{PQsocket(connection), POLLIN, 0};
  for (int waited = 0; PQisBusy(connection);) {
    const int ready = poll(&server, 1, pause);
    if (ready > 0 && !PQconsumeInput(connection)) return;
    waited = ready ? 0 : waited + pause;
    if (waited == longest) shutdown(server.fd, SHUT_RDWR);  // which the library takes for the server's end
  }
}

// The library gives the result of each statement, a null behind it, and at last the mark that was set here.
void Database::ReadAnswers() {
  unsent = 0;
  Check(PQpipelineSync(connection));
  std::optional<Fault> fault;
  for (;;) {
    WaitForAnswer();
    Result result(PQgetResult(connection), &PQclear);
    const ExecStatusType status = result ? PQresultStatus(result.get()) : PGRES_COMMAND_OK;
    if (status == PGRES_FATAL_ERROR && !fault) fault = FaultOf(result.get());
    if (PQstatus(connection) != CONNECTION_OK)
      throw fault.value_or(Fault{Fault::Lost, Line(PQerrorMessage(connection))});
    if (status == PGRES_PIPELINE_SYNC) break;
    if (status == PGRES_TUPLES_OK) answers.emplace_back(result.release());
  }
  if (!fault) return;
  answers.clear();
  throw *fault;
}

std::string Database::Number(std::uint64_t number) {
  std::string bytes(8, '\0');
  for (auto byte = bytes.rbegin(); byte != bytes.rend(); ++byte, number >>= 8) *byte = static_cast<char>(number);
  return bytes;
}

// As the server has lists: dimensions, no nulls, the kind of what is in it, how many, the number of the first, and each
// behind its size.
std::string Database::List(const std::vector<std::string_view>& texts) {
  constexpr std::size_t bytes = 17;
  std::string list;
  const auto add = [&list](std::size_t number) { list += Number(number).substr(4); };
  for (const std::size_t number : {std::size_t{1}, std::size_t{0}, bytes, texts.size(), std::size_t{1}}) add(number);
  for (const std::string_view text : texts) add(text.size()), list += text;
  return list;
}

std::int64_t Database::ToNumber(std::string_view bytes) {
  std::uint64_t number = 0;
  for (const char byte : bytes) number = number << 8 | static_cast<unsigned char>(byte);
  return static_cast<std::int64_t>(number);
}

// --- Rows

Database::Rows::Rows(pg_result* result) : result(result, &PQclear) {}

std::size_t Database::Rows::Count() const { return result ? static_cast<std::size_t>(PQntuples(result.get())) : 0; }

std::string_view Database::Rows::At(std::size_t row, int column) const {
  const int place = static_cast<int>(row);
  return {PQgetvalue(result.get(), place, column), static_cast<std::size_t>(PQgetlength(result.get(), place, column))};
}
