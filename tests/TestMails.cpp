/*
 * Runs the inbox, the friends and the gift links of a game against a cloud that CloudFixture
 * starts. Three functions registered here put letters, published mails and gifts into that cloud.
 * A test calls them through the game's own requests, lets frames pass so that answers arrive, acts
 * on the inbox, and then looks at the mails and the gems. Many tests set the shared hook
 * HttpClient::trouble to lose or delay requests, and set it back to nullptr before the part that
 * has to succeed. Where a test restarts the game, the save is finished first, since the next run
 * starts from it.
 */
#include <cstdlib>
#include <filesystem>
#include <random>
#include <set>

#include "CloudGame.h"
#include "CloudLine.h"
#include "Device.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/http/HttpClient.h"
#include "backend/http/WebRequestManager.h"
#include "cloud/FunctionResult.h"
#include "cloud/Mailbox.h"
#include "economy/lives/LifeManager.h"
#include "engine/RecycledList.h"
#include "foundation/Outside.h"
#include "foundation/SaveFile.h"
#include "shell/Feature.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/FriendsManager.h"
#include "social/inbox/MailManager.h"
#include "social/inbox/Presents.h"
#include "social/inbox/WInbox.h"

namespace {

// Somebody writes to whoever is named in the arguments.
const Function send("test-send", [](const Function::Call& call) -> Function::Result {
  // The letter goes to call.caller, so the player who calls this gets it. Its sender is theo in
  // every case, the id under which tests enter their friend.
  const auto type = static_cast<Mailbox::Type>(call.arguments["type"].get<int>());
  Mailbox::Put(call, call.caller, type, {{"a", "theo"}, {"c", "Theo"}, {"d", {call.arguments["item"]}}});
  return {};
});
// The list is written as a whole: a mail left out of the arguments is taken back, and {} takes
// back all of them.
const Function publish("test-publish", [](const Function::Call& call) -> Function::Result {
  call.Write({{"content/admin/mails", call.arguments}});
  return {};
});
// Stored under the name welcome, which the links in the tests below carry as their gift.
const Function give("test-gift", [](const Function::Call& call) -> Function::Result {
  call.Write({{"gifts/welcome", call.arguments}});
  return {};
});

// A game that has its mails loaded once it's constructed. The helpers that need no state of their
// own are static, so that tests with a plain CloudGame, where Init must not have run yet, can use
// them too.
struct Player : CloudGame {
  explicit Player(const std::string& address) : CloudGame(address) { Open(); }
  // Without the letters that come to everybody.
  void Open() {
    Record().privateData.dialogueShowed[0] = true;  // who hasn't begun yet loses all at the next start
    Call("test-publish", "{}");
    Mails().Init();
    Frames(0.2f);
  }
  // Keeps the order that a restart needs: the save is finished while the old run still stands, and
  // the mails are loaded after the new one has begun. Open publishes an empty list again, so mails
  // sent with test-publish don't outlast this.
  void Again() {
    SaveFile::Finish();
    Restart();
    Open();
  }
  // Nobody hears the answer, as the handler is empty. The frames give the request and what follows
  // from it 0.1 seconds, so that a test can look at the result in its next line, unless it has set
  // a delay.
  static void Call(const char* function, const std::string& arguments) {
    WebRequestManager::CallFunction(function, arguments, OnResponse<>());
    Frames(0.1f);
  }
  // The arguments are put together as text, so an item must not contain quotation marks. Each
  // letter is a call with frames of its own: three hearts take 0.3 seconds and arrive one after
  // the other.
  static void Receive(Mailbox::Type type, const std::string& item = "1 lives", int times = 1) {
    for (; times > 0; --times) Call("test-send", R"({"type":)" + std::to_string(type) + R"(,"item":")" + item + "\"}");
  }
  static PlayerData& Record() { return SaveManager::playerData(); }
};

}  // namespace

