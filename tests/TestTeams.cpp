/*
 * Plays teams from joining to being sent away, against a cloud that runs with the test. Requests
 * are answered only while frames run, so each step sends something, lets some time pass and then
 * looks at what TeamManager or the windows show. Some cases put a function into
 * HttpClient::trouble to delay or lose answers, or just to watch what is asked. Where a second
 * person is needed, a plain socket speaks to the same cloud with an account of its own.
 */
#include <algorithm>

#include "CloudGame.h"
#include "CloudSocket.h"
#include "LogLines.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/auth/BackendUser.h"
#include "backend/http/HttpClient.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/World.h"
#include "foundation/GlobalPanelType.h"
#include "shell/LoadingPlaceholder.h"
#include "shell/TimeManager.h"
#include "shell/widgets/PlayerView.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/UserData.h"
#include "social/teams/TeamChatController.h"
#include "social/teams/TeamManager.h"

namespace {

// A player far enough for teams, with a cloud whose people fill twelve of them.
struct TeamGame : CloudGame {
  // The setting and the player's level are in place before Init, which is the first to ask about
  // teams here. The short runs of frames let the start and then the answer go through.
  explicit TeamGame(const char* setting = "on", const std::string& address = "own") : CloudGame(address) {
    Setup::Set("teams", setting);
    SaveManager::publicData().playerName = "Mira";
    SaveManager::publicData().currentLevelPlayed = 200;
    SaveManager::SaveGame();
    Frames(0.1f);
    OurTeam().Init({});
    Frames(0.2f);
  }
  // A team that others may still join.
  static std::string FindTeam(bool isOpen) {
    // Static, so the answer can still be written after this function has returned. If several
    // teams fit, the last one in the list is taken.
    static RunState<std::string> found;
    OurTeam().FetchOpenTeam({&OurTeam(), [isOpen](std::string fault, std::vector<TeamInfo> teams) {
                               CHECK(fault == "");
                               CHECK(teams.size() == 12);
                               for (const TeamInfo& team : teams)
                                 if (team.open == isOpen && team.memberCount < TeamInfo::mostMembers)
                                   *found = team.teamId;
                             }});
    Frames(0.2f);
    return *found;
  }
  static void Join(const std::string& team) {
    OurTeam().JoinTeam(team, {});
    Frames(0.2f);
  }
  static void Leave() {
    OurTeam().LeaveTeam({});
    Frames(0.2f);
  }
  static void Pass(double minutes) { SetTime(Clock::UtcNow().AddMinutes(minutes)); }
  // Device and server move together. If only one of them did, the waits would be measured against
  // two different times.
  static void SetTime(DateTime now) {
    Clock::SetUtcNow(now);
    ServerClock().SetServerTime(now);
    Frames(0.2f);
  }
};

}  // namespace

TEST_CASE("A team is found, joined and left, and the waits between grow with the day's count") {
  TeamGame game;
  TeamGame::SetTime(DateTime(2026, 5, 5, 8));
  TeamManager& manager = OurTeam();
  const std::string team = TeamGame::FindTeam(true);
  // The minutes are the wait expected after each leaving in turn: none after the first, 5 after
  // the second, up to 90 after the sixth. Starting at 8:00 they add up to 195 minutes, so all of
  // them fall on one day.
  for (const int minutes : {0, 5, 10, 30, 60, 90}) {
    CAPTURE(minutes);
    TeamGame::Join(team);
    REQUIRE(manager.MyTeamStatus().teamId == team);
    CHECK(manager.IsReady());
    CHECK(manager.MyTeamInfo().teamId == team);
    CHECK(SaveManager::publicData().teamId == team);
    TeamGame::Leave();
    CHECK(!manager.HasTeam());
    CHECK(SaveManager::publicData().teamId == "");
    // Frames run between leaving and this check, so the wait may already be a little shorter.
    CHECK(std::abs(manager.SecondsUntilJoin() - minutes * 60) < 2);
    // After the first leaving there is no wait to test; the next round joins at once.
    if (!minutes) continue;
    // Too early, so the player must still be without a team. Only then does the time pass.
    TeamGame::Join(team);
    CHECK(!manager.HasTeam());
    TeamGame::Pass(minutes);
  }
  TeamGame::Join(team);
  TeamGame::Leave();
  // A day later the count starts afresh, and even the longest wait is gone.
  TeamGame::Pass(24 * 60);
  CHECK(manager.SecondsUntilJoin() == 0);
}

