#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "CloudGame.h"
#include "backend/auth/BackendUser.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Setup.h"

namespace {

// A server that gives everybody the same answer, whatever it is.
struct OddServer {
  explicit OddServer(const std::string& status, const std::string& body)
      : answer("HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) +
               "\r\nConnection: close\r\n\r\n" + body) {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    REQUIRE(bind(door, reinterpret_cast<sockaddr*>(&place), size) == 0);
    REQUIRE(listen(door, 5) == 0);
    getsockname(door, reinterpret_cast<sockaddr*>(&place), &size);
    address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port)) + "/";
    thread = std::thread([this] {
      for (int guest; (guest = accept(door, nullptr, nullptr)) >= 0; close(guest)) Serve(guest);
    });
  }
  ~OddServer() {
    shutdown(door, SHUT_RDWR);
    thread.join();
    close(door);
  }
  void Serve(int guest) const {
    std::string request(64 << 10, '\0');
    if (read(guest, request.data(), request.size()) <= 0) return;
    if (write(guest, answer.data(), answer.size()) < 0) return;
    shutdown(guest, SHUT_WR);
    while (read(guest, request.data(), request.size()) > 0) continue;
  }

  const std::string answer;
  const int door = socket(AF_INET, SOCK_STREAM, 0);
  std::string address;
  std::thread thread;
};

}  // namespace

TEST_CASE("Whatever a server answers, who asked hears exactly once, and of a fault as one") {
  struct Case {
    const char* status;
    const char* body;
    const char* heard;  // the error's code and message, or the response's message and data
  };
  const std::vector<Case> cases = {
      {"200 OK", R"({"message":"done","success":true,"data":[1]})", "done [1]"},
      {"200 OK", R"({"message":"done","success":true})", "done "},
      {"200 OK", "", "400 the answer is empty"},
      {"200 OK", "null", "400"},
      {"200 OK", "<html>", "400"},
      {"403 Forbidden", R"({"errorCode":7,"message":"already joined this team"})", "7 already joined this team"},
      {"403 Forbidden", R"({"message":"no"})", "0 no"},
      {"502 Bad Gateway", "<html>", "400"},
      {"502 Bad Gateway", "", "502 status 502"},
  };
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::vector<std::string>> heard;
  for (const Case& each : cases) {
    CAPTURE(each.body);
    const OddServer server(each.status, each.body);
    Setup::Set("cloud.functionsUrl", server.address);
    heard->clear();
    WebRequestManager::CallFunction(
        "LeaveTeam", {{"teamId", "t"}},
        OnResponse<>{[](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> response) {
          CHECK(error.has_value() != response.has_value());
          heard->push_back(error ? std::to_string(error->errorCode) + " " + error->message
                                 : response->message + " " + response->data.json);
        }});
    Game::Frames(0.1f);
    REQUIRE(heard->size() == 1);
    CHECK(heard->front().starts_with(each.heard));
  }
}

TEST_CASE("An invitation is a short link, or else the long one that works as well") {
  struct Case {
    const char* status;
    const char* body;
    const char* link;
  };
  const std::vector<Case> cases = {
      {"200 OK", R"({"shortLink":"https://lorvane.example/x"})", "https://lorvane.example/x"},
      {"200 OK", "{}", "/l/?afl="},
      {"200 OK", "", "/l/?afl="},
      {"500 Error", R"({"shortLink":"no"})", "/l/?afl="}};
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::string> link;
  for (const Case& each : cases) {
    const OddServer server(each.status, each.body);
    Setup::Set("cloud.linkService", server.address);
    link->clear();
    BackendManager::GenerateInvitationURI({[](std::string made) { *link += made; }});
    Game::Frames(0.1f);
    CHECK_MESSAGE(link->find(each.link) != std::string::npos, *link);
  }
  CHECK(link->find("?invitedby%3D" + BackendManager::User()->UserId + "%26id%3D") != std::string::npos);
}
