/*
 * Plays through what happens to a player's game when an account is connected, entered, refused,
 * left or lost, with one or several devices sharing a cloud fixture. Phone adds the title and
 * short steps to CloudGame; its static helpers work on the game that is running, so a second
 * device needs the first one ended or its engine stopped. Usually Reach saves a recognisable level
 * and number of coins, Login or LogOut changes the player, Play loads the game from the title, and
 * CheckGame tells whose game came out. Tests set HttpClient::trouble to lose or delay chosen
 * requests, and stop the cloud or put folders in the way of files to break off a step. The times
 * given to Frames are seconds, chosen against those delays.
 */
#include <filesystem>
#include <map>

#include "CloudGame.h"
#include "CloudSocket.h"
#include "Device.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/http/HttpClient.h"
#include "backend/http/HttpRequest.h"
#include "cloud/Store.h"
#include "cloud/Tree.h"
#include "economy/offers/IAPChest.h"
#include "economy/offers/MonthlyPassOffer.h"
#include "economy/offers/SpecialOfferManager.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/World.h"
#include "foundation/Outside.h"
#include "foundation/SaveFile.h"
#include "pilot/Pilot.h"
#include "shell/Constants.h"
#include "shell/SceneID.h"
#include "shell/title/StartGame.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WAccountWarning.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WProviderAccount.h"
#include "shell/windows/WSettings.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"

namespace {

// A phone whose player stands at the title.
struct Phone : CloudGame {
  // The helpers look for the title's controller, so the phone is brought there before a test gets
  // hold of it.
  explicit Phone(const std::string& address) : CloudGame(address) { ShowTitle(); }
  // Hides the restart of CloudGame, which goes no further than the start itself. Tests that want
  // to see what a start does before the title is shown call CloudGame::Restart by its full name.
  void Restart() {
    CloudGame::Restart();
    ShowTitle();
  }
  // The scene is loaded without its loading screen, then Title() waits for the controller, and one
  // more second lets it settle before anything is tapped.
  static void ShowTitle() {
    StartGame();
    Frames(0.1f);
    Core::Instance()->LoadScene(SceneID::TitleScene, {.withLoadingScreen = false});
    Title();
    Frames(1);
  }
  // A scene is read beside the game, and takes its time.
  static TitleSceneController& Title() {
    // Loading takes an unknown number of frames, so this waits for the controller and not for a
    // time. REQUIRE ends the test if it doesn't come, since the next line dereferences it.
    REQUIRE(Until([] { return bool(World::Find<TitleSceneController>()); }));
    return *World::Find<TitleSceneController>();
  }

  // The level goes into the public part of the save and the coins into the private one. With pairs
  // such as 30 and 900 against 3 and 5, a game put together from two players shows in CheckGame.
  static void Reach(int level, int coins) {
    PlayerData& player = SaveManager::playerData();
    player.publicData.currentLevelPlayed = level;
    player.privateData.totalCoins = coins;
    SaveManager::SaveGame();
    Frames(0.1f);
  }
  // Looks at the game in memory only. Tests that also care about the cloud compare
  // CloudGame::Remote() with CloudGame::Local(), and those that care about the disk restart first.
  static void CheckGame(int level, int coins) {
    CHECK(SaveManager::publicData().currentLevelPlayed == level);
    CHECK(SaveManager::privateData().totalCoins == coins);
  }

  static WSettings& Settings() { return *Windows().ShowWindow("AllScene/WSettings")->Get<WSettings>(); }
  // Whoever has played here is asked whether this game may go.
  static void Login(const char* account, const char* answer = "pos", AuthType provider = AuthType::Google) {
    // With "pos" this device's game goes and the account's comes; with "neg" the guest keeps the
    // own game and stays a guest. An answer is given only if the question appears.
    Settings().LoginOrLinkAccount(provider);
    Choose(account);
    Frames(1);
    WInfo* info = World::Find<WInfo>();
    // No window, or one without a second button, means that nothing was asked. A plain message
    // stays open here, so that the test can read it with Told().
    if (!info || !info->negativeButton->object->IsActive()) return;
    Input::FeedKey(Input::Key::Escape, true);  // is no answer
    Input::FeedKey(Input::Key::Escape, false);
    Frames(1);
    // The same window must still be there after Escape, neither closed nor replaced by another
    // one, or the answer would go to the wrong question.
    REQUIRE(World::Find<WInfo>() == info);
    info->OnButtonClick(answer);
    Frames(1);
  }
  // The half second lets the list of accounts open. Its buttons are found by the account's name,
  // so the name must be one that the window offers.
  static void Choose(const char* account) {
    Frames(0.5f);
    World::FindByName(account)->Get<Button>()->Click();
    Frames(1);
  }
  static void LogOut() {
    Settings().LogOut();
    Frames(2);
  }
  // Who has to choose between two games goes on with this device's, or the other.
  static void Play(const char* game = "") {
    // Closes whatever is still open, so that a WInfo found after loading can only come from the
    // loading itself.
    Told();
    Title().StartRoutine(Title().LoadData({}));
    Frames(1);
    // Checks both ways: without an argument a question is a failure, with one its absence is. Here
    // "neg" goes on with this device's game and "pos" with the one from the cloud.
    CHECK(bool(World::Find<WInfo>()) == bool(*game));
    if (!*game) return;
    World::Find<WInfo>()->OnButtonClick(game);
    Frames(2);
  }
  // Reads the information that is shown, and closes it.
  static std::string Told() {
    // Gives an empty text when no information is shown, which tests use to check that nothing was
    // said. The text is copied before the windows are closed, because it belongs to one of them.
    const WInfo* window = World::Find<WInfo>();
    const std::string told = window ? window->txtMessage->text : "";
    Windows().CloseAllWindow();
    Frames(0.1f);
    return told;
  }
};

}  // namespace

