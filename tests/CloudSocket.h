/*
 * A bare HTTP client over one blocking TCP connection to this machine, which the constructor opens
 * and the destructor closes. Ask writes a request without waiting for the answer; Read, or Status
 * through it, then takes the answer off the same connection.
 */
#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdint>
#include <string>

#include "Testing.h"

// Speaks to a cloud without a game, as anybody may. An answer that never comes reads as empty.
class CloudSocket {
 public:
  // Any address that begins with 127 is one of this machine.
  explicit CloudSocket(int port, std::string token = {}, const char* from = "127.0.0.1")
      : connection(Connect(port, from)), port(port), from(from), token(std::move(token)) {}
  // The -1 left behind keeps the other's destructor from closing the descriptor that lives on
  // here.
  CloudSocket(CloudSocket&& other) noexcept
      : connection(std::exchange(other.connection, -1)),
        port(other.port),
        from(other.from),
        token(std::move(other.token)) {}
  ~CloudSocket() {
    if (connection >= 0) close(connection);
  }

  void Send(const std::string& text) const {
    REQUIRE(send(connection, text.data(), text.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(text.size()));
  }
  // The head alone, if the length is said. A connection that rested so long that the cloud closed it is opened anew.
  void Ask(const std::string& method, const std::string& path, const std::string& body = {},
           std::size_t length = 0) const {
    // A peek gives 0 only when the other side has closed and no byte is left unread; an open,
    // silent connection gives -1. dup2 puts the fresh connection under the old number, so this
    // const method changes no member.
    if (char next; recv(connection, &next, 1, MSG_PEEK | MSG_DONTWAIT) == 0) {
      const int fresh = Connect(port, from);
      dup2(fresh, connection);
      close(fresh);
    }
    Send(method + " " + path + " HTTP/1.1\r\nHost: x\r\n" +
         (token.empty() ? "" : "Authorization: Bearer " + token + "\r\n") +
         "Content-Length: " + std::to_string(length ? length : body.size()) + "\r\n\r\n" + body);
  }
  std::string Read() const {
    std::string text(1 << 16, '\0');
    // Takes what one recv gives, at most 65536 bytes; a time-out or a closed connection leaves the
    // text empty.
    text.resize(static_cast<std::size_t>(std::max<ssize_t>(recv(connection, text.data(), text.size(), 0), 0)));
    return text;
  }
  bool HasNews() const {
    pollfd news{connection, POLLIN, 0};
    return poll(&news, 1, 0) > 0;
  }
  int Status() const {
    const std::string answer = Read();
    // "HTTP/1.1 200 OK" has its status at characters 9 to 11; without an answer the status is 0.
    return answer.size() > 12 ? std::stoi(answer.substr(9, 3)) : 0;
  }

 private:
  static int Connect(int port, const char* from) {
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the system choose the port on this side.
    sockaddr_in place{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {}};
    inet_pton(AF_INET, from, &place.sin_addr);
    REQUIRE(bind(connection, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0);
    place.sin_port = htons(static_cast<std::uint16_t>(port));
    inet_pton(AF_INET, "127.0.0.1", &place.sin_addr);
    REQUIRE(connect(connection, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0);
    const timeval patience{.tv_sec = 60, .tv_usec = 0};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    return connection;
  }

  int connection;
  const int port;
  const char* const from;
  const std::string token;
};
