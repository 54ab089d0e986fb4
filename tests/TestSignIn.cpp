/*
 * Follows players between devices, clouds and accounts, using clouds that run on local addresses.
 * StartAt starts the engine again on the same data folder but at another address, SignIn links an
 * account and settles the saved game with the cloud's copy, and Reach sets the level by which
 * later checks tell whose game is being played. Answers arrive while frames run, so requests are
 * followed by Game::Frames before anything is checked. Several cases put a function into
 * HttpClient::trouble to watch requests or delay them.
 */
#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/auth/Sessions.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/http/HttpClient.h"
#include "engine/Clock.h"
#include "engine/Preferences.h"
#include "engine/Vault.h"
#include "foundation/SaveManager.h"
#include "pilot/Pilot.h"
#include "shell/Core.h"
#include "shell/account/AccountRecord.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"

namespace {

// The data folder stays, so sessions and saves of earlier visits are found again. The address has
// to be set before Init, which signs in at that cloud.
void StartAt(const CloudGame& game, const std::string& address) {
  Engine::Stop();
  Engine::Start({.dataFolder = game.folder.path});
  Setup::Set("cloud.address", address);
  Core::Instance()->Init();
  Game::Frames(0.2f);
}

// Fetches the cloud's copy, settles it with the local game and expects both to be equal
// afterwards. As || stops at the first true, a failed fetch never reaches CloudGame::Settle, and
// either a failure or a true result from it fails the check.
void Settle() {
  BackendManager::FetchPlayerDataFromServer(
      {[](PlayerParts copy, Failure failure) { CHECK_FALSE((failure || CloudGame::Settle(copy, false))); }});
  Game::Frames(0.2f);
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

// Serves new and returning accounts alike, since linking one that already belongs to somebody
// becomes a sign-in. The user may be another one after that, so the frames must run before Settle
// compares the games.
void SignIn(const char* account) {
  BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", account});
  Game::Frames(0.2f);
  Settle();
}

int Level() { return SaveManager::publicData().currentLevelPlayed; }
void Reach(int level) {
  SaveManager::publicData().currentLevelPlayed = level;
  SaveManager::SaveGame();
  Game::Frames(0.1f);
}

}  // namespace

TEST_CASE("A player goes on on another machine, with an account of a provider") {
  CloudFixture cloud;
  const Credential mira{"facebook", "Mira"};
  nlohmann::json left;
  std::string id;
  {
    // This game ends with the block, before the second one starts. The cloud is declared outside
    // and keeps what was saved.
    CloudGame first(cloud.address);
    SaveManager::publicData().playerName = "Mira \u00fc";
    SaveManager::SaveGame();
    id = BackendManager::User()->UserId;
    BackendManager::Instance()->Auth->LinkWithCredential(mira);
    Game::Frames(0.1f);
    // Linking a free account keeps the guest's id; it only adds a way to get back to it.
    CHECK(BackendManager::User()->UserId == id);
    CHECK(BackendManager::Instance()->Auth->IsUserLinkedTo(AuthType::Facebook));
    left = CloudGame::Local();
  }
  // A folder of its own makes this another device, which begins as a new guest.
  CloudGame second(cloud.address);
  CHECK(BackendManager::User()->UserId != id);
  // It belongs to somebody already: linking becomes a sign-in there.
  BackendManager::Instance()->Auth->LinkWithCredential(mira);
  Game::Frames(0.1f);
  // What follows overwrites the local save with the fetched parts, so there is no use in going on
  // as the wrong player.
  REQUIRE(BackendManager::User()->UserId == id);
  BackendManager::FetchPlayerDataFromServer({[](PlayerParts parts, Failure failure) {
    CHECK(!failure);
    SaveManager::PopulateSaveData(parts.privateJson, parts.publicJson, parts.socialJson);
  }});
  Game::Frames(0.1f);
  CHECK(CloudGame::Local() == left);
}

TEST_CASE("On each cloud a device stays the same player, however its address is typed") {
  CloudFixture one, other;
  CloudGame game(one.address);
  // "nobody" takes the place of a missing user, so a failed sign-in shows up as a wrong id instead
  // of a null access.
  const auto idAt = [&game](const std::string& address) {
    StartAt(game, address);
    return BackendManager::User() ? BackendManager::User()->UserId : "nobody";
  };
  // The last colon is the one before the port, and it stays in the text: an address that ends in
  // ":8080" gives ":8080". The first colon would be that of the scheme.
  const std::string port = one.address.substr(one.address.rfind(':')), id = BackendManager::User()->UserId;
  const std::string idThere = idAt(other.address);
  CHECK(idThere != id);
  // Levels that were won there come along.
  Reach(9);
  idAt(one.address);
  Settle();
  CHECK(Level() == 9);
  // The spellings differ by a slash at the end, by capitals and by a missing scheme. Each must
  // lead to the session that was kept under the first one.
  for (const std::string& spelling : {one.address, one.address + "/", "HTTP://127.0.0.1" + port, "127.0.0.1" + port})
    CHECK(idAt(spelling) == id);
  CHECK(idAt(other.address) == idThere);

  // As older versions kept it: only one, with the address as typed.
  const std::string file = game.folder.path + "/cloud.session";
  std::string sessions;
  // The file holds a list of sessions. The one with this player's id is taken out and stored
  // alone, as a single object, with a slash added to its realm.
  REQUIRE(Vault::Load(file, sessions) == Vault::Result::Ok);
  nlohmann::json old;
  for (const auto& session : nlohmann::json::parse(sessions))
    if (session["id"] == id) old = session;
  old["realm"] = one.address + "/";
  REQUIRE(Vault::Store(file, old.dump()));
  CHECK(idAt(one.address) == id);
  // The old form held one session, so signing out leaves none to keep and the file goes.
  BackendManager::Instance()->Auth->Client()->SignOut();
  CHECK_FALSE(Files::Exists(file));
}

TEST_CASE("A cloud with several addresses has one player at all of them, also after signing in or out") {
  CloudFixture cloud, other;
  CloudGame game(cloud.address);
  const std::string guest = BackendManager::User()->UserId,
                    elsewhere = "http://localhost" + cloud.address.substr(cloud.address.rfind(':'));
  const auto idAt = [&game](const std::string& address) {
    StartAt(game, address);
    return BackendManager::User() ? BackendManager::User()->UserId : "nobody";
  };
  CHECK(idAt(elsewhere) == guest);
  CHECK(idAt(other.address) != guest);
  CHECK(idAt(cloud.address) == guest);

  // The game goes on with that of the account, there and here.
  BackendManager::Instance()->Auth->SignInWithCredential(Credential{"facebook", "Mira"});
  Game::Frames(0.2f);
  const std::string mira = BackendManager::User()->UserId;
  CHECK(mira != guest);
  CHECK(idAt(elsewhere) == mira);
  BackendManager::Instance()->Auth->SignOut();
  // After signing out, the next start makes a new guest, neither the account's player nor the
  // first guest. The other address must then find this same one.
  const std::string next = idAt(cloud.address);
  CHECK(next != mira);
  CHECK(next != guest);
  CHECK(idAt(elsewhere) == next);
}

TEST_CASE(
    "A name that led to the player's cloud and leads to a stranger's next day doesn't bring that one the secret") {
  CloudFixture home, stranger;
  CloudGame game(home.address);
  const std::string guest = BackendManager::User()->UserId, secret = Sessions::Of(home.address)->secret,
                    name = "http://localhost" + home.address.substr(home.address.rfind(':'));
  // Restarts at the name and tells whether the secret was sent. The player must be the old guest
  // exactly when it was.
  const auto visit = [&] {
    Engine::Stop();
    Engine::Start({.dataFolder = game.folder.path});
    // Counts the requests with the secret in their body. The function is set before Init, so it
    // sees those of the start too, and the empty Trouble lets them pass. It refers to this local,
    // so it has to be removed before visit returns.
    int told = 0;
    *HttpClient::trouble = [&](const HttpRequest& request) {
      told += request.body.find(secret) != request.body.npos;
      return HttpClient::Trouble{};
    };
    Setup::Set("cloud.address", name);
    Core::Instance()->Init();
    Game::Frames(0.5f);
    CloudGame::Read("users/$uid/public/b");
    *HttpClient::trouble = nullptr;
    CHECK((BackendManager::User()->UserId == guest) == (told > 0));
    return told > 0;
  };
  CHECK(visit());
  CHECK(visit());
  // Afterwards the same name and port lead to the stranger. Home must stop first to free the port,
  // and the stranger takes its new one when it starts.
  home.Stop();
  stranger.Stop();
  stranger.port = home.port;
  stranger.Start();
  CHECK_FALSE(visit());
}

TEST_CASE("A cloud that answers another's player gets and ends nothing of that one's") {
  const Game game;
  const auto keep = [](const char* realm, const char* id, const char* secret) {
    Sessions::Keep({.realm = realm, .id = id, .secret = secret});
  };
  // The same id is kept for the other realm before home's session exists and twice after it. The
  // last of these replaces only the one of its own realm, and so does Forget below: "of home"
  // stays throughout.
  keep("http://evil", "mira", "");
  keep("http://home", "mira", "of home");
  keep("http://evil", "mira", "made up");
  keep("http://evil", "mira", "made up later");
  CHECK(Sessions::Of("http://home")->secret == "of home");
  CHECK(Sessions::Of("http://evil")->secret == "made up later");
  Sessions::Forget("http://evil");
  CHECK_FALSE(Sessions::Of("http://evil"));
  CHECK(Sessions::Of("http://home")->secret == "of home");
}

TEST_CASE("A guest is the same again when another cloud has had the address for a while") {
  CloudFixture home, visited;
  CloudGame game(home.address);
  const std::string guest = BackendManager::User()->UserId;
  // Both networks give their clouds the same address.
  const auto move = [&](CloudFixture& from, CloudFixture& to) {
    from.Stop();
    to.Stop();
    // The arriving cloud gets the port of the one that leaves, so the game meets another cloud at
    // an unchanged address. The second move swaps the ports back.
    std::swap(from.port, to.port);
    from.Start();
    to.Start();
    StartAt(game, to.address);
    Game::Frames(0.5f);
    return BackendManager::User()->UserId;
  };
  CHECK(move(home, visited) != guest);
  CHECK(move(visited, home) == guest);
}

TEST_CASE("An e-mail address signs in with its password only") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::string> heard;
  const auto signIn = [](const char* email, const char* password) {
    // The answer is either the user's id or the first error message, so one text tells both how it
    // ended and why.
    BackendManager::Instance()->Auth->SignInUsingEmail(email, password, {[](RequestResult<BackendUser> user) {
                                                         *heard = user.result ? user.result->UserId
                                                                              : user.exceptions.messages.front();
                                                       }});
    Game::Frames(0.1f);
    return *heard;
  };
  // An address that is not yet known gets a new account with this password; later sign-ins must
  // bring the same one.
  const std::string id = signIn("mira@lorvane.test", "golden bird");
  CHECK(BackendManager::User()->UserId == id);
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
  CHECK(signIn("theo@lorvane.test", "golden bird") != id);
  CHECK(signIn("mira@lorvane.test", "golden vane") == "the password is wrong");
  CHECK(signIn("mira@lorvane.test", "short") == "a password has 8 to 200 characters");
  CHECK(signIn("mira", "golden bird") == "that is no e-mail address");
  // The refused tries in between have changed neither the password nor the player.
  CHECK(signIn("mira@lorvane.test", "golden bird") == id);
}