TEST_CASE("On a second phone the account brings its game along, also when it couldn't be read at first") {
  CloudFixture cloud;
  {
    Phone first(cloud.address);
    Phone::Reach(30, 900);
    Phone::Login("Mira");
    CHECK(Phone::Told().empty());
  }
  Phone second(cloud.address);
  Phone::Reach(3, 5);
  *HttpClient::trouble = [](const HttpRequest& request) {
    // Only reads below /users/ get lost. The sign-in itself still gets its answer, so the account
    // is known but its game isn't, and the phone has to fall back to the guest.
    return HttpClient::Trouble{.isLost =
                                   request.method == "GET" && request.address.find("/users/") != std::string::npos};
  };
  Phone::Login("Mira");
  CHECK(Phone::Told() == "The data couldn't be fetched.");
  CHECK(BackendManager::Instance()->Auth->IsAnonymous());

  // The guest plays on, and buys something.
  Phone::Reach(4, 6);
  *HttpClient::trouble = nullptr;
  // A purchase made after the failed sign-in must belong to the guest. The gems are counted once
  // it has gone through, and compared after a restart and a load.
  Device::BuyGems();
  Game::Frames(0.5f);
  const int gems = SaveManager::privateData().totalGems;
  second.Restart();
  Phone::Play();
  Phone::CheckGame(4, 6);
  CHECK(SaveManager::privateData().totalGems == gems);
  CHECK(SaveManager::privateData().purchasedIAPs.size() == 1);
  CHECK(CloudGame::Remote() == CloudGame::Local());

  // First the refusal, then the consent, on the same account: saying no must leave the guest's 4
  // and 6 alone, and must not stand in the way of entering later.
  Phone::Login("Mira", "neg");
  CHECK(BackendManager::Instance()->Auth->IsAnonymous());
  Phone::CheckGame(4, 6);
  Phone::Login("Mira");
  Phone::CheckGame(30, 900);
  CHECK(CloudGame::Remote() == CloudGame::Local());
  // Shows that the account's game was written to the disk, and wasn't just put into memory.
  second.Restart();
  Phone::CheckGame(30, 900);
}

TEST_CASE("Logging out costs nothing: the game waits in the account, or stays where it is") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  const std::string mira = BackendManager::User()->UserId;
  // One setting lives in the save and the other in the preferences. Both belong to the device, so
  // they have to outlast a log-out that replaces the rest of the save.
  SaveManager::playerData().muteMusic = true;
  Preferences::SetText(Constants::PP_LANGUAGE, "AR");

  // Without the cloud the log-out is refused and Mira stays. What she then wins offline, level 31
  // and 950 coins, has to reach her account once the cloud is back, before the second log-out
  // takes the game off the device.
  cloud.Stop();
  Phone::LogOut();
  CHECK(Phone::Told() == "Our server can't be reached.");
  CHECK(BackendManager::User()->UserId == mira);
  Phone::Reach(31, 950);
  cloud.Restart();
  Phone::Frames(3);

  Phone::LogOut();
  CHECK(BackendManager::Instance()->Auth->IsAnonymous());
  // A new guest starts at level 0 with 55 coins. The same 55 is then read from the cloud under the
  // new user, so the guest has a record there as well.
  Phone::CheckGame(0, 55);
  CHECK(SaveManager::playerData().muteMusic);
  CHECK(Preferences::GetText(Constants::PP_LANGUAGE) == "AR");
  CHECK(CloudGame::Read("users/$uid/private/e") == 55);
  phone.Restart();
  Phone::CheckGame(0, 55);

  // Who signed in where nobody was, and hasn't played with the account yet, leaves it again with the same game.
  Phone::Reach(3, 5);
  // Going straight to Auth leaves out the settings window with its question and its loading. The
  // device is then signed in as Mira while the save is still the guest's 3 and 5.
  BackendManager::Instance()->Auth->SignOut();
  BackendManager::Instance()->Auth->SignInWithCredential(Credential{"google", "Mira"});
  Phone::Frames(0.5f);
  CHECK(BackendManager::User()->UserId == mira);
  Phone::LogOut();
  CHECK(BackendManager::Instance()->Auth->IsAnonymous());
  Phone::CheckGame(3, 5);
  CHECK(CloudGame::Remote() == CloudGame::Local());

  // Mira's 31 and 950 prove two things: the offline progress had arrived, and the guest's game was
  // never written over hers while it lay beside her session.
  Phone::Login("Mira");
  CHECK(BackendManager::User()->UserId == mira);
  Phone::CheckGame(31, 950);
}

TEST_CASE("Who logs out hears in the end that nothing is written, whatever else the game asks meanwhile") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  *HttpClient::trouble = [](const HttpRequest& request) {
    // Writes by PATCH are held back for 1000 seconds, far longer than the test runs, while other
    // requests are answered at once. The coins changed next therefore stay unwritten.
    return HttpClient::Trouble{.delay = request.method == "PATCH" ? 1000.f : 0};
  };
  SaveManager::privateData().totalCoins = 901;
  SaveManager::SaveGame();
  Phone::Settings().LogOut();
  // Fifteen rounds of 4 seconds make a minute in which other requests keep succeeding. Their
  // answers must not count as progress of the write, or the player would wait for the log-out
  // without end.
  for (int i = 0; i < 15; ++i) {
    CloudGame::Read("content");
    Game::Frames(4);
  }
  CHECK(Phone::Told() == "The server doesn't answer.");
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
}

TEST_CASE("A sign-in or a log-out that breaks off at any moment mixes no games") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  // The cloud hears no more of it than if the game had ended then.
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.address.ends_with("/signout")};
  };
  // All that the disk went through.
  std::map<std::string, Folder> moments;
  // Looks at the disk every 0.02 seconds, about a hundred times in 2 seconds. The contents of the
  // save and the session together are the key, so the folder is copied once for each different
  // state. A missing file counts as empty text, which makes its deletion a state of its own.
  const auto watch = [&](float seconds) {
    for (; seconds > 0; seconds -= 0.02f) {
      SaveFile::Finish();  // nothing changes while it's copied
      const auto file = [&](const char* name) { return Files::Read(phone.folder.path + name).value_or(""); };
      const std::string now = file("/playerData.sav") + file("/cloud.session");
      if (!moments.contains(now))
        std::filesystem::copy(phone.folder.path, moments[now].path, std::filesystem::copy_options::recursive);
      Game::Frames(0.02f);
    }
  };
  // Starts the game from each copied state, as if it had ended at that moment, and taps Play. The
  // engine is stopped first, because every round starts it on another folder.
  const auto check = [&](int guestLevel) {
    Engine::Stop();
    // At least two states must have been seen. With one, the watched step would have changed
    // nothing on the disk and the checks below would prove little.
    CHECK(moments.size() > 1);
    for (const auto& [files, folder] : moments) {
      Engine::Start({.dataFolder = folder.path});
      phone.Begin();
      Phone::ShowTitle();
      // The session decides whose game is expected. A start that is signed in must end with Mira's
      // 30, a guest's with guestLevel; anything else is a mix of the two.
      const bool isMira = !BackendManager::Instance()->Auth->IsAnonymous();
      Phone::Title().OnButtonClicked("play");
      Game::Frames(3);
      if (auto* question = World::Find<WChangeName>()) {  // the newcomer's save is there, and the session still Mira's
        question->nameInput->SetValue("Mira");
        question->OnButtonClick("ok");
        Game::Frames(3);
      }
      CHECK(SaveManager::publicData().currentLevelPlayed == (isMira ? 30 : guestLevel));
      Engine::Stop();
    }
    // The next step is watched from a clean record, and the phone goes on from its own folder,
    // which the trials on the copies haven't touched.
    moments.clear();
    Engine::Start({.dataFolder = phone.folder.path});
    phone.Begin();
    Phone::ShowTitle();
  };
  Phone::Settings().LogOut();
  watch(2);
  check(0);
  Phone::Reach(5, 10);
  // Done step by step and not with Login, which lets a second pass after the answer. That second
  // holds the very changes that watch has to see.
  Phone::Settings().LoginOrLinkAccount(AuthType::Google);
  Phone::Choose("Mira");
  World::Find<WInfo>()->OnButtonClick("pos");
  watch(2);
  check(5);
}