// Count() counts rows and UnreadCount() counts letters: one request, three hearts and one present
// make three rows but five unread. Reading the present leaves four, and the restart shows that the
// mark was kept.
TEST_CASE("Letters come first, then all hearts in one row, then all who ask for one") {
  CloudFixture cloud;
  Player player(cloud.address);
  CHECK(Mails().Count() == 0);
  player.Receive(Mailbox::Request);
  player.Receive(Mailbox::Heart, "1 lives", 3);
  player.Receive(Mailbox::Present, "5 gem");
  // Required and not just checked, since the next lines reach into the first group.
  REQUIRE(Mails().Count() == 3);
  CHECK(Mails().Mails[0].front().type == MailType::GIFT);
  CHECK(Mails().ReceivedLives() == 3);
  CHECK(Mails().HasNewAskLivesMail());
  CHECK(Mails().UnreadCount() == 5);
  Mails().MarkRead(Mails().Mails[0].front());
  CHECK(Mails().UnreadCount() == 4);
  player.Again();
  CHECK(Mails().UnreadCount() == 4);
}

// Uses a plain CloudGame, because Player would load the mails by itself. Here the visit home has
// to do it.
TEST_CASE("A friend's heart reaches also who has won no level yet") {
  CloudFixture cloud;
  const CloudGame game(cloud.address);
  REQUIRE(Player::Record().publicData.currentLevelPlayed == 0);
  Player::Receive(Mailbox::Heart);
  Feature::Tell(&Feature::Moments::onHomeVisit);
  Game::Frames(0.2f);
  CHECK(Mails().ReceivedLives() == 1);
  // The second heart comes without another visit: from the first one on, the game listens.
  Player::Receive(Mailbox::Heart);
  CHECK(Mails().ReceivedLives() == 2);
}

// Two lives are missing and eight hearts have come, so one tap takes two and leaves six. The
// second tap finds the lives full and must not use up any.
TEST_CASE("Of the hearts only as many are taken as there is room for; they don't come back, and the others stay") {
  CloudFixture cloud;
  Player player(cloud.address);
  LifeManager::Instance().ReducesLives(2);
  player.Receive(Mailbox::Heart, "1 lives", 8);
  auto* inbox = Windows().ShowWindow("Decor/WInbox")->Get<WInbox>();
  player.Frames(0.3f);
  // Row 0 holds the hearts, as there are no letters above them.
  inbox->OnItemClicked(0);
  CHECK(LifeManager::Instance().IsFull());
  CHECK(Mails().ReceivedLives() == 6);
  inbox->OnItemClicked(0);  // now there is none
  CHECK(Mails().ReceivedLives() == 6);
  player.Frames(0.2f);
  // If the cloud hadn't been told of the two hearts, all eight would be back after this.
  player.Again();
  CHECK(Mails().ReceivedLives() == 6);

  // What was done without a connection counts, too.
  cloud.Stop();
  player.Frames(0.5f);
  // The six hearts are one group, so this removes them together while the cloud can't hear of it.
  Mails().Remove(Mails().Mails[0]);
  // Saved while the cloud is still down. After the restart the game has to make up for the
  // removal, or the six hearts would come again.
  SaveFile::Finish();
  cloud.Start();
  player.Again();
  player.Frames(1);
  CHECK(Mails().ReceivedLives() == 0);
}

// The present pays 40 gems though it's taken while the cloud knows nothing of it. The heart shows
// that one request which doesn't get through holds up no others.
TEST_CASE("The present for a linked account is there before the cloud has it, and other mails come all the same") {
  CloudFixture cloud;
  Player player(cloud.address);
  *HttpClient::trouble = [](const HttpRequest& request) {
    // Hits only requests with this word in their body. The call that sends the heart has just a
    // type and an item, so it passes.
    return HttpClient::Trouble{.isLost = request.body.find("timestamp") != request.body.npos};
  };
  BackendManager::SendConnectingSocialGift();
  player.Receive(Mailbox::Heart);
  REQUIRE(Mails().Count() == 2);
  // A mail that the cloud hasn't confirmed needs a date as well, and one that doesn't lie in the
  // future.
  CHECK(Mails().Mails[0].front().Date() <= outside->now());
  Presents::Take(Mails().Mails[0].front(), {});
  player.Frames(0.2f);
  *HttpClient::trouble = nullptr;
  // With the network whole again, this leaves the game time to send once more what was lost.
  player.Frames(40);
  CHECK(player.Record().privateData.totalGems == 40);
}