TEST_CASE("Who has lost the session of an Apple account is asked to sign in again") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // For Mira the window opens and the remembered name stays, so she can be asked again. For
  // "nobody" no window opens and the name is cleared.
  for (const auto& [account, isAsked] : {std::pair("Mira", true), {"nobody", false}}) {
    CAPTURE(account);
    Preferences::SetText("apple_userid", account);
    game.Restart();
    CHECK(Windows().IsWindowCurrentlyActive("WProviderAccount") == isAsked);
    CHECK(Preferences::GetText("apple_userid") == (isAsked ? account : ""));
  }
  // Linked to it, there is nothing to ask.
  BackendManager::Instance()->Auth->LinkWithCredential(Credential{"apple", "Juna"});
  Game::Frames(0.1f);
  Preferences::SetText("apple_userid", "Juna");
  game.Restart();
  CHECK_FALSE(Windows().IsWindowCurrentlyActive("WProviderAccount"));
}

TEST_CASE("Who has lost the session plays on, and loses nothing by signing in again") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // The damaged file can't be read as a session, so the next start goes on as a guest, while the
  // save stays in the folder.
  const auto loseSession = [&game] {
    Files::Write(game.folder.path + "/cloud.session", "damaged");
    game.Restart();
    CHECK(BackendManager::Instance()->Auth->IsAnonymous());
  };
  SignIn("Theo");
  Reach(50);
  BackendManager::Instance()->Auth->SignOut();
  // Without this Mira would begin with the 50 levels that Theo has won.
  SaveManager::DeleteSaveGame();
  game.Restart();
  SignIn("Mira");
  Reach(40);

  loseSession();
  // The second loss hits the guest that the first one left behind. The save must still count as
  // Mira's after both, so the 45 reached as a guest wins over the 40 in her cloud copy.
  loseSession();
  Reach(45);
  SignIn("Mira");
  CHECK(Level() == 45);

  // Somebody else's game takes the place of this one, and doesn't become Mira's, however far it is.
  loseSession();
  SignIn("Theo");
  CHECK(Level() == 50);
  loseSession();
  SignIn("Mira");
  // The device held Theo's 50 just before. Mira gets her 45 back, so the higher level doesn't win
  // when the save belongs to another account.
  CHECK(Level() == 45);
}