TEST_CASE("What ran for one player doesn't run on for the next") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(40, 900);
  Phone::Login("Mira");
  SaveManager::privateData().taskData->totalTaskPoint = 50;
  // All three are fetched once and used again after the log-out, so the same objects that served
  // Mira have to forget her.
  IAPChest& chest = IAPChest::Instance();
  MonthlyPassOffer& pass = MonthlyPassOffer::Instance();
  SpecialOfferManager& offers = SpecialOffers();
  CHECK(chest.ActivateAvailableOfferForButtonID());
  pass.CheckForOfferToActivate();
  CHECK(pass.IsActive());

  Phone::LogOut();
  CHECK_FALSE(chest.ActivateAvailableOfferForButtonID());
  CHECK_FALSE(chest.HasActiveOffer());
  CHECK_FALSE(pass.IsActive());
  // Ends the test if the new player has no task data, because the next line reads through it. It
  // must be there and start from 0, not be missing.
  REQUIRE(SaveManager::privateData().taskData);
  CHECK(SaveManager::privateData().taskData->totalTaskPoint == 0);

  // Now the other way round: the guest at level 28 gets a special offer running, and it must not
  // go on for Mira, whose 50 task points come back with her game.
  Phone::Reach(28, 900);
  CHECK(offers.ActivateAvailableOfferForButtonID());
  Phone::Login("Mira");
  CHECK(SaveManager::privateData().taskData->totalTaskPoint == 50);
  CHECK(offers.currentActiveOffer == nullptr);
}

TEST_CASE("A sign-in that takes too long is given up, and its late answer changes nothing") {
  CloudFixture cloud;
  {
    Phone first(cloud.address);
    Phone::Reach(30, 900);
    Phone::Login("Mira");
  }
  Phone second(cloud.address);
  Phone::Reach(3, 5);
  Phone::Settings().LoginOrLinkAccount(AuthType::Google);
  // The time for choosing doesn't count. After 25 seconds in front of the open list the sign-in
  // must still get its full time.
  Game::Frames(25);  // the player thinks about it
  const auto isSlow = [](const HttpRequest& request) {
    return HttpClient::Trouble{.delay = request.address.ends_with("/signin") ? 12.f : 0.f};
  };
  *HttpClient::trouble = isSlow;
  Phone::Choose("Mira");
  Game::Frames(10);
  CHECK(World::Find<WInfo>());
  CHECK(Phone::Told() == "The server doesn't answer.");
  *HttpClient::trouble = nullptr;
  // Carries the clock to about 21 seconds after the click, well past the late answer at 12. The
  // player must still be the guest with 3 and 5.
  Game::Frames(10);
  CHECK(BackendManager::Instance()->Auth->IsAnonymous());
  Phone::Play();
  Phone::CheckGame(3, 5);

  // Nor for whoever tries again at once, and now thinks of another account.
  WSettings& settings = Phone::Settings();
  settings.LoginOrLinkAccount(AuthType::Google);
  *HttpClient::trouble = isSlow;
  Phone::Choose("Mira");
  Game::Frames(10);
  REQUIRE(World::Find<WInfo>());
  World::Find<WInfo>()->OnButtonClick("pos");
  Game::Frames(1);
  // The list is opened again about 12 seconds after the click, just when the first answer is due.
  // The 10 seconds that follow cover its arrival: it must neither close the list, nor show a
  // message, nor sign anybody in.
  settings.LoginOrLinkAccount(AuthType::Google);
  Game::Frames(10);
  CHECK(World::Find<WProviderAccount>());
  CHECK(Phone::Told().empty());
  CHECK(BackendManager::Instance()->Auth->IsAnonymous());
}

TEST_CASE("A late yes to connecting an account counts: it's shown, and the promised gift comes") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(12, 5);
  SaveManager::privateData().onboardingCheck.push_back(Constants::COMPLETE_ONBOARDING);
  // Static, because it's shared by the copies of the handler, which takes the two bools by value.
  // It remembers that the request to connect has been made.
  static RunState<bool> isLinked;
  bool losesAnswer = false, losesAll = false;
  // The test runs once for each of these cases, from the start. This one changes nothing, so both
  // bools stay false and answers are merely 5 seconds late.
  SUBCASE("each answer takes its time") {}
  SUBCASE("its answer is lost") { losesAnswer = true; }
  SUBCASE("the next ones, too, until the next start") { losesAnswer = losesAll = true; }
  *HttpClient::trouble = [=](const HttpRequest& request) {
    const bool isLink = request.address.ends_with("/link");
    // Read before isLinked is set below, so the first request to connect is judged by losesAnswer
    // alone. With losesAll, the requests after it lose their answers too. The cloud still carries
    // out what was asked; just its reply is missing.
    const bool isLost = (isLink && losesAnswer) || (*isLinked && losesAll);
    *isLinked |= isLink;
    return HttpClient::Trouble{.delay = 5, .answerIsLost = isLost};
  };
  Phone::Settings().LoginOrLinkAccount(AuthType::Facebook);
  Phone::Choose("Mira");
  Game::Frames(25);
  *HttpClient::trouble = nullptr;
  Game::Frames(30);
  // Here the running game had no chance to learn of the connection, so the next start has to find
  // out.
  if (losesAll) phone.Restart();
  Phone::Told();
  CHECK(BackendManager::Instance()->Auth->IsUserLinkedTo(AuthType::Facebook));
  const WSettings& settings = Phone::Settings();
  Game::Frames(1);
  CHECK(settings.socialButton->object->GetBelow<Text>(true)->text == "Log out");
  const std::string mails = CloudGame::Read("users/$uid/social/g").dump();
  CHECK(mails.find("40 gem") != mails.npos);
  // The first and the last place of the text are the same, so the gift was sent exactly once,
  // although the request may have been repeated.
  CHECK(mails.find("40 gem") == mails.rfind("40 gem"));
}