TEST_CASE("A closed team lets one in a little later; there one talks, asks for hearts and sees who is there") {
  TeamGame game;
  TeamManager& manager = OurTeam();
  const std::string team = TeamGame::FindTeam(false);
  TeamGame::Join(team);
  CHECK(!manager.HasTeam());
  // The closed team keeps the player waiting: the request is noted, but there is no team yet.
  CHECK(manager.MyTeamStatus().pendingTeams.contains(team));
  TeamGame::Pass(10);
  REQUIRE(manager.MyTeamStatus().teamId == team);
  CHECK(manager.IsReady());

  manager.BeginListenMyTeamMembers();
  manager.BeginListeningToTeamPresence();
  Game::Frames(0.5f);
  const std::vector<TeamMember> members = manager.MyMembers();
  CHECK(static_cast<int>(members.size()) == manager.MyTeamInfo().memberCount);
  CHECK(manager.OnlineMembers() == 1);
  // The chat may already hold lines, so the new ones are looked for behind those counted here.
  const std::size_t lines = manager.ThisSessionTeamChatData().size();
  // The quotation marks have to survive being packed into JSON and read back.
  manager.SendChatMessage("Hello \"all\"");
  Game::Frames(0.1f);
  manager.AskLivesRequest({});
  Game::Frames(0.2f);
  const std::vector<TeamChat> chat = manager.ThisSessionTeamChatData();
  REQUIRE(chat.size() == lines + 2);
  CHECK(chat[lines].message == "Hello \"all\"");
  CHECK(chat[lines + 1].type == ChatType::RequestLives);
  CHECK(manager.HasNews());
  manager.MarkChatRead();
  CHECK(!manager.HasNews());

  // What was said while this device's clock was ahead takes its place in the present.
  for (const int hours : {2, 3}) {
    const std::string ahead = std::to_string(Clock::UtcNow().AddHours(hours).UnixMilliseconds());
    // Written past the manager, straight into the cloud's tree. The key of a chat line is its time
    // in milliseconds, so the key alone makes it a line from the future.
    const std::string line = R"({"type":0,"message":"Too soon","userId":")" + BackendManager::User()->UserId + "\"}";
    BackendManager::UpdateData({{"team/chat/" + team + "/" + ahead, line}}, {});
  }
  Game::Frames(0.3f);
  const auto isMoved = [](const TeamChat& said) {
    return said.message == "Too soon" && said.Time() < Clock::UtcNow().AddMinutes(1);
  };
  // Two lines from different hours are both moved to about now, and neither may take the other's
  // place there.
  CHECK(std::ranges::count_if(manager.ThisSessionTeamChatData(), isMoved) == 2);

  TeamGame::Pass(60);
  CHECK(CloudGame::Read("users/$uid/social/g").size() >= 3);
}

