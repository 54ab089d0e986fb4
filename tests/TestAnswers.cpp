/*
 * Puts canned status lines and bodies on a test server, points the game's settings at that server,
 * and checks what comes back to the caller. Each table row starts a new server, sets its address,
 * makes one call and runs frames until the answer has arrived. The callbacks capture nothing, so
 * they leave their results in static state that is emptied before each call.
 */
#include "CloudGame.h"
#include "OddServer.h"
#include "backend/auth/BackendUser.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Setup.h"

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
    // Each round has a server of its own, so the address has to be set again before the call.
    Setup::Set("cloud.functionsUrl", server.address);
    heard->clear();
    WebRequestManager::CallFunction(
        "LeaveTeam", {{"teamId", "t"}},
        OnResponse<>{[](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> response) {
          // Exactly one of the two is set, so the line below may read the response whenever there
          // is no error.
          CHECK(error.has_value() != response.has_value());
          heard->push_back(error ? std::to_string(error->errorCode) + " " + error->message
                                 : response->message + " " + response->data.json);
        }});
    Game::Frames(0.1f);
    REQUIRE(heard->size() == 1);
    // Only the beginning is compared, so a row with just "400" leaves the wording of the message
    // open.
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
  // The link left over is that of the last row, a long one, where %3D and %26 are an encoded = and
  // &.
  CHECK(link->find("?invitedby%3D" + BackendManager::User()->UserId + "%26id%3D") != std::string::npos);
}