TEST_CASE("The gift for connecting an account comes also when the game ends before it's saved") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(12, 5);
  SaveFile::Finish();
  // A folder with something in it stands where the save would write its next file. It can't be
  // replaced by a file, so saving fails until it's removed.
  const std::string obstacle = phone.folder.path + "/playerData.sav.next.new";
  std::filesystem::create_directories(obstacle + "/in the way");
  *HttpClient::trouble = [](const HttpRequest& request) {
    // The cloud doesn't get the changes either. Once the engine stops, neither the disk nor the
    // cloud has been told of the gift, and only the connected account can lead to it.
    return HttpClient::Trouble{.isLost = request.method == "PATCH"};
  };
  Phone::Login("Mira", "", AuthType::Facebook);
  REQUIRE(BackendManager::Instance()->Auth->IsUserLinkedTo(AuthType::Facebook));
  Engine::Stop();
  std::filesystem::remove_all(obstacle);
  // The first start has to make up for the gift, and the second must not give it again.
  for (int start = 0; start < 2; ++start) {
    phone.CloudGame::Restart();
    Game::Frames(1);
    CHECK(SaveManager::publicData().socialId == "Mira");
    const std::string mails = CloudGame::Read("users/$uid/social/g").dump();
    CHECK(mails.find("40 gem") != mails.npos);
    CHECK(mails.find("40 gem") == mails.rfind("40 gem"));
  }
}

TEST_CASE("Who keeps the own game is no less a guest: nothing of that account is remembered") {
  for (const AuthType provider : {AuthType::Facebook, AuthType::Apple}) {
    CAPTURE(static_cast<int>(provider));
    CloudFixture cloud;
    {
      Phone first(cloud.address);
      Phone::Reach(30, 900);
      Phone::Login("Mira", "", provider);
    }
    Phone phone(cloud.address);
    // Who has paid has a game, too.
    const bool hasWon = provider == AuthType::Facebook;
    if (hasWon)
      Phone::Reach(3, 5);
    else
      Device::BuyGems();
    Phone::Login("Mira", "neg", provider);
    // Restarts without going to the title, to see that the start itself doesn't ask for the
    // account that was just refused.
    phone.CloudGame::Restart();
    CHECK_FALSE(World::Find<WProviderAccount>());
    Phone::ShowTitle();
    Phone::Play();
    CHECK(BackendManager::Instance()->Auth->IsAnonymous());
    CHECK(SaveManager::publicData().socialId.empty());
    CHECK(SaveManager::publicData().currentLevelPlayed == (hasWon ? 3 : 0));
    CHECK(SaveManager::privateData().purchasedIAPs.empty() == hasWon);
    // Another account can be chosen.
    Phone::Settings().LoginOrLinkAccount(provider);
    Game::Frames(0.5f);
    CHECK(World::Find<WProviderAccount>());
  }
}

TEST_CASE("Before a guest's game goes, the question names what was bought in it, but for what goes along") {
  CloudFixture cloud;
  for (const bool isFirst : {true, false}) {
    // The first round finds an unused account, which simply takes over the guest's game, so
    // nothing is lost or named. In the second a new phone meets the account that already has a
    // game, and the question lists the loss.
    Phone phone(cloud.address);
    Device::BuyGems();
    SaveManager::privateData().purchasedIAPs.push_back({"xs_bundle", Clock::UtcNow()});
    // Puts this purchase among those not consumed yet. Two were bought, but the message must end
    // after a single item, so what is still to be consumed isn't counted as lost.
    SaveManager::privateData().unconsumedIAP.push_back("xs_bundle");
    Phone::Settings().LoginOrLinkAccount(AuthType::Google);
    Phone::Choose("Mira");
    const std::string told = Phone::Told();
    CHECK(told.ends_with("You also lose: a pouch of gems") != isFirst);
  }
}

TEST_CASE("Who has lost the session and chooses somebody else's account is asked before the own game goes") {
  CloudFixture cloud;
  for (const char* name : {"Theo", "Mira"}) {
    Phone phone(cloud.address);
    Phone::Reach(30, 900);
    Phone::Login(name, "", AuthType::Apple);
    // Theo's round is just there to give his account a game. The comparison needs a std::string,
    // since two char pointers would be compared by address.
    if (name != std::string("Mira")) continue;
    // With an unreadable session the next start doesn't know Mira any more and offers the accounts
    // by itself, which is why Choose follows without opening the settings.
    Files::Write(phone.folder.path + "/cloud.session", "damaged");
    phone.CloudGame::Restart();
    Phone::Choose("Theo");
    REQUIRE(World::Find<WInfo>());
    World::Find<WInfo>()->OnButtonClick("neg");
    Game::Frames(1);
    CHECK(BackendManager::Instance()->Auth->IsAnonymous());
  }
}

TEST_CASE("Who has lost both the save and the session signs in again with the account's record, or not at all") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(30, 900);
  Phone::Login("Mira", "", AuthType::Facebook);
  Engine::Stop();
  // Save, previous save and session all go, so nothing on the device leads back to Mira. What is
  // played next belongs to a new guest.
  for (const char* file : {"/playerData.sav", "/playerData.sav.previous", "/cloud.session"})
    Files::Delete(phone.folder.path + file);
  Engine::Start({.dataFolder = phone.folder.path});
  phone.Begin();
  Phone::Reach(3, 5);
  // The failure must come first, as the second round ends signed in. When the record can't be read
  // the sign-in has to be undone, with the guest's 3 and 5 kept; when it can, the game of 30 and
  // 900 replaces them.
  for (const bool isReadable : {false, true}) {
    *HttpClient::trouble = [isReadable](const HttpRequest& request) {
      return HttpClient::Trouble{.isLost =
                                     !isReadable && request.method == "GET" && request.address.ends_with(".json")};
    };
    Windows().ShowWindow("AllScene/WAccountWarning")->Get<WAccountWarning>()->OnButtonClick("login");
    Game::Frames(2);
    if (isReadable) World::Find<WInfo>()->OnButtonClick("pos");
    Game::Frames(1);
    CHECK(BackendManager::IsAuthLoggedIn() == isReadable);
    isReadable ? Phone::CheckGame(30, 900) : Phone::CheckGame(3, 5);
    Windows().CloseAllWindow();
    Game::Frames(1);
  }
}

