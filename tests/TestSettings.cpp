/*
 * Checks accounts, invitations, letters, faces and the late start of managers, partly against a
 * cloud that runs within the test. CloudGame plays the part of a device connected to an address,
 * and frames must pass before the cloud's answers show in the game. Links come back through
 * callbacks or Device::LastLink, so nothing is really opened. Values that lambdas without captures
 * must reach are kept in a static RunState.
 */
#include "CloudFixture.h"
#include "CloudGame.h"
#include "CloudLine.h"
#include "backend/auth/BackendAuthManager.h"
#include "cloud/MachineAddresses.h"
#include "engine/Device.h"
#include "engine/Patience.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "shell/windows/WSettings.h"
#include "shell/windows/WindowManager.h"
#include "social/teams/TeamManager.h"
#include "social/tournaments/TournamentManager.h"

namespace {

PlayerData& Player() { return SaveManager::playerData(); }

// What the buttons of the settings offer: "Google: Connect, Apple: Connect".
std::string Offers() {
  WindowManager& windows = Windows();
  SceneObject* settings = windows.ShowWindow("AllScene/WSettings");
  Game::Frames(0.3f);
  std::string offers;
  for (const char* provider : {"Google", "Apple", "Facebook"})
    if (SceneObject* button = settings->FindBelow(provider); button->IsActive())
      offers += (offers.empty() ? "" : ", ") + std::string(provider) + ": " + button->GetBelow<Text>()->text;
  // Closed again so that the next call opens the window anew and reads the buttons as they are
  // then.
  windows.CloseAllWindow();
  return offers;
}

}  // namespace

TEST_CASE_FIXTURE(CloudFixture, "accounts are offered once the player knows the game, and then the one that keeps it") {
  CloudGame game(address);
  CHECK(Offers().empty());
  Player().publicData.currentLevelPlayed = 2;
  CHECK(Offers() == "Google: Connect, Apple: Connect");
  BackendAuthManager& auth = *BackendManager::Instance()->Auth;
  // Facebook isn't offered for connecting, yet who is signed in with it gets its button for
  // logging out, and then no other.
  for (const AuthType provider : {AuthType::Google, AuthType::Facebook}) {
    auth.SignOut();
    Game::Frames(0.1f);
    CHECK(Offers() == "Google: Connect, Apple: Connect");
    auth.SignInWithCredential(Credential{BackendAuthManager::GetProviderId(provider), "Mira"});
    Game::Frames(0.1f);
    CHECK(Offers() == (provider == AuthType::Google ? "Google: Log out" : "Facebook: Log out"));
  }
}

TEST_CASE_FIXTURE(CloudFixture, "who opens the game with a friend's link is their friend") {
  static RunState<std::string> link;
  std::string argument, mira;
  {
    // Lives only in this block: the host's game is gone before the guest's starts, and just the
    // link and the id remain.
    const CloudGame host(address);
    BackendManager::GenerateInvitationURI([](const std::string& generated) { *link = generated; });
    Game::Frames(0.1f);
    argument = "link=" + *link;
    mira = BackendManager::User()->UserId;
  }
  const auto open = [](const std::string& setting) { REQUIRE(Setup::TakeArgument(setting).empty()); };
  open(argument);
  const CloudGame guest(address);
  Game::Frames(0.2f);
  CHECK(CloudGame::Read("users/$uid/social/e").contains(mira));
  open("link=");
}

TEST_CASE("links lead to where a friend can open them, and the game's own cloud has none") {
  static RunState<std::string> link;
  const auto linkAt = [](const std::string& address) {
    const CloudGame game(address);
    *link = "none yet";
    BackendManager::GenerateInvitationURI([](const std::string& generated) { *link = generated; });
    Game::Frames(0.2f);
    return std::string(*link);
  };
  // The link was "none yet" before, so an empty one shows that the callback ran and got no link.
  CHECK(linkAt("own") == "");

  const Folder folder;
  std::string error;
  const auto cloud = CloudServer::Start({.data = folder.path, .game = "https://lorvane.example"}, "0.0.0.0", 0, error);
  REQUIRE(cloud);
  // What the cloud prints, one of which the host's own player gives to others. Without a network there's only this
  // machine.
  const std::string port = ":" + std::to_string(cloud->Port()), address = cloud->Addresses().front();
  CHECK(address.ends_with(port));
  CHECK(address != "http://0.0.0.0" + port);
  // A loopback address is of no use to a friend on another machine, so the link carries the
  // machine's network address if it has one, or else the host as given.
  for (const char* host : {"http://127.0.0.1", "http://localhost"})
    CHECK_MESSAGE(linkAt(host + port).starts_with(MachineAddresses::All().empty() ? host : address + "/l/"), *link);

  // The page speaks the browser's language.
  CloudLine browser(cloud->Port());
  // The page doesn't know xx, so the next best wins: de-AT with 0.9 before en with 0.8, and the
  // region doesn't matter.
  browser.Send("GET", "/l/?link=%3Finvitedby%3Dmira", {}, "Accept-Language: xx, de-AT;q=0.9, en;q=0.8\r\n");
  std::string page;
  while (page.find("</code>") == page.npos && browser.Hear(page)) continue;
  CHECK(page.find("lang=\"de\"") != page.npos);
  CHECK(page.find("Nach " + std::to_string(TeamManager::levelsNeeded) + " gewonnenen Leveln") != page.npos);
  CHECK(page.find("href=\"https://lorvane.example\"") != page.npos);
}

