/*
 * Checks downloading from the window a player sees down to single answers over HTTP. CloudFixture
 * serves real content from a local address and can be stopped or moved, while OddServer lets a
 * test write an answer byte by byte. Callbacks leave their results in static RunState values,
 * which lambdas without captures can reach, and the tests run frames until a result is there.
 * Restarts show which packages are found again in the cache.
 */
#include "CloudGame.h"
#include "OddServer.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/DataBundles.h"
#include "backend/bundles/StoredBundle.h"
#include "backend/http/HttpClient.h"
#include "engine/Files.h"
#include "engine/Image.h"
#include "engine/World.h"
#include "pilot/Pilot.h"
#include "shell/windows/WindowManager.h"

TEST_CASE("The download of content ends whatever fails, and who waits for it goes on") {
  struct Case {
    const char* lost;  // with what the addresses that can't be reached end
    const char* told;
  };
  const std::vector<Case> cases = {{"nothing", "The new content is ready!"},
                                   {"/StandaloneLinux", "The download didn't work."},
                                   {"/data", "The download didn't work."}};
  CloudFixture cloud;
  for (const Case& each : cases) {
    CAPTURE(each.lost);
    // A new folder for each case, so that content had in one isn't already there in the next.
    const Folder folder;
    Pilot pilot(folder.path, folder.path);
    Setup::Set("cloud.address", cloud.address);
    *HttpClient::trouble = [&each](const HttpRequest& request) {
      // "/StandaloneLinux" loses the manifest and "/data" the package itself; no address ends with
      // "nothing", so in that case everything gets through.
      return HttpClient::Trouble{.isLost = request.address.ends_with(each.lost)};
    };
    pilot.PlayGame();
    pilot.See("Tap");
    static RunState<int> ends;
    WindowManager* windows = &Windows();
    windows->ShowWindow("Decor/WDownloadBundle", Callback<>{windows, [] { ++*ends; }});
    pilot.Tap("Download");
    REQUIRE(Game::Until([] { return Windows().IsWindowCurrentlyActive("WInfo"); }));
    CHECK(World::FindByName("Black BG")->Get<Image>()->color.a > 0.6f);  // home doesn't light up in between
    pilot.See("WInfo", each.told);
    pilot.Tap("Positive");
    pilot.SeeGone("WInfo");
    // Called exactly once, after a failure as well. The count starts anew with each run of the
    // game, or it would be 3 in the last case.
    CHECK(*ends == 1);
  }
}

TEST_CASE("An answer without end is given up before it fills the memory") {
  const Game game;
  int megabytes = 0;
  {
    // Sends a header without a length and then a megabyte at a time until the guest hangs up. The
    // bound of 500 ends the test even if the guest never does.
    const OddServer server([&megabytes](int guest) {
      std::string text = "HTTP/1.1 200 OK\r\n\r\n";
      while (OddServer::Say(guest, text) && megabytes < 500) text.resize(1 << 20), ++megabytes;
    });
    static RunState<std::string> told;
    HttpClient::Instance()->Send({.address = server.address}, {[](const HttpAnswer& answer) { *told = answer.error; }});
    CHECK(Game::Until([] { return !told->empty(); }));
  }
  CHECK(megabytes < 100);
}

TEST_CASE("A package is had once, must be what the manifest says, and opens without a network") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::string> heard;
  // Without a hash the one from the manifest is used. A part of 1 marks the end, with no bundle if
  // it failed.
  const auto load = [](const char* hash) {
    heard->clear();
    AssetBundleManager& packages = *AssetBundleManager::Instance();
    const std::string wanted = hash ? hash : packages.GetAssetBundleHash("data");
    packages.DownloadBundle(AssetBundleManager::AddressOf("data"), wanted, {[](float part, const AssetBundle* bundle) {
                              if (part == 1) *heard += bundle ? bundle->name : "none";
                            }});
    Game::Frames(0.1f);
    return *heard;
  };
  const auto loadManifest = [](const std::string& address) {
    AssetBundleManager::Instance()->Init(address, {[](bool isThere) { *heard += isThere ? "there " : "not "; }});
  };
  const std::string manifest = AssetBundleManager::AddressOf(AssetBundleManager::GetPlatformName());
  loadManifest(manifest);
  // The second manifest can't be had, but the hashes of the first must remain: load(nullptr) below
  // depends on them.
  loadManifest(manifest + "/nowhere");
  Game::Frames(0.1f);
  CHECK(*heard == "there not ");
  // The package exists, but its hash isn't the one asked for, so it isn't handed out.
  CHECK(load("00112233445566778899aabbccddeeff") == "none");
  CHECK(load(nullptr) == "data");

  // Has to be asked for before the restart, since afterwards there is no cloud to give the
  // manifest.
  const std::string hash = AssetBundleManager::Instance()->GetAssetBundleHash("data");
  cloud.Stop();
  game.Restart();
  CHECK(load(hash.c_str()) == "data");
  CHECK(load("00112233445566778899aabbccddeeff") == "none");
}

TEST_CASE("While a download moves it isn't late, and it doesn't count as a new request") {
  const Game game;
  const OddServer server([](int guest) {
    OddServer::Say(guest, "HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\n");
    // Six bytes at 250 ms each take 1.5 seconds, longer than the limit of 1 second, but no single
    // pause comes near it.
    for (int left = 6; left > 0; --left) {
      std::this_thread::sleep_for(std::chrono::milliseconds(250));
      OddServer::Say(guest, "x");
    }
  });
  static RunState<std::string> came;
  HttpClient& http = *HttpClient::Instance();
  http.Send({.address = server.address, .timeOut = 1, .onProgress = {[](float) {}}},
            {[](const HttpAnswer& answer) { *came = answer.body + answer.error; }});
  float waited = 0;
  while (came->empty()) {
    // Keeps the last value from before the answer. It passes 1 because arriving bytes don't start
    // this count again.
    waited = http.NewestWait();
    // The server works in real time, so the loop has to sleep for as long as the frame says.
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Engine::Frame(0.005f, false);
  }
  CHECK(*came == "xxxxxx");
  CHECK(waited > 1);
}

TEST_CASE("A damaged package is had again at once, from where the cloud is now") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const StoredBundle fonts{"font", "font_hash"};
  static RunState<std::string> arrived;
  const auto fetch = [] {
    DataBundles::CheckAndDownloadFontAssets({[](float part, const AssetBundle* bundle) {
      if (part == 1) *arrived = bundle ? bundle->name : "none";
    }});
    Game::Frames(0.3f);
    return *arrived;
  };
  CHECK(fetch() == "font");
  const std::string file = Files::Cache() + "/bundles/" + fonts.Hash(), whole = Files::Read(file).value();
  std::string changed = whole;
  // One byte in the middle differs while the length stays the same, so the size alone can't show
  // the damage.
  ++changed[changed.size() / 2];
  for (const std::string& damaged : {std::string(), changed}) {
    CAPTURE(damaged.size());
    REQUIRE(Files::Write(file, damaged));
    cloud.Stop();
    // Port 0 lets the system choose a free one. The game has to be given the new address before it
    // restarts.
    cloud.port = 0;
    cloud.Start();
    game.address = cloud.address;
    game.Restart();
    CHECK(fetch() == "font");
    CHECK(Files::Read(file) == whole);
  }
}