TEST_CASE("Who logs out while the save can't be deleted leaves no game to the next player") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  // Waits for writing to end, so that no late save comes between the deletion and the folder put
  // in its place. That folder isn't empty and can't be deleted like a file, so the log-out has to
  // stop and leave Mira and her game together.
  SaveFile::Finish();
  const std::string previous = phone.folder.path + "/playerData.sav.previous";
  Files::Delete(previous);
  std::filesystem::create_directories(previous + "/in the way");
  Phone::LogOut();
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
  Phone::Play();
  Phone::CheckGame(30, 900);
}

TEST_CASE("Who taps Play before the cloud has said who comes by its other address is still the same player") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  SaveManager::publicData().playerName = "Robin";
  Phone::Reach(5, 10);
  const std::string guest = BackendManager::User()->UserId;
  Engine::Stop();
  // Started without Begin, so that the handler and the other address are in place before the game
  // first speaks to the cloud.
  Engine::Start({.dataFolder = phone.folder.path});
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.delay = request.address.ends_with("/known") ? 4.f : 0};
  };
  // Keeps the port, from the last colon on, and puts another host before it: the same cloud under
  // a different address.
  phone.address = "http://localhost" + cloud.address.substr(cloud.address.rfind(':'));
  phone.Begin();
  Phone::ShowTitle();
  CHECK_FALSE(BackendManager::User());
  Phone::Title().OnButtonClicked("play");
  // The answer to /known takes 4 seconds and Play is tapped before it comes. Eight seconds are
  // enough for the game to have wrongly made a new guest, if it didn't wait.
  Game::Frames(8);
  REQUIRE(BackendManager::User());
  CHECK(BackendManager::User()->UserId == guest);
}

TEST_CASE("After a log-out the next player hears what changes, also once the connection was lost") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  Phone::Play();
  Phone::LogOut();
  BackendDbManager& database = *BackendManager::Instance()->DB;
  const std::string node = "users/" + BackendManager::User()->UserId + "/private/e";
  // Static, so that the callback needs no reference into the test, which it may outlive.
  static RunState<std::string> heard;
  database.Listen(node, {BackendManager::Instance(), [](Snapshot coins) { *heard = coins.json; }});
  // Breaks the connection after the listener was set. The 77 written afterwards only arrives if
  // the game connects again and takes the new player's listener along.
  cloud.Restart();
  Game::Frames(3);
  database.Set(node, "77", {});
  CHECK(Game::Until([] { return *heard == "77"; }));
}

TEST_CASE("Whoever doesn't enter an account after all takes no place there from its devices") {
  CloudFixture cloud;
  Phone phone(cloud.address);
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  Engine::Stop();
  {
    Phone guest(cloud.address);
    Phone::Reach(3, 5);
    bool isSlow = false, isLeftOpen = false;
    SUBCASE("who chooses the own game") {}
    SUBCASE("whose sign-in takes too long") { isSlow = true; }
    SUBCASE("who leaves the question open") { isLeftOpen = true; }
    // Repeated a dozen times, so that places taken by the tries would add up and cost the owner's
    // phone its own.
    for (int times = 0; times < 12; ++times) {
      *HttpClient::trouble = [isSlow](const HttpRequest& request) {
        return HttpClient::Trouble{.delay = isSlow && request.address.ends_with("/signin") ? 12.f : 0};
      };
      if (isLeftOpen) {
        Phone::Settings().LoginOrLinkAccount(AuthType::Google);
        Phone::Choose("Mira");
      } else {
        Phone::Login("Mira", "neg");
      }
      // Together with the time in Login this passes the 12 seconds of delay, so each late sign-in
      // is answered before the next try begins.
      if (isSlow) Game::Frames(13);
      // Something is told in two of the three cases: the message that the sign-in took too long,
      // or the question left open, which Told closes without an answer.
      CHECK(Phone::Told().empty() == !(isSlow || isLeftOpen));
    }
    *HttpClient::trouble = nullptr;
  }
  Engine::Start({.dataFolder = phone.folder.path});
  phone.Begin();
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
  // Without its token the phone has to rely on its session for the next read. That it then gets
  // the 30 and is still signed in shows that its place was kept.
  BackendManager::Instance()->Auth->Client()->DropToken();
  CHECK(CloudGame::Read("users/$uid/public/b") == 30);
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
}

TEST_CASE("Who signs in while the disk is full is still signed in at the next start") {
  CloudFixture cloud;
  {
    Phone first(cloud.address);
    Phone::Reach(30, 900);
    Phone::Login("Mira");
  }
  Phone second(cloud.address);
  SaveFile::Finish();
  const std::string obstacle = second.folder.path + "/playerData.sav.next.new";
  std::filesystem::create_directories(obstacle + "/in the way");
  Phone::Login("Mira");
  // The way is cleared only after the sign-in, so its first save has failed. Ten seconds let the
  // game save again, and the restart reads what was written then.
  std::filesystem::remove_all(obstacle);
  Game::Frames(10);
  second.Restart();
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
  Phone::CheckGame(30, 900);
}

TEST_CASE("What changed offline on one device never goes over what another has won meanwhile") {
  CloudFixture cloud;
  CloudGame tablet(cloud.address);
  Phone::ShowTitle();
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  // The order matters: the cloud goes first, the game plays and ends, and only then does the cloud
  // return. Otherwise the change would be sent at once and there would be nothing to decide later.
  const auto playOffline = [&](int level, int coins) {
    cloud.Stop();
    Phone::Frames(1);
    Phone::Reach(level, coins);
    Engine::Stop();
    cloud.Restart();
  };
  const auto playOnPhone = [&](int level, int coins) {
    Phone phone(cloud.address);
    Phone::Login("Mira");
    Phone::Reach(level, coins);
  };
  // Nobody is asked about what is the same, nor twice.
  for (const bool goesOnHere : {true, false}) {
    CAPTURE(goesOnHere);
    // The level differs between the rounds, so the second makes a new conflict. First the tablet
    // has 32 against 50 and keeps 32; then it has 34 against 50 and takes 50.
    const int level = goesOnHere ? 32 : 34;
    playOffline(level, 1);
    playOnPhone(50, 2);
    Engine::Start({.dataFolder = tablet.folder.path});
    tablet.Begin();
    Phone::ShowTitle();
    CHECK(CloudGame::Read("users/$uid/public/b") == 50);
    Phone::Play(goesOnHere ? "neg" : "pos");
    // The second visit comes after a Play without an argument, which fails if the question is
    // asked again. Once decided, no write may be held back and both sides must agree.
    for (int visits = 0; visits < 2; ++visits) {
      goesOnHere ? Phone::CheckGame(level, 1) : Phone::CheckGame(50, 2);
      CHECK(HeldWrites::IsEmpty());
      CHECK(CloudGame::Remote() == CloudGame::Local());
      Phone::Play();
    }
  }
}