// Two requests from the same friend share a row. Two visits with two taps each make four taps, of
// which one may write to theo.
TEST_CASE("A request is answered once, also when the inbox was closed and opened meanwhile") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Record().socialData.friends["theo"].name = "Theo";
  // The friend was put straight into the record, so the list has to be built from it anew.
  Friends().UpdateFriendList();
  player.Receive(Mailbox::Request, "1 lives", 2);
  int sent = 0;
  *HttpClient::trouble = [&sent](const HttpRequest& request) {
    // Counts the requests that write into theo's mailbox; the bool adds 0 or 1. As sent is held by
    // reference, the hook must be gone before the test ends.
    sent += request.body.find("users/theo/social/a") != request.body.npos;
    // Both visits together last 0.6 seconds, so the second one takes place while the answer to the
    // first is still on its way.
    return HttpClient::Trouble{.delay = 1};
  };
  for (int visit = 0; visit < 2; ++visit) {
    auto* inbox = Windows().ShowWindow("Decor/WInbox")->Get<WInbox>();
    player.Frames(0.3f);
    inbox->OnItemClicked(0);
    inbox->OnItemClicked(0);
    Windows().CloseAllWindow();
  }
  // Longer than the delay, so that whatever was sent has been answered before it's counted.
  player.Frames(2);
  *HttpClient::trouble = nullptr;
  CHECK(sent == 1);
  CHECK(Mails().Count() == 0);
}

// The hard case of a claim: the cloud has carried it out, but the game can't know. The letter must
// stay until an answer comes, and a repeated claim by the same player must still be paid.
TEST_CASE("A present whose answer was lost lies in the inbox until it's taken again, and comes once") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Receive(Mailbox::Present, "5 gem");
  auto* inbox = Windows().ShowWindow("Decor/WInbox")->Get<WInbox>();
  player.Frames(0.3f);
  *HttpClient::trouble = [](const HttpRequest& request) {
    // The request itself arrives; only what the cloud answers to a claim is lost.
    return HttpClient::Trouble{.answerIsLost = request.address.ends_with("/Claim")};
  };
  inbox->AcceptGift(0);
  player.Frames(1);
  *HttpClient::trouble = nullptr;
  // Proves that the claim was carried out: the cloud no longer has the present, while the game has
  // neither gems nor a reason to drop the letter.
  CHECK(CloudGame::Read("users/$uid/social/g").is_null());
  CHECK(player.Record().privateData.totalGems == 0);
  REQUIRE(Mails().Count() == 1);
  inbox->AcceptGift(0);
  player.Frames(1);
  CHECK(player.Record().privateData.totalGems == 5);
  CHECK(Mails().Count() == 0);
}

// The counterpart of the lost answer: here the mark was claimed under another id, so this game's
// claim pays nothing, and the letter goes all the same.
TEST_CASE("A present that another device has taken isn't paid again to whoever opens its letter here") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Call("test-publish", R"({"a":{"c":"Vadiz","e":3,"d":["5 gem"],"h":1}})");
  REQUIRE(Mails().Count() == 1);
  // Claims as another device would, with the mark of the very letter that lies in this inbox.
  player.Call("Claim", R"({"id":"other","mark":")" + Presents::MarkOf(Mails().Mails[0].front()) + "\"}");
  auto* inbox = Windows().ShowWindow("Decor/WInbox")->Get<WInbox>();
  player.Frames(0.3f);
  inbox->OnItemClicked(0);
  player.Frames(1);
  inbox->AcceptGift(0);
  player.Frames(1);
  CHECK(player.Record().privateData.totalGems == 0);
  CHECK(Mails().Count() == 0);
}

// Rows out of view have no object in the list: RowOf gives nullptr for them. A tap that arrives
// for such a row must still work by its index.
TEST_CASE("A letter that another one has just pushed out of view can be closed") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Receive(Mailbox::Present, "5 gem", 8);
  auto* inbox = Windows().ShowWindow("Decor/WInbox")->Get<WInbox>();
  player.Frames(0.3f);
  // From the bottom up, so that each letter which opens pushes those opened before it further
  // down.
  for (const int letter : {3, 2, 1}) {
    inbox->OnItemClicked(letter);
    player.Frames(1);
  }
  inbox->OnItemClicked(0);
  player.Frames(0.1f);
  // Makes sure the test meets its case; with the row still in view it would show nothing.
  REQUIRE(inbox->list->RowOf(3) == nullptr);
  inbox->OnItemClicked(3);
  player.Frames(1);
  // Letter 2 is still open, so letter 3 is lower than it only if it was closed.
  CHECK(inbox->list->Height(3) < inbox->list->Height(2));
}

