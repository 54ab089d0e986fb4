/*
 * Drives the download of an announced room's packages and checks what the game holds afterwards.
 * Attic announces room 3 and fills the package manager's list and store under one hash; a test
 * then changes the hash or drops a package and calls DownloadExtensionAsset. What the room's event
 * reports lands in progress, while IsDecorDownloaded tells whether the room can be entered. The
 * last test uses the plain Game fixture and swaps the folder of built files instead.
 */
#include "GameFixture.h"
#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/AssetBundleManager.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/Sprite.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/RoomUtilities.h"
#include "vaza/rooms/WDownloadDecor.h"

namespace {

// An attic is told of, and the content server has its packages in version "1".
struct Attic : Game {
  Attic() {
    Core::Instance()->Init();
    ClientRoomDataRow row;
    row.RoomIdx = 3;
    row.Room = "ATTIC";
    rooms.ExtensionRows = {row};
    Serve("1");
    rooms.Find(3)->DecorDataBundleDownload.Add(Core::Instance(), [this](int, float part) { progress.push_back(part); });
  }
  // Lists all three packages under the hash and stores them for it. Packages of an earlier hash
  // stay in the store, and a second call with the same hash puts back what was lost or damaged.
  void Serve(const std::string& hash) {
    for (const auto& [name, bundle] : {std::pair<std::string, AssetBundle>{"client_3", {"client_3", {}, {&picture}}},
                                       {"decor_data_3", {"decor_data_3", {{"decor_data_3.json", table}}, {}}},
                                       {"decor_3", {"decor_3", {}, {&picture}}}}) {
      packages.Manifest[name] = hash;
      packages.kept[{AssetBundleManager::AddressOf(name), hash}] = bundle;
    }
  }
  // Drops only what is stored under the listed hash; the list goes on naming the package.
  void Lose(const std::string& name) {
    packages.kept.erase({AssetBundleManager::AddressOf(name), packages.Manifest[name]});
  }

  const std::string table = R"([{"_RoomIdx": 3, "_Category": "AT_Piano", "_VariantIdx": 1}])";
  const Sprite picture{.name = "client_bg_3"};
  AssetBundleManager& packages = *AssetBundleManager::Instance();
  ClientRoomData& rooms = ClientRoomData::Instance();
  // Ends up as a single 1 after a failed download as well as after a good one, so it shows the end
  // and not the outcome.
  std::vector<float> progress;
};

bool IsTold() { return Windows().IsWindowCurrentlyActive("WInfo"); }

}  // namespace

TEST_CASE_FIXTURE(Attic, "a room that was downloaded can be entered until there is a newer one") {
  CHECK(Utilities::IsDecorDownloaded(2));
  CHECK_FALSE(Utilities::IsDecorDownloaded(3));
  rooms.DownloadExtensionAsset(3);
  CHECK(progress == std::vector<float>{1});
  CHECK(Utilities::IsDecorDownloaded(3));
  CHECK(DecorData::Instance().CategoryIndexOf(3, "AT_Piano") == 0);
  CHECK(SaveManager::privateData().decorItemBought.size() == 4);
  CHECK_FALSE(IsTold());

  // The packages of hash 1 are still stored, yet the list now names 2, and that alone puts the
  // room out of date.
  Serve("2");
  CHECK(Utilities::GetRoomArt(3) == Utilities::RoomArt::OutOfDate);
  CHECK_FALSE(Utilities::IsDecorDownloaded(3));
  rooms.DownloadExtensionAsset(3);
  CHECK(Utilities::IsDecorDownloaded(3));
}

TEST_CASE_FIXTURE(Attic, "a failed download is told, and can be tried again") {
  SUBCASE("no list of packages") { packages.Manifest.clear(); }
  SUBCASE("no furniture") { Lose("decor_3"); }
  SUBCASE("no table") { Lose("decor_data_3"); }
  SUBCASE("a damaged table") {
    // This package is there, but its JSON breaks off after the opening brace, so it's the reading
    // that fails.
    packages.kept[{AssetBundleManager::AddressOf("decor_data_3"), "1"}].texts = {{"decor_data_3.json", "[{"}};
  }
  rooms.DownloadExtensionAsset(3);
  CHECK(progress == std::vector<float>{1});
  CHECK_FALSE(Utilities::IsDecorDownloaded(3));
  CHECK_FALSE(rooms.Find(3)->IsDownloadingDecorAsset);
  Frames(0.3f);
  CHECK(IsTold());
  // Restores the list as well as the packages, which covers all four cases above.
  Serve("1");
  rooms.DownloadExtensionAsset(3);
  CHECK(Utilities::IsDecorDownloaded(3));
}

TEST_CASE_FIXTURE(Attic, "the pictures of all rooms come to an end, also without some of them") {
  int done = 0;
  const Callback<> count{Core::Instance(), [&done] { ++done; }};
  rooms.LoadExtensionAsset(count);
  CHECK(done == 1);
  CHECK(rooms.ClientSprites.contains("client_bg_3"));
  // The preferences go together with the package, so the second load can't lean on anything the
  // first one left in them.
  Preferences::DeleteAll();
  Lose("client_3");
  rooms.LoadExtensionAsset(count);
  CHECK(done == 2);
  rooms.ExtensionRows.clear();
  rooms.LoadExtensionAsset(count);
  CHECK(done == 3);
}

TEST_CASE_FIXTURE(Attic, "the download's window has a way out when it fails") {
  auto* window = Windows().ShowWindow("AllScene/WDownloadDecor")->Get<WDownloadDecor>();
  int done = 0;
  window->Init(nullptr, "Attic", {Core::Instance(), [this] { rooms.DownloadExtensionAsset(3); }}, {});
  window->OnDownloadComplete = {Core::Instance(), [&done] { ++done; }};
  rooms.Find(3)->DecorDataBundleDownload.Add(window, &WDownloadDecor::OnDecorDataBundleDownload);
  const SceneObject& buttons = *window->object->Find("Buttons");
  // The event reports 1 for this failure too, so the window must not take that for success: the
  // buttons stay for a second try.
  Lose("decor_3");
  window->OnButtonClick("download");
  CHECK(done == 0);
  CHECK(buttons.IsActive());
  Serve("1");
  window->OnButtonClick("download");
  CHECK(done == 1);
}

TEST_CASE_FIXTURE(Game, "a build for another store finds its packages beside the game") {
  const std::string assets = Files::Assets(), built = Files::Built();
  const Folder other;
  other.LinkAllBut("Details.txt", built);
  Files::Write(other.path + "/Details.txt", R"({"levelCount": 500, "targetPlatform": "Amazon"})");
  Files::SetAssets(assets, other.path);
  Core::Instance()->Init();
  Frames(0.1f);
  CHECK(AssetBundleManager::Instance()->isInitialized);
  // The address lies in the other folder, which differs from the built one only by its
  // Details.txt.
  CHECK(Preferences::GetText("prestige_reward_data") == other.path + "/bundles/data");
  // The setting outlasts the test, so the old folder goes back for the next one.
  Files::SetAssets(assets, built);
}