TEST_CASE("Whoever plays on elsewhere meets the newer game when coming back, not the older one") {
  CloudFixture cloud;
  CloudGame phone(cloud.address);
  Phone::ShowTitle();
  SaveManager::privateData().dialogueShowed.assign(200, true);
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  Phone::Play();
  const std::string node = "users/" + BackendManager::User()->UserId + "/";
  // Checks with REQUIRE that the player really stands in the DecorScene. A later change to the
  // title then can only come from the news of the other device.
  const auto goHome = [] {
    Phone::Play();
    Core::Instance()->LoadScene(SceneID::DecorScene);
    Game::Frames(6);
    REQUIRE(Scenes::ActiveIndex() == SceneID::DecorScene);
  };
  // What another device writes, of which this one hears by the cloud, or not at all.
  const auto playElsewhere = [&](int level, int coins, bool isHeard) {
    // A second ahead of the clock, so this write counts as newer than what the phone has just
    // saved.
    const std::int64_t now = Clock::UtcNow().UnixMilliseconds() + 1000;
    const Tree::Values values{{node + "public/b", level}, {node + "private/e", coins}, {node + "private/ai", now}};
    if (!isHeard) {
      std::string error;
      // Opens the cloud's own store and writes past its server, so no connected game is told. This
      // also works while the cloud is stopped.
      const auto store = Store::Open(cloud.place, error);
      return Tree(*store, cloud.now).Write(values, now);
    }
    BackendDbManager::Texts texts;
    for (const auto& [path, value] : values) texts[path] = value.dump();
    BackendManager::Instance()->DB->UpdateDirectly(texts, {});
  };
  // The write of a device that is behind. If its single coin turned up in the cloud, it would have
  // gone over what was won elsewhere.
  const auto spend = [] {
    SaveManager::privateData().totalCoins = 1;
    SaveManager::SaveGame();
  };
  // The cloud must have kept the newer coins, the game must have gone to the title unasked, and
  // Play must load the newer game without a question. Nothing may be left waiting to be written.
  const auto checkNewer = [](int level, int coins) {
    Game::Frames(6);
    CHECK(CloudGame::Read("users/$uid/private/e") == coins);
    CHECK(Scenes::ActiveIndex() == SceneID::TitleScene);
    Phone::Play();
    Phone::CheckGame(level, coins);
    CHECK(HeldWrites::IsEmpty());
  };

  goHome();
  // Makes one talk of its own and marks it as not shown, while the others were marked as shown
  // above. This gives the test a talk that is sure to be running when the news comes.
  DialogueData::Instance().Rows = {{.Mode = "Dialog", .Text = "Tea?"}};
  DialogueEventData::Instance().Rows = {{0, "Test", {}, 1, 1}};
  SaveManager::privateData().dialogueShowed[0] = false;
  DialogueManager& dialogues = Dialogues();
  REQUIRE(dialogues.CheckForAvailableTutorial(false));
  playElsewhere(30, 40, true);  // the phone lies open on the table
  Game::Frames(3);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);  // until the talk has ended
  dialogues.EndDialogue();
  spend();
  checkNewer(30, 40);

  goHome();
  // While the game is paused the other device writes unheard. After coming back the phone must
  // find out before its own spending counts.
  Engine::Pause(true);
  playElsewhere(31, 50, false);
  Engine::Pause(false);
  spend();
  checkNewer(31, 50);

  goHome();
  // The tenth of a second lets the game go on without the cloud before it spends. Both devices
  // then have changes, and the phone must give way to 32 and 60 when the cloud returns.
  cloud.Stop();
  Game::Frames(0.1f);
  spend();
  playElsewhere(32, 60, false);
  cloud.Restart();
  checkNewer(32, 60);

  // Who is further keeps the game, and isn't disturbed.
  goHome();
  cloud.Stop();
  Game::Frames(0.1f);
  // Here this phone has level 40 against 33 elsewhere, so the later stamp of the other device
  // doesn't decide. The phone stays where it is and its game goes to the cloud.
  Phone::Reach(40, 70);
  playElsewhere(33, 80, false);
  cloud.Restart();
  Game::Frames(6);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
  Phone::CheckGame(40, 70);
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("Who has gone on elsewhere in the middle of a level begins anew at the title") {
  CloudFixture cloud([] { return DateTime(2026, 3, 2, 9).UnixMilliseconds(); });
  const Folder folder;
  Pilot pilot(folder.path, folder.path);
  Setup::Set("cloud.address", cloud.address);
  Setup::Set("home.only", "left level");
  pilot.PlayGame();
  pilot.See("Tap");
  Phone::Login("Mira");
  Phone::Told();
  const PublicData& player = SaveManager::publicData();
  CHECK(CloudGame::Read("users/$uid/public/o") == player.profileFaceName);
  AssetBundleManager::Instance()->checkAdditionalDataInInit = true;  // no offer of more rooms
  pilot.Tap("Background");
  pilot.ReachLevel(31);
  CHECK(CloudGame::Read("users/$uid/public/i") == player.country);
  pilot.Tap("Play");
  pilot.Tap("WHeadStartBooster/Play");
  pilot.Tap("Goal Preview/Touch");
  pilot.PlayLevel("1");
  // The stamp grows with each call, so every win is newer than the one before. The level given is
  // the last one played, hence 40 leads to "Level 41" on the button.
  const auto winElsewhere = [](const char* levels, const char* now) {
    const std::string node = "users/" + BackendManager::User()->UserId + "/";
    BackendManager::Instance()->DB->UpdateDirectly({{node + "public/b", levels}, {node + "private/ai", now}}, {});
  };
  const auto goOn = [&pilot](const char* level) {
    pilot.See("Message", "You played on another device meanwhile. Tap to go on from there.");
    pilot.Tap("Positive");
    pilot.Tap("Background");
    pilot.See("Play", level);
  };
  winElsewhere("40", "9000000000000");
  goOn("Level 41");

  // On the way into a level nothing takes taps.
  pilot.Tap("Play");
  pilot.Tap("WHeadStartBooster/Play");
  winElsewhere("50", "9000000100000");
  goOn("Level 51");

  // Whoever then plays on alone has left no level.
  pilot.Tap("Play");
  pilot.Tap("WHeadStartBooster/Play");
  pilot.PlayLevel("1");
  winElsewhere("60", "9000000200000");
  pilot.See("Message", "You played on another device meanwhile. Tap to go on from there.");
  // The cloud goes away between the message and the tap, so the 60 can't be fetched. The player
  // goes on with the 50 from before, and no further message may be waiting about a level left
  // behind.
  cloud.Stop();
  pilot.Tap("Positive");
  pilot.Tap("Background");
  pilot.See("Play", "Level 51");
  pilot.Wait(3);
  CHECK_FALSE(World::Find<WInfo>());
  CHECK(World::Faults() == 0);
}