// The key of a mail decides whether a player has had it, not what it says. Mail a is removed and
// then published with other items under the same key, and must not come back.
TEST_CASE("What the makers send comes once to each player, and goes when they take it back") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Call("test-publish", R"({"a":{"c":"Vadiz","e":3,"d":["5 gem"],"h":1},"b":{"c":"Vadiz","e":0,"h":2}})");
  REQUIRE(Mails().Count() == 2);
  // The first group is a, the present; the letter b remains.
  Mails().Remove(Mails().Mails[0]);
  player.Frames(0.1f);
  player.Call("test-publish", R"({"a":{"c":"Vadiz","e":3,"d":["50 gem"],"h":9},"b":{"c":"Vadiz","e":0,"h":2}})");
  CHECK(Mails().Count() == 1);
  // Now b is missing from the list, so it goes too, though the player never removed it.
  player.Call("test-publish", R"({"a":{"c":"Vadiz","e":3,"d":["50 gem"],"h":9}})");
  CHECK(Mails().Count() == 0);
}

// Init asks once and its answer doesn't come, so the inbox is empty without anybody being told.
// The next visit home has to ask again.
TEST_CASE("What the makers send comes with the next visit home if an answer was lost") {
  CloudFixture cloud;
  const CloudGame game(cloud.address);
  Player::Call("test-publish", R"({"a":{"c":"Vadiz","e":0,"h":2}})");
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.address.find("/social/d") != request.address.npos};
  };
  Mails().Init();
  Game::Frames(0.5f);
  *HttpClient::trouble = nullptr;
  CHECK(Mails().Count() == 0);
  Feature::Tell(&Feature::Moments::onHomeVisit);
  Game::Frames(0.5f);
  CHECK(Mails().Count() == 1);
}

// Plays random visits on two devices, two new presents on each, and compares the gems with the
// presents sent at the end. The environment variable SEQUENCES sets how many seeds are played, 4
// if it's missing. The captured seed is enough to play a failed sequence again, as every choice
// comes from it.
TEST_CASE("Each present is paid once, whatever is tapped twice, lost, killed or taken on two devices") {
  const char* wanted = std::getenv("SEQUENCES");
  const auto takeAll = [] {
    // Walks through a copy, because taking a present may change the list.
    for (const MailManager::Group& group : std::vector(Mails().Mails))
      if (group.front().type == MailType::GIFT) Presents::Take(group.front(), {});
  };
  for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 4); ++seed) {
    CAPTURE(seed);
    std::minstd_rand random(static_cast<unsigned>(seed));
    const auto chance = [&](unsigned percent) { return random() % 100 < percent; };
    CloudFixture cloud;
    Device devices[]{Device(cloud.address), Device(cloud.address)};
    int sent = 0;
    for (int visit = 0; visit < 6; ++visit) {
      Device& device = devices[random() % 2];
      device.Open();
      Mails().Init();
      // Sent while the network is still whole, so that sent is exact: six visits with two presents
      // each make 12.
      for (int presents = 2; presents > 0; --presents, ++sent) Player::Receive(Mailbox::Present, "1 gem");
      Device::SpoilNetwork(chance);
      takeAll();
      // A second round over the same presents, before any frame has passed, is the double tap.
      if (chance(40)) takeAll();
      // Between 0 and 0.45 seconds, so that a visit can end before, during or after its requests.
      if (chance(70)) Game::Frames(static_cast<float>(random() % 10) / 20);
      device.Close(chance(50));
    }
    // At rest, on each device in turn, all presents are there.
    for (int turn = 0; turn < 6; ++turn) {
      // The devices take turns. Turns 0 to 3 give each of them two visits to catch up; turns 4 and
      // 5 then check each device once.
      devices[turn % 2].Open();
      Mails().Init();
      Game::Frames(1);
      takeAll();
      Game::Frames(1);
      if (turn > 3) CHECK(Player::Record().privateData.totalGems == sent);
      devices[turn % 2].Close(false);
    }
  }
}

