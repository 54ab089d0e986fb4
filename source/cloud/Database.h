#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct pg_conn;
struct pg_result;

// A connection to a PostgreSQL server, or to another one that speaks its protocol. Values are always bound, never
// part of a statement. What answers nothing isn't waited for: it travels with the next question.
class Database {
 public:
  // Thrown when a statement failed. No std::exception: whoever runs statements decides whether to run them again.
  struct Fault {
    enum Kind {
      Collision,  // with what another connection did; the same once more may well succeed
      Lost,       // the connection; whether the last statements were done isn't known
      Other,
    };
    Kind kind;
    std::string reason;
  };

  // The address has the form "postgresql://USER:PASSWORD@HOST:PORT/NAME". No reason ever tells the password.
  explicit Database(const std::string& address);
  ~Database();
  Database(const Database&) = delete;

  void Prepare(const std::string& name, const std::string& statement);

  // Rows of bytes.
  class Rows {
   public:
    explicit Rows(pg_result* result = nullptr);
    std::size_t Count() const;
    std::string_view At(std::size_t row, int column) const;

   private:
    std::shared_ptr<pg_result> result;
  };
  using Values = std::initializer_list<std::string_view>;
  // Runs a prepared statement some time before the next Ask or Finish, which throws its fault.
  void Send(const std::string& name, Values values = {});
  Rows Ask(const std::string& name, Values values);
  // What all questions were answered that were sent since the last Ask or Finish: they share their way.
  std::vector<Rows> Finish();
  // A whole number and a list of bytes, as values have them.
  static std::string Number(std::uint64_t number);
  static std::string List(const std::vector<std::string_view>& texts);
  static std::int64_t ToNumber(std::string_view bytes);

 private:
  std::size_t Put(const std::string& name, Values values);  // gives what is unsent
  void Check(int isSent) const;
  void ReadAnswers();
  void WaitForAnswer() const;

  pg_conn* const connection;
  std::size_t unsent = 0;     // bytes
  std::vector<Rows> answers;  // read, but not yet asked for
};