TEST_CASE("A refill clock that is far ahead leads to the title once in a run, which asks for the account's record") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Phone::ShowTitle();
  Phone::Reach(30, 900);
  Phone::Login("Mira");
  PrivateData& player = SaveManager::privateData();
  player.lastTimeLivesChanged = Clock::UtcNow().AddMinutes(60);
  player.dialogueShowed.assign(player.dialogueShowed.size(), true);  // nobody holds the player up at home
  // The value is where the player is expected to end up, not what is loaded; DecorScene is loaded
  // both times. The first try is sent to the title, the second must be let through although the
  // clock is still ahead.
  for (const int scene : {SceneID::TitleScene, SceneID::DecorScene}) {
    Core::Instance()->LoadScene(SceneID::DecorScene);
    Game::Frames(6);
    CHECK(Scenes::ActiveIndex() == scene);
    if (scene == SceneID::DecorScene) break;
    CHECK(*SaveManager::forceLoadServerData);
    Phone::Play();
    // Loading at the title has used up the wish for the cloud's record, so later loads don't ask
    // for it again.
    CHECK_FALSE(*SaveManager::forceLoadServerData);
    Phone::CheckGame(30, 900);
  }
}

TEST_CASE(
    "Who has lost the save, or has an old one, gets the game back from the cloud, also without an account of a "
    "provider") {
  for (const bool hasOldSave : {false, true}) {
    CAPTURE(hasOldSave);
    CloudFixture cloud;
    CloudGame game(cloud.address);
    Phone::ShowTitle();
    SaveManager::publicData().playerName = "Robin";
    Phone::Reach(5, 10);
    SaveFile::Finish();
    // The older save, with 5 and 10, is kept as bytes before the player goes on to 30 and 900.
    // Putting it back later makes a save that is readable but behind the cloud.
    const std::string save = game.folder.path + "/playerData.sav", old = Files::Read(save).value_or("");
    Phone::Reach(30, 900);
    Engine::Stop();
    // The session stays this time. It's what leads a guest without any provider back to the own
    // record.
    for (const char* end : {"", ".previous"}) Files::Delete(save + end);
    if (hasOldSave) Files::Write(save, old);
    Engine::Start({.dataFolder = game.folder.path});
    game.Begin();
    Phone::ShowTitle();
    SaveManager::publicData().playerName = "Robin";
    Phone::Title().OnButtonClicked("play");
    Game::Frames(3);
    Phone::CheckGame(30, 900);
  }
}

TEST_CASE("In a cloud that others reach, a name alone opens no account") {
  CloudFixture cloud({}, true);
  const auto login = [](const char* password) {
    Phone::Settings().LoginOrLinkAccount(AuthType::Google);
    Phone::Frames(0.5f);
    // Filled in before Choose clicks the name, since that click already sends the form.
    World::Find<WProviderAccount>()->password->SetValue(password);
    Phone::Choose("Mira");
    Phone::Frames(1);
  };
  {
    Phone phone(cloud.address);
    Phone::Reach(30, 900);
    login("");
    const WProviderAccount* window = World::Find<WProviderAccount>();
    REQUIRE(window);  // it says what it needs, and has the name already
    // Returns the text right after the click, with no frames between: these mistakes are found by
    // the window itself, without asking the cloud.
    const auto signIn = [window](const char* name, const char* password) {
      window->name->SetValue(name);
      window->password->SetValue(password);
      window->object->FindBelow("Sign In")->Get<Button>()->Click();
      return window->info->text;
    };
    CHECK(window->info->text == "Type a password of 8 letters or more.");
    CHECK(window->name->Value() == "Mira");
    CHECK(signIn("a/b", "open sesame") == "Type a name of 2 letters or more, without a slash.");
    CHECK(window->name->Value() == "a/b");
    CHECK(signIn("Mira", "short") == "Type a password of 8 letters or more.");
    // By keys alone, and faster than the frames.
    signIn("", "");
    // Four inputs in a row without a frame between them. They only work if they are handled in
    // order: Tab must have moved to the password before the second text comes, and Return must
    // find both fields filled.
    Input::FeedText("Mira");
    Input::FeedKey(Input::Key::Tab, true);
    Input::FeedText("open sesame");
    Input::FeedKey(Input::Key::Return, true);
    Phone::Frames(1);
    CHECK(!BackendManager::Instance()->Auth->IsAnonymous());
  }
  Phone other(cloud.address);
  login("wrong word");
  CHECK(BackendManager::Instance()->Auth->IsAnonymous());
  // Who has read that is asked once more, for the password only.
  World::Find<WInfo>()->OnButtonClick("pos");
  Phone::Frames(1);
  REQUIRE(World::Find<WProviderAccount>());
  CHECK(World::Find<WProviderAccount>()->name->Value() == "Mira");
  // Goes straight into the password, without a click or Tab, so the window must have put the
  // cursor there, as the name is already known.
  Input::FeedText("open sesame");
  Input::FeedKey(Input::Key::Return, true);
  Phone::Frames(1);
  Phone::Play();
  Phone::CheckGame(30, 900);
}

TEST_CASE("Names of one's own are spelt alike, however they are typed") {
  for (const auto& [typed, spelt] :
       std::vector<std::pair<const char*, const char*>>{{"anna", "Anna"},
                                                        {" BEN ", "Ben"},
                                                        {"ZO\u00cb", "Zo\u00eb"},
                                                        {"\u00f6mer", "\u00d6mer"},
                                                        {"\u307f\u3089", "\u307f\u3089"},
                                                        {"ben  2", "Ben 2"},
                                                        {"ANNA-lena o'hara", "Anna-Lena O'hara"},
                                                        {"a", ""},
                                                        {"  ", ""},
                                                        {"a/b", ""}}) {
    // Outer spaces go, inner ones shrink to one, and each part begins with a capital, also after a
    // hyphen and beyond ASCII: "ben  2" becomes "Ben 2". Names that are too short or have a slash
    // give an empty text.
    CHECK(WProviderAccount::Spell(typed) == spelt);
    // The other two functions must agree with Spell: a name it accepts is known and has a picture,
    // and the empty text has neither.
    CHECK(WProviderAccount::Knows(spelt) == (*spelt != 0));
    CHECK((WProviderAccount::PictureOf(spelt) != nullptr) == (*spelt != 0));
  }
}