TEST_CASE_FIXTURE(Game, "what players type can't add to the head of their letter") {
  Core::Instance()->Init();
  Player().publicData.playerName = "Mia&cc=all@example.com?x=#%";
  Core::Instance()->ReportProblem();
  const std::string& link = Device::LastLink();
  CHECK(link.starts_with("mailto:support@kestrova.example?subject=Lorvane&body=Hi%21%0AWhile%20playing"));
  CHECK(link.find("Sincerely%2C%0AMia%26cc%3Dall%40example.com%3Fx%3D%23%25%0A") != std::string::npos);
  // The one & stands between subject and body; a second would mean that the name had begun a new
  // field, such as cc.
  CHECK(std::count(link.begin(), link.end(), '&') == 1);
}

TEST_CASE_FIXTURE(Game, "players show the face that they chose, or else that of their social account") {
  // A chosen face wins if it names a picture. Otherwise the account decides, as where Mira stands
  // in both columns, and an unknown or absent account gets the placeholder.
  struct {
    const char *face, *account, *shown;
  } cases[]{
      {"", "", "image_placeholder"},    {"animal2_face", "", "animal2_face"},     {"", "Mira", "animal1_face"},
      {"Mira", "Mira", "animal1_face"}, {"animal2_face", "Mira", "animal2_face"}, {"", "nobody", "image_placeholder"}};
  Core::Instance()->Init();
  for (const auto& [face, account, shown] : cases) {
    CAPTURE(face);
    std::string found;
    Core::Instance()->GetProfileSprite(
        face, account, {Core::Instance(), [&](const Sprite* picture, const std::string&) { found = picture->name; }});
    CHECK(found == shown);
  }
}

TEST_CASE_FIXTURE(Game, "managers that need the internet start as the player comes to need them") {
  Setup::Set("teams", "on");  // without an account they say no, which holds nobody up
  Core& core = *Core::Instance();
  core.Init();
  std::string started;
  core.OnInternetReqManagerInitEvent.Add(&core, [&](const std::string& step) { started += step + " "; });
  const auto start = [&](int level) {
    Player().publicData.currentLevelPlayed = level;
    started.clear();
    bool isDone = false;
    core.InitInternetRequiredManagers({&core, [&] { isDone = true; }});
    Frames(0.6f);
    // The callback must also come when there is nothing to start, or whoever waits for it would be
    // stuck.
    CHECK(isDone);
    return started;
  };
  CHECK(start(0).empty());
  CHECK(start(1) == "init_friend_manager init_mail_manager ");
  // Level 2 would add the tournaments, but the managers have already been started in this run.
  // Only after ReAddAllInternetRequiredManagers does the same level bring three steps.
  CHECK(start(2).empty());  // once in a run, unless another account signs in

  const TournamentManager* before = core.tournamentManager;
  core.ReAddAllInternetRequiredManagers();
  CHECK(core.tournamentManager != before);
  CHECK(start(2) == "init_friend_manager init_mail_manager init_tournament_manager ");
  core.ReAddAllInternetRequiredManagers();
  CHECK(start(30) == "init_friend_manager init_mail_manager init_tournament_manager init_seasonal_manager ");
}

TEST_CASE_FIXTURE(Game, "who waits for what never comes goes on after a while") {
  bool hasCome = false;
  for (const bool comes : {false, true}) {
    CAPTURE(comes);
    Routine<bool> wait = CameWithin(3, [&] { return hasCome; });
    CHECK(wait.Step());
    Frames(2.9f);
    CHECK(wait.Step());
    hasCome = comes;
    // If nothing comes, 2.9 and 0.2 seconds exceed the limit of 3. If it comes, no more time need
    // pass and the wait ends early.
    Frames(comes ? 0 : 0.2f);
    CHECK_FALSE(wait.Step());
  }
}