TEST_CASE("What the cloud didn't take stands in the field again, also when the window was closed meanwhile") {
  TeamGame game;
  BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", "Mira"});
  SaveManager::privateData().firstTimeUnlockTeam = false;
  TeamGame::Join(TeamGame::FindTeam(true));
  Windows().CloseActiveWindow();
  Game::Frames(1);
  const auto open = [] {
    Windows().ShowWindow("Decor/WTeam");
    Game::Frames(0.5f);
    return World::Find<TeamChatController>();
  };
  // Looks the controller up each time, because the window is closed and opened again in between
  // and an older pointer would no longer hold.
  const auto say = [](const char* text) {
    TeamChatController* chat = World::Find<TeamChatController>();
    chat->input->SetValue(text);
    chat->sendButton->Click();
  };
  REQUIRE(open());
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 0.3f, .isLost = true}; };
  // The field is emptied at once, before the cloud has answered. The request is lost after 0.3
  // seconds, and only then does the text return together with a message.
  say("Hello");
  CHECK(World::Find<TeamChatController>()->input->Value() == "");
  Game::Frames(1);
  REQUIRE(World::Find<WInfo>());
  CHECK(World::Find<TeamChatController>()->input->Value() == "Hello");
  Windows().CloseActiveWindow();
  Game::Frames(2);

  // This time the window closes before the failure is known. The message must still come up, and
  // the text has to be kept somewhere that outlives the field.
  say("Good night");
  Windows().CloseActiveWindow();
  Game::Frames(2);
  REQUIRE(World::Find<WInfo>());
  Windows().CloseActiveWindow();
  Game::Frames(1);
  *HttpClient::trouble = nullptr;
  REQUIRE(open());
  CHECK(World::Find<TeamChatController>()->input->Value() == "Good night");
}

TEST_CASE("Who is refused a place in a team reads why") {
  TeamGame game;
  // Returns the text that the player reads for a given fault and closes the message again, so the
  // next call finds its own.
  const auto told = [](const char* fault) {
    TeamManager::TellFailure(fault);
    Game::Frames(0.5f);
    const std::string text = World::Find<WInfo>()->txtMessage->text;
    Windows().CloseActiveWindow();
    Game::Frames(1);
    return text;
  };
  // A fault that isn't about teams gives the general text. Being the first in the set, it also
  // fails a refusal that merely falls back to it.
  const std::string unknown = told("Request timeout");
  std::set<std::string> reasons{unknown};
  const nlohmann::json refusals =
      nlohmann::json::array({"this team is full", "this team asks for a higher level", "there is no such team",
                             "you are in another team", "too many came into this team from there today"});
  // insert reports false for a text that is already there, so each refusal needs wording that
  // differs from the general one and from all the others.
  for (const std::string refusal : refusals) CHECK_MESSAGE(reasons.insert(told(refusal.c_str())).second, refusal);
}

TEST_CASE("A chat of more than a hundred lines loses its oldest ones, each once") {
  TeamGame game;
  const std::string team = TeamGame::FindTeam(true);
  TeamGame::Join(team);
  // Begins to listen only after joining, so it catches just the warnings that the chat causes.
  const LogLines log(Log::Level::Warning);
  // All 105 are sent without a frame between them, so several removals are under way at the same
  // time. The five oldest have to go, and asking twice for the same line would show up in the log.
  for (int i = 0; i < 105; ++i) OurTeam().SendChatMessage("Hello");
  Game::Frames(1);
  CHECK(CloudGame::Read("team/chat/" + team).size() == 100);
  CHECK_FALSE(log.Tell("not yours to write"));
}

TEST_CASE("Who founds a team leads it, edits it and decides who comes") {
  TeamGame game;
  TeamManager& manager = OurTeam();
  TeamInfo team;
  team.name = "Tea Time";
  team.badge = "badge_3";
  team.required_level = 30;
  team.country = "DE";
  manager.CreateTeam(team, {});
  Game::Frames(0.2f);
  REQUIRE(manager.IsLeader());
  // The cloud's version replaces the local one, because editing needs what was filled in on
  // creation, such as the id.
  team = manager.MyTeamInfo();
  team.badge = "badge_4";
  manager.EditTeam(team, {});
  Game::Frames(0.2f);
  CHECK(manager.MyTeamInfo().badge == "badge_4");
  // Time enough for somebody to ask for a place, which arrives as a line of the chat.
  TeamGame::Pass(45);
  // A copy, so the id of the one who asked is still at hand after the request has been answered.
  const std::vector<TeamChat> chat = manager.ThisSessionTeamChatData();
  REQUIRE(chat.size() == 1);
  REQUIRE(chat[0].type == ChatType::RequestJoin);
  manager.AnswerRequest(chat[0].chatId, true, {});
  Game::Frames(0.2f);
  CHECK(manager.MyTeamInfo().memberCount == 2);
  manager.KickMember(chat[0].userId, {});
  Game::Frames(0.2f);
  CHECK(manager.MyTeamInfo().memberCount == 1);
}

