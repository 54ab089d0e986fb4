/*
 * Listens on a free port of this machine and hands each connection to a function of the test, one
 * after another, on a thread of its own. A second constructor sends one fixed answer to everybody.
 */
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>

#include "Testing.h"

// A server that answers as the cloud never would.
class OddServer {
 public:
  // Each guest in turn is served by this, over its connection.
  explicit OddServer(const std::function<void(int guest)>& serve) {
    sockaddr_in place{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    REQUIRE(bind(door, reinterpret_cast<sockaddr*>(&place), size) == 0);
    REQUIRE(listen(door, 5) == 0);
    // Port 0 had the system choose; only now is the real number known for the address.
    getsockname(door, reinterpret_cast<sockaddr*>(&place), &size);
    address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port)) + "/";
    thread = std::thread([this, serve] {
      for (int guest; (guest = accept(door, nullptr, nullptr)) >= 0; close(guest)) serve(guest);
    });
  }
  // Gives everybody the same answer, whatever it is.
  OddServer(const std::string& status, const std::string& body)
      : OddServer([answer = "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) +
                            "\r\nConnection: close\r\n\r\n" + body](int guest) { Answer(guest, answer); }) {}
  ~OddServer() {
    // The shutdown makes the waiting accept fail, which ends the thread's loop; the door is closed
    // only once the thread no longer uses it.
    shutdown(door, SHUT_RDWR);
    thread.join();
    close(door);
  }

  static bool Say(int guest, const std::string& text) {
    return send(guest, text.data(), text.size(), MSG_NOSIGNAL) > 0;
  }

  std::string address;

 private:
  static void Answer(int guest, const std::string& answer) {
    std::string request(64 << 10, '\0');
    if (read(guest, request.data(), request.size()) <= 0 || !Say(guest, answer)) return;
    // Ends the answer but reads on until the guest closes: closing with bytes unread could reset
    // the connection and cost the guest the answer.
    shutdown(guest, SHUT_WR);
    while (read(guest, request.data(), request.size()) > 0) continue;
  }

  const int door = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread;
};