// The very first start of that phone's game is by a link.
static void StartFirst(const Phone& phone, const std::string& link) {
  // Waits for the last save and stops the engine before deleting, so that no file is written anew.
  // The link is set after the start but before Begin, which is left to the caller, who may first
  // want to arrange some trouble.
  SaveFile::Finish();
  Engine::Stop();
  for (const char* file : {"/playerData.sav", "/playerData.sav.previous", "/cloud.session"})
    Files::Delete(phone.folder.path + file);
  Engine::Start({.dataFolder = phone.folder.path});
  Setup::Set("link", link);
}

TEST_CASE("Four people find each other on one cloud, and their games again by each provider") {
  CloudFixture cloud({}, true);
  const auto connect = [](AuthType provider, const char* name, const char* password) {
    Phone::Settings().LoginOrLinkAccount(provider);
    Phone::Frames(0.5f);
    auto* window = World::Find<WProviderAccount>();
    REQUIRE(window);
    window->name->SetValue(name);
    window->password->SetValue(password);
    window->object->FindBelow("Sign In")->Get<Button>()->Click();
    Phone::Frames(2);
    return Phone::Told();
  };
  const auto isLinkedTo = [](AuthType provider) { return BackendManager::Instance()->Auth->IsUserLinkedTo(provider); };

  std::string invitation, anna, ben;
  {
    Phone phone(cloud.address);
    Phone::Reach(31, 310);
    std::string& name = SaveManager::publicData().playerName;
    // The name has a character with a meaning in HTML, to see that the invitation page shows it as
    // text.
    name = "Anna <3";
    BackendManager::UpdatePlayerData({&name});
    connect(AuthType::Facebook, "anna", "open sesame");
    REQUIRE(isLinkedTo(AuthType::Facebook));
    anna = BackendManager::User()->UserId;
    BackendManager::GenerateInvitationURI(
        {BackendManager::Instance(), [&invitation](std::string link) { invitation = link; }});
    Phone::Frames(0.5f);
  }

  // A browser reads where the link leads: who invites, and with what the game starts.
  const CloudSocket browser(cloud.port);
  // Cuts the address down to its path, from "/l/" on, and asks for it over a bare connection, so
  // that the headers can be read too.
  const auto open = [&](const std::string& address) {
    browser.Ask("GET", address.substr(address.find("/l/")));
    return browser.Read();
  };
  const std::string answer = open(invitation);
  // Ten is the length of "Location: ", so the address begins right behind it and ends at the line
  // break. The page is then fetched from there, as a browser would follow it.
  const std::size_t location = answer.find("Location: ") + 10;
  const std::string page = open(answer.substr(location, answer.find("\r\n", location) - location));
  CHECK(page.find("Anna &#60;3 has invited you") != page.npos);
  CHECK(page.find("cloud.address=http://x teams=on") != page.npos);
  // The link carries "?invitedby=" in percent encoding, followed by Anna's user id. The next check
  // also wants the closing quote right after it, so nothing else may be attached.
  const std::string link = "/l/?link=%3Finvitedby%3D" + anna;
  CHECK(page.find("link=http://x" + link + "&#39;") != page.npos);

  {
    Phone phone(cloud.address);
    StartFirst(phone, cloud.address + link);
    phone.Begin();
    Phone::ShowTitle();
    Phone::Reach(2, 5);
    connect(AuthType::Google, "BEN", "another word");
    CHECK(isLinkedTo(AuthType::Google));
    ben = BackendManager::User()->UserId;
    CHECK(CloudGame::Read("users/$uid/social/e").contains(anna));
  }
  // Both use Anna's password and her provider, but other names, and have to get accounts of their
  // own.
  for (const char* name : {"Zoe", "Mira"}) {
    Phone phone(cloud.address);
    Phone::Reach(3, 5);
    connect(AuthType::Facebook, name, "open sesame");
    CHECK(isLinkedTo(AuthType::Facebook));
    CHECK(BackendManager::User()->UserId != anna);
  }

  // Anna has deleted the game.
  for (const AuthType provider : {AuthType::Apple, AuthType::Google, AuthType::Facebook}) {
    Phone phone(cloud.address);
    CHECK(connect(provider, "Anna", "a stranger's").starts_with("This name is taken."));
    CHECK(BackendManager::Instance()->Auth->IsAnonymous());
    // A refused try must leave no trace of the provider's account on the device, or a later start
    // could take the guest for Anna.
    CHECK(BackendManager::Instance()->providerManager->SocialId().empty());
    CHECK(Preferences::GetText("apple_userid").empty());
    connect(provider, "Anna", "open sesame");
    CHECK(BackendManager::User()->UserId == anna);
    CHECK(isLinkedTo(provider));
    Phone::Play();
    Phone::CheckGame(31, 310);
    // Ben came by her link, and the friendship stands on her side as well, not just on his.
    CHECK(CloudGame::Read("users/$uid/social/e").contains(ben));
  }
}

TEST_CASE("Whose invitation got lost on the way is a friend a little later") {
  CloudFixture cloud;
  std::string anna, invitation;
  {
    Phone phone(cloud.address);
    Phone::Reach(31, 310);
    anna = BackendManager::User()->UserId;
    static RunState<std::string> link;
    BackendManager::GenerateInvitationURI([](const std::string& made) { *link = made; });
    Game::Frames(0.1f);
    invitation = *link;
  }
  struct Case {
    const char* lost;
    bool isClosed;  // soon after
  };
  for (const auto& [part, isClosed] :
       {Case{"none"}, {"/l/"}, {"UpdateFriends"}, {"/l/", true}, {"UpdateFriends", true}}) {
    CAPTURE(part);
    CAPTURE(isClosed);
    Phone phone(cloud.address);
    StartFirst(phone, invitation);
    // The handler below refers to this variable, which ends before the phone does. That's why the
    // handler is taken off at the end of each round.
    bool isLost = false;
    *HttpClient::trouble = [&](const HttpRequest& request) {
      // Only the first matching request is lost. The exchange runs just when the address matches,
      // gives false that once and true ever after, so a second try gets through.
      const bool isIt = request.address.find(part) != std::string::npos && !std::exchange(isLost, true);
      return HttpClient::Trouble{.isLost = isIt};
    };
    phone.Begin();
    Phone::ShowTitle();
    Phone::Reach(2, 5);
    if (isClosed) {
      SaveFile::Finish();
      phone.Restart();
    }
    // Without a restart the game has to try again by itself, for which it gets 70 seconds. After a
    // restart 5 are enough, as the new start must take up what was left undone.
    Phone::Frames(isClosed ? 5 : 70);
    CHECK(CloudGame::Read("users/$uid/social/e").contains(anna));
    *HttpClient::trouble = {};
  }
}