TEST_CASE("A team is paid for, also when its form was closed before the cloud answered") {
  TeamGame game;
  SaveManager::SetCurrencyValue(GlobalPanelType::Money, 1500);
  SceneObject* form = Templates::Make("Social/TeamForm");
  Game::Frames(0.1f);
  form->FindBelow("Team Name")->Get<TextInput>()->SetValue("Tea Time");
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 0.2f}; };
  form->FindBelow("Save")->Get<Button>()->Click();
  // The form is gone 0.2 seconds before the answer arrives, so neither the payment nor the new
  // team may depend on it.
  form->Destroy();
  Game::Frames(1);
  CHECK(OurTeam().IsLeader());
  // A team costs 1000 coins: 1500 - 1000 = 500.
  CHECK(SaveManager::privateData().totalCoins == 500);
}

TEST_CASE("A placeholder lies over the picture of a player who is still being read, or can't be") {
  TeamGame game;
  TeamGame::Join(TeamGame::FindTeam(true));
  const auto isWaiting = [] { return World::Find<LoadingPlaceholder>() != nullptr; };
  auto* view = Templates::Make("Common/Player")->Get<PlayerView>();
  // The leader's data arrives within 0.3 seconds. Nobody has the other id, so there the
  // placeholder must give up by itself, which takes up to 11 seconds.
  for (const auto& [id, seconds] : {std::pair(OurTeam().MyTeamInfo().leader, 0.3f), {std::string("nobody"), 11.f}}) {
    CAPTURE(id);
    view->Show(std::make_shared<UserData>(id));
    CHECK(isWaiting());
    Game::Frames(seconds);
    CHECK_FALSE(isWaiting());
  }
}

TEST_CASE("Two players of one team hear and see each other") {
  CloudFixture cloud;
  // This socket has no token yet and serves only to make an account. The second one carries the
  // token from the answer and speaks as that player.
  const CloudSocket guest(cloud.port);
  guest.Ask("POST", "/accounts/new");
  const std::string answer = guest.Read();
  // The body follows the blank line that ends the headers. The cut keeps that blank line, which
  // does no harm as JSON allows white space in front.
  const nlohmann::json theo = nlohmann::json::parse(answer.substr(answer.find("\r\n\r\n")));
  const std::string id = theo["id"];
  const CloudSocket other(cloud.port, theo["token"]);
  const auto ask = [&](const char* method, const std::string& path, const std::string& body) {
    other.Ask(method, path, body);
    CHECK(other.Status() == 200);
  };

  TeamGame game("on", cloud.address);
  TeamManager& manager = OurTeam();
  const std::string team = TeamGame::FindTeam(true);
  TeamGame::Join(team);
  manager.BeginListeningToTeamPresence();
  ask("POST", "/functions/JoinTeam", R"({"level":200,"teamId":")" + team + "\"}");
  // The cloud puts its own time in place of this value, so the guest's presence doesn't hang on a
  // clock of the test.
  ask("PUT", "/tree/team/online/" + team + "/" + id + ".json", R"({".sv":"timestamp"})");
  const std::string time = std::to_string(Clock::UtcNow().UnixMilliseconds());
  ask("PUT", "/tree/team/chat/" + team + "/" + time + ".json",
      R"({"type":0,"message":"Hi Mira","userId":")" + id + "\"}");
  const auto isSaid = [&] {
    return std::ranges::any_of(manager.ThisSessionTeamChatData(),
                               [](const TeamChat& line) { return line.message == "Hi Mira"; });
  };
  // The line was written from outside, so the game learns of it only when the cloud passes it on.
  // Hence the wait for a condition instead of a fixed time.
  CHECK(Game::Until(isSaid));
  CHECK(manager.IsOnline(id));
  CHECK(manager.OnlineMembers() == 2);

  // A heart counts as given though the first answer is lost.
  ask("POST", "/functions/AskTeamLives", "{}");
  // The id of the guest's request for lives, or an empty text as long as it hasn't arrived.
  const auto wish = [&] {
    for (const TeamChat& line : manager.ThisSessionTeamChatData())
      if (line.type == ChatType::RequestLives && line.userId == id) return line.chatId;
    return std::string();
  };
  REQUIRE(Game::Until([&] { return !wish().empty(); }));
  static RunState<int> requests;
  // Empty until the callback has run. An empty string means success, so a plain string couldn't
  // tell a good answer from none.
  static RunState<std::optional<std::string>> fault;
  *HttpClient::trouble = [](const HttpRequest& request) {
    const bool isHeart = request.address.ends_with("SendTeamLives");
    // Only requests that send hearts are counted, as the right side isn't reached for others. The
    // first one gets to the cloud but its answer is lost; the second is answered.
    return HttpClient::Trouble{.answerIsLost = isHeart && (*requests)++ == 0};
  };
  manager.SendLives(wish(), {&manager, [](std::string text) { *fault = text; }});
  CHECK(Game::Until([] { return fault->has_value(); }));
  CHECK(*fault == "");
  // The manager asked again by itself, and the cloud didn't treat the repetition as a fault.
  CHECK(*requests == 2);
}