// Asking blocks the friend at once, before any answer, so that a second tap can't ask twice. A
// failure has to lift that again, while a success keeps it.
TEST_CASE("A friend is asked once a day, and again when the request didn't get through") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Record().socialData.friends["theo"].name = "Theo";
  Friends().UpdateFriendList();
  const auto canAsk = [&] { return Friends().CanAskLives(Friends().GetFriend("theo")); };
  CHECK(canAsk());
  *HttpClient::trouble = [](const HttpRequest& request) {
    // Only requests that change something are lost; reading still works.
    return HttpClient::Trouble{.isLost = request.method != "GET"};
  };
  // Static, so the handler can set it without holding on to anything of this test. It keeps its
  // value between runs, so it's reset in the next line.
  static bool hasFailed;
  hasFailed = false;
  Friends().AskLives({"theo"}, {[](Failure failure) { hasFailed = static_cast<bool>(failure); }});
  CHECK_FALSE(canAsk());
  player.Frames(1);
  CHECK(hasFailed);
  CHECK(canAsk());
  *HttpClient::trouble = nullptr;
  player.Frames(1);
  Friends().AskLives({"theo"});
  player.Frames(1);
  CHECK_FALSE(canAsk());
  // A time of asking that lies in the future can't be right. If it counted, the friend couldn't be
  // asked for a year.
  player.Record().socialData.friends["theo"].lastAskLives = outside->now().AddDays(365).UnixMilliseconds();
  CHECK(canAsk());  // the clock was a year ahead
}

// Each newcomer is a Guest at level 0 while becoming a friend and gets name and level afterwards.
// The list must show what the public record says now, and Theo must still be right once Ada has
// come.
TEST_CASE("Friends stay who they are by now when another one comes") {
  CloudFixture cloud;
  Player player(cloud.address);
  const std::string me = BackendManager::User()->UserId;
  CloudLine line(cloud.port);
  const auto come = [&](const char* name) {
    const nlohmann::json account = line.Ask("POST", "/accounts/new").body;
    const std::string token = "Authorization: Bearer " + account["token"].get<std::string>() + "\r\n",
                      home = "/tree/users/" + account["id"].get<std::string>() + "/public.json";
    CHECK(line.Ask("PUT", home, {{"a", "Guest"}, {"b", 0}}, token).status == 200);
    CHECK(line.Ask("POST", "/functions/UpdateFriends", {{"inviteId", me}, {"my_name", "Guest"}}, token).status == 200);
    CHECK(line.Ask("PUT", home, {{"a", name}, {"b", 40}}, token).status == 200);
    Friends().FetchFriendsAndListen();
    Game::Frames(0.3f);
  };
  come("Theo");
  come("Ada");
  REQUIRE(Friends().Count() == 2);
  for (int i = 0; i < 2; ++i) {
    CHECK(Friends().GetFriend(i).name == (i ? "Ada" : "Theo"));
    CHECK(Friends().GetFriend(i).level == "40");
  }
}

// An invited friend counts from level 49, or with a challenge level. For the friend who invited
// this player, it's this player's own level that counts.
TEST_CASE_FIXTURE(Game, "Gems for an invitation come once the friend has won 49 levels, and once") {
  Core::Instance()->Init();
  outside->isServerTimeKnown = [] { return true; };
  SocialData& social = SaveManager::playerData().socialData;
  // A reference into the record, so it shows the new total after each claim.
  const int& gems = SaveManager::privateData().totalGems;
  FriendsManager& friends = Friends();
  // Claims twice and gives the sum of both, so a result of 30 also says that the second claim paid
  // nothing.
  const auto claim = [&](const char* id, Friend who) {
    social.friends[id] = std::move(who);
    friends.UpdateFriendList();
    const int before = gems;
    friends.ClaimReferral(id);
    friends.ClaimReferral(id);
    return gems - before;
  };
  CHECK(claim("a", {.level = "48", .isInvited = true}) == 0);
  CHECK(claim("b", {.level = "49", .isInvited = true}) == 30);
  CHECK(claim("c", {.level = "12", .challengeLevel = "1", .isInvited = true}) == 30);
  // A level that isn't a number pays nothing, and must not throw either.
  CHECK(claim("d", {.level = "many", .isInvited = true}) == 0);
  CHECK(claim("e", {.level = "300"}) == 0);
  CHECK(claim("f", {.level = "300", .isInviter = true}) == 0);  // this player is the new one
  SaveManager::publicData().currentLevelPlayed = 49;
  // Id f is used again: nothing was paid for it above, so it can still be claimed now that the
  // player has won 49 levels.
  CHECK(claim("f", {.isInviter = true}) == 30);
  // Six friends, a to f, are too few. The four added next make ten, which pays, but only once.
  CHECK_FALSE(friends.TryClaimFriendsGems());
  for (const char* id : {"g", "h", "i", "j"}) claim(id, {});
  CHECK(friends.TryClaimFriendsGems());
  CHECK_FALSE(friends.TryClaimFriendsGems());
}

