#pragma once

#include <optional>
#include <string>

struct MHD_Connection;

// Who sends a request: the other end of its connection, or whom a proxy on this machine speaks for.
class Sender {
 public:
  explicit Sender(MHD_Connection* connection) : connection(connection) {}

  // Who comes through a proxy on this machine is whom that names.
  std::string Address() const;
  // The connection's own, which may be a proxy's.
  std::string OtherEnd() const;
  std::optional<std::string> NamedByProxy() const;
  // The cloud's end of the connection, as the other end names it.
  std::string Place() const;
  std::string Header(const char* name) const;

 private:
  MHD_Connection* const connection;
};