TEST_CASE("Who is sent away while the window is open is told so, and who leaves isn't") {
  CloudFixture cloud;
  const CloudSocket guest(cloud.port);
  guest.Ask("POST", "/accounts/new");
  const std::string answer = guest.Read();
  const CloudSocket leader(cloud.port, nlohmann::json::parse(answer.substr(answer.find("\r\n\r\n")))["token"]);
  // The leader is a socket too, so the player can be sent away by someone else. The tags in the
  // name are there for the last check.
  leader.Ask(
      "POST", "/functions/CreateTeam",
      R"({"teamName":"<b>Teacups</b>","description":"","badge":"badge_1","required_level":30,"open":true,"country":"DE"})");
  const std::string made = leader.Read();
  const std::string team = nlohmann::json::parse(made.substr(made.find("\r\n\r\n")))["data"]["teamId"];

  TeamGame game("on", cloud.address);
  Windows().ShowWindow("Decor/WTeam");
  Game::Frames(0.5f);
  // An empty text also stands for no message at all.
  const auto told = [] {
    const WInfo* window = World::Find<WInfo>();
    return window ? window->txtMessage->text : std::string();
  };
  const auto join = [&] {
    TeamGame::Join(team);
    // A later silence would prove nothing if the player hadn't been in the team.
    REQUIRE(OurTeam().HasTeam());
    Windows().CloseActiveWindow();
    Game::Frames(1);
  };
  join();
  TeamGame::Leave();
  // Leaving by one's own choice must not bring up the message that follows a kick.
  CHECK(told() == "");
  TeamGame::Pass(60);
  join();
  leader.Ask("POST", "/functions/KickMember",
             R"({"teamId":")" + team + R"(","userId":")" + BackendManager::User()->UserId + "\"}");
  CHECK(leader.Status() == 200);
  CHECK(Game::Until([&] { return !told().empty(); }));
  CHECK(told().find("Teacups") != std::string::npos);
  CHECK(World::Find<WInfo>()->txtMessage->raw);  // names are no tags
}

TEST_CASE("With teams off nothing is asked about them") {
  TeamGame game("off");
  // Watches instead of disturbing: each request that mentions a team in its address or body adds
  // one, and the default Trouble lets it pass. It is set after the constructor, so only what
  // follows is counted.
  static RunState<int> asked;
  *HttpClient::trouble = [](const HttpRequest& request) {
    *asked += (request.address + request.body).find("team") != std::string::npos;
    return HttpClient::Trouble{};
  };
  static RunState<bool> isReady;
  OurTeam().Init({&OurTeam(), [](bool ready) { *isReady = ready; }});
  OurTeam().UpdateActivePoint();
  game.Frames(1);
  // Init still has to answer, or whoever waits for teams at the start would wait without end.
  CHECK(*isReady);
  CHECK(*asked == 0);
}