// There are no unicorns, so 5 gem is left of the second entry; with the 3 gem of the third it
// makes one reward of 8. Together with the booster that is two rewards.
TEST_CASE("A mail shows what it will pay: what is drawn by chance is drawn once, and what there isn't is left out") {
  const Game game;
  Core::Instance()->Init();
  std::set<std::string> drawn;
  for (int mail = 0; mail < 20; ++mail) {
    const auto look = [mail] {
      const auto& rewards = Presents::RewardsOf(std::to_string(mail), {"1 booster", "2 unicorns|5 gem", "3 gem"});
      REQUIRE(rewards.size() == 2);
      CHECK(rewards[1].amount == 8);
      return rewards[0].name;
    };
    // The id of the mail decides the draw, so what the inbox shows is what the player gets.
    CHECK(look() == look());
    drawn.insert(look());
  }
  // Twenty ids must lead to several boosters; a draw that ignored the id would leave one name
  // here.
  CHECK(drawn.size() > 2);
}

// The link is opened in two runs, and the gems stay at 7 after the second.
TEST_CASE("A link brings its present once, also when the connection takes a while") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Call("test-gift", R"({"items":["2 unicorns","7 gem"],"description":"Welcome!"})");
  const std::string link = cloud.address + "/l/none?link=https%3A%2F%2Fgame%2F%3Fgift%3Dwelcome";
  for (int i = 0; i < 2; ++i) {
    SaveFile::Finish();
    // Only Game's part of the restart, because link and delay must be in place before Begin.
    player.Game::Restart();
    Setup::Set("link", link);
    *HttpClient::trouble = [](const HttpRequest& request) {
      return HttpClient::Trouble{.delay = request.address.ends_with("/events") ? 0.5f : 0};
    };
    player.Begin();
    player.Frames(0.5f);
    player.Open();
    player.Frames(0.5f);
    CHECK(player.Record().privateData.totalGems == 7);
  }
}

// Nothing may be paid while the record can't keep the claim or is about to be replaced by the
// cloud's copy. Doctest runs the whole test once for each subcase, so every run has its own cloud
// and player.
TEST_CASE("A present by link waits for the record into which it comes") {
  CloudFixture cloud;
  Player player(cloud.address);
  player.Call("test-gift", R"({"items":["7 gem"]})");
  SaveFile::Finish();
  // The engine is stopped while files are put in its way or taken from it.
  Engine::Stop();
  // A folder with something in it at this path keeps the game from writing a file there.
  const std::string save = player.folder.path + "/playerData.sav", obstacle = save + ".next.new";
  bool isLost = false;
  SUBCASE("the game ends before the claim is noted") { std::filesystem::create_directories(obstacle + "/in the way"); }
  SUBCASE("the save was lost, and the cloud's copy comes with Play") { isLost = true; }
  // The previous save has to go as well, or the game could begin from that one.
  for (const std::string& file : {save, save + ".previous"})
    if (isLost) Files::Delete(file);
  Engine::Start({.dataFolder = player.folder.path});
  Setup::Set("link", cloud.address + "/l/none?link=https%3A%2F%2Fgame%2F%3Fgift%3Dwelcome");
  player.Begin();
  player.Frames(1);
  CHECK(player.Record().privateData.totalGems == 0);
  if (isLost) {
    // Takes the cloud's copy as the record, after which the waiting present may be paid into it.
    BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure) { CloudGame::Settle(copy); }});
  } else {
    Engine::Stop();
    // With the way free, the next run can note the claim and pay it.
    std::filesystem::remove_all(obstacle);
    player.CloudGame::Restart();
  }
  player.Frames(1);
  CHECK(player.Record().privateData.totalGems == 7);
}
