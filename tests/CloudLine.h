/*
 * Speaks plain HTTP/1.1 with a cloud on this machine over one connection that is kept between
 * questions. Send opens it when there is none, and Read gathers the answer through Hear. Any
 * failure closes it and leaves -1, which is what makes the next Send open another. Send and Read
 * are apart so that a question can stay pending while HasNews looks for its answer.
 */
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>
#include <utility>

// A connection to whichever cloud takes it at this port. When that one has gone, the next question gets another.
class CloudLine {
 public:
  explicit CloudLine(int port) : port(port) {}
  // The other line is left with -1, so the descriptor is closed only once.
  CloudLine(CloudLine&& other) noexcept : port(other.port), connection(std::exchange(other.connection, -1)) {}
  ~CloudLine() { Close(); }

  struct Answer {
    int status = 0;  // 0: none came
    nlohmann::json body = {};
  };
  // Headers end in a line break.
  void Send(const std::string& method, const std::string& path, const nlohmann::json& body = {},
            const std::string& headers = {}) {
    if (connection < 0) Open();
    // A null body, the default, is sent as no text with length 0.
    const std::string text = body.is_null() ? "" : body.dump();
    const std::string request = method + " " + path + " HTTP/1.1\r\nHost: cloud\r\n" + headers +
                                "Content-Length: " + std::to_string(text.size()) + "\r\n\r\n" + text;
    // MSG_NOSIGNAL turns a connection that the cloud has closed into an error instead of a signal
    // that would end the process. After a failed Open this fails too, and Read answers with status
    // 0.
    if (send(connection, request.data(), request.size(), MSG_NOSIGNAL) < 0) Close();
  }
  Answer Read() {
    std::string text;
    std::size_t head = text.npos;
    while (head == text.npos) {
      if (!Hear(text)) return {};
      // Searches from the start, as the blank line may arrive in two parts.
      head = text.find("\r\n\r\n");
    }
    // Counts only within the head; without the header the size is 0. The name with its blank is 16
    // characters long.
    const std::size_t length = text.find("Content-Length: "),
                      size = length < head ? std::stoul(text.substr(length + 16)) : 0;
    head += 4;
    while (text.size() < head + size)
      if (!Hear(text)) return {};
    // In "HTTP/1.1 200 OK" the status starts at 9. A body that isn't JSON becomes a discarded
    // value and doesn't throw.
    return {std::stoi(text.substr(9, 3)), nlohmann::json::parse(text.substr(head), nullptr, false)};
  }
  Answer Ask(const std::string& method, const std::string& path, const nlohmann::json& body = {},
             const std::string& headers = {}) {
    Send(method, path, body, headers);
    return Read();
  }

  // Adds what comes next. False when that is the end.
  bool Hear(std::string& text) {
    char part[16 << 10];
    const ssize_t count = connection < 0 ? 0 : recv(connection, part, sizeof part, 0);
    if (count <= 0) return Close(), false;
    text.append(part, static_cast<std::size_t>(count));
    return true;
  }
  bool HasNews() const {
    // Doesn't wait. A connection closed by the cloud counts as news too.
    pollfd news{connection, POLLIN, 0};
    return connection >= 0 && poll(&news, 1, 0) > 0;
  }
  void Close() {
    if (connection >= 0) close(std::exchange(connection, -1));
  }

 private:
  void Open() {
    sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    connection = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // A silent cloud ends recv after ten seconds, which Hear takes for the end.
    const timeval patience{.tv_sec = 10, .tv_usec = 0};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    if (connect(connection, reinterpret_cast<sockaddr*>(&place), sizeof place) != 0) Close();
  }

  const int port;
  int connection = -1;
};