TEST_CASE("Who plays somebody else's game on another cloud finds the own one as it was") {
  CloudFixture one, other;
  CloudGame game(other.address);
  SignIn("Theo");
  Reach(90);
  BackendManager::Instance()->Auth->SignOut();
  SaveManager::DeleteSaveGame();
  StartAt(game, one.address);
  SignIn("Mira");
  Reach(40);
  StartAt(game, other.address);
  SignIn("Theo");
  CHECK(Level() == 90);
  // No sign-in here: the session kept for this cloud is enough. The save on the device is Theo's
  // with level 90, and it must give way to Mira's 40.
  StartAt(game, one.address);
  Settle();
  CHECK(Level() == 40);
}

TEST_CASE("A token that ended too early is renewed: writes, questions and a new account reach the cloud") {
  static RunState<std::int64_t> ahead;
  // The cloud's clock is that of the device plus ahead. Raising ahead makes tokens expire for the
  // cloud while the device still takes them for valid. It goes to 7, 14 and 28 days, so a token
  // renewed in one step is too old again in the next.
  CloudFixture cloud([] { return Clock::UtcNow().UnixMilliseconds() + *ahead; });
  CloudGame game(cloud.address);
  *ahead = std::int64_t(7) * 24 * 3600 * 1000;  // the device slept for a week
  SaveManager::privateData().totalGems = 7;
  SaveManager::SaveGame();
  Game::Frames(5);
  // Nothing is held back any more, so the write that met the expired token has gone through.
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
  *ahead *= 2;
  // The answer is the totalGems set above, read with a token that had to be renewed.
  CHECK(CloudGame::Read("users/$uid/private/f") == 7);
  *ahead *= 2;
  BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", "Mira"});
  Game::Frames(0.2f);
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
}

TEST_CASE("A guest's account that comes late is nobody's once the player has signed in") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  BackendAuthManager& accounts = *BackendManager::Instance()->Auth;
  accounts.SignOut();
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.delay = request.address.ends_with("new") ? 0.5f : 0};
  };
  // The guest's request is sent first but answered last: its address ends in "new" and waits half
  // a second, while the sign-in isn't delayed. By the end of the frames both answers have come.
  accounts.SignInAnonymously({});
  accounts.SignInWithCredential(Credential{"google", "Mira"});
  Game::Frames(1);
  CHECK(accounts.IsUserLinkedTo(AuthType::Google));
}

TEST_CASE("A token that comes after its player has signed out changes nothing for the next one") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // The word is the ending of the address to delay and also the name of the account, so each round
  // links a fresh one.
  for (const std::string late : {"renew", "link"}) {
    CAPTURE(late);
    BackendAuthManager& accounts = *BackendManager::Instance()->Auth;
    *HttpClient::trouble = [late](const HttpRequest& request) {
      return HttpClient::Trouble{.delay = request.address.ends_with(late) ? 0.5f : 0};
    };
    // Without a token, linking needs a renewal first. So both kinds of request occur, and the
    // round decides which of them is slow.
    accounts.Client()->DropToken();
    accounts.Client()->Link({"google", late}, {});
    // Shorter than the delay of 0.5, so the answer is still on its way when the player signs out.
    // The longer wait below lets it arrive after the new guest is there.
    Game::Frames(0.1f);
    accounts.SignOut();
    accounts.SignInAnonymously({});
    Game::Frames(0.2f);
    const std::string guest = BackendManager::User()->UserId;
    Game::Frames(1);
    *HttpClient::trouble = nullptr;
    // Checked in the running game and again after a restart, as the late answer must change
    // neither the current user nor the kept session.
    CHECK(accounts.Client()->CurrentUser()->UserId == guest);
    game.Restart();
    CHECK(BackendManager::User()->UserId == guest);
  }
}
