/*
 * Tests furniture from the reward text to its place in the room: which pieces a reward may give,
 * how many fit, which ids they get and where a piece settles when it is let go. Most tests fill
 * the catalogue from a bundled file and then read the owned pieces in the save. The last ones go
 * through the cloud: they note when packages were published, download the catalogue with failures
 * made on purpose, and hand over furniture that was won too early. There the order of asking for
 * the list, downloading and visiting home matters.
 */
#include <algorithm>
#include <set>

#include "CloudGame.h"
#include "LogLines.h"
#include "backend/http/HttpClient.h"
#include "cloud/Publications.h"
#include "cloud/Store.h"
#include "events/EventRewards.h"
#include "events/daily/FortuneWheel.h"
#include "foundation/DataTable.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorPrices.h"
#include "freedecor/Snapping.h"
#include "shell/SceneID.h"
#include "shell/title/StartGame.h"
#include "shell/windows/WindowManager.h"

namespace {

PlayerData& Player() { return SaveManager::playerData(); }
// Refers into the save itself, so clearing or removing here changes what the player owns.
std::vector<FreeDecorSaveData>& Owned() { return Player().privateData.freeDecorSaveDatas; }
FreeDecorData& Catalogue() { return *FreeDecorData::Instance(); }

// A game whose catalogue is there.
struct Furnished : Game {
  Furnished() {
    Core::Instance()->Init();
    std::vector<FreeDecorDataRow> rows;
    REQUIRE(DataTable::Parse("free_decor", *Files::Read(Files::Assets() + "/bundles/free_decor.json"), rows));
    for (FreeDecorDataRow& row : rows) {
      // Has to come before the next line, which copies the row into both tables.
      row.SetAttributeDictionary();
      // Rewards choose from the verified pieces, while the tests look up a piece by its id among
      // all of them. Both tables need the row, or the catalogue would seem empty to one side.
      Catalogue().allData[row.Id()] = Catalogue().verifiedData[row.Id()] = row;
    }
  }
};

}  // namespace

TEST_CASE("Furniture is given as the reward text wants it, or not at all") {
  Furnished game;
  struct Case {
    const char* reward;
    std::size_t given;           // 0 when it can't be
    int least = 0, most = 1000;  // price
  };
  // A maximum of 1 and an event without pieces of its own still give one piece, and its price
  // isn't held to a limit here. A named id such as 15-5 is given itself, but an unknown one gives
  // nothing. An unknown tier, an amount of 0, a missing amount and an unreadable limit give
  // nothing either.
  for (const Case& each : {Case{"free_decor:3", 3},
                           {"free_decor_max_25:2", 2, 0, 25},
                           {"free_decor_min_90:2", 2, 90},
                           {"free_decor_tier_0:4", 4, 0, 80},
                           {"free_decor_tier_1:4", 4, 81, 150},
                           {"free_decor_max_1:1", 1},
                           {"free_decor_event:1", 1},
                           {"free_decor:1 15-5", 1},
                           {"free_decor_tier_9:1", 0},
                           {"free_decor:0", 0},
                           {"free_decor:1 99-1", 0},
                           {"free_decor", 0},
                           {"free_decor_max_x:1", 0},
                           {"50 money", 0}}) {
    CAPTURE(each.reward);
    // Emptied for each case, so that the count below is of this reward alone.
    Owned().clear();
    // The question and the gift must agree: whatever can't be given is refused beforehand, and
    // then nothing is added.
    CHECK(Catalogue().CanGetFreeDecor(each.reward) == (each.given > 0));
    const std::vector<FreeDecorDataRow> given = Catalogue().AddFreeDecorItem(each.reward, false);
    CHECK(given.size() == each.given);
    CHECK(Owned().size() == each.given);
    for (const FreeDecorDataRow& row : given) {
      CHECK(row.BuyPrice >= each.least);
      CHECK(row.BuyPrice <= each.most);
    }
  }
  Owned().clear();
  // The bar separates rewards as well as the parts of one, and three of these are furniture. The
  // first number of an id is its category, so 15-5 counts under 15. A random piece may be of that
  // category too, hence at least one.
  Utilities::AddRegular(Utilities::ParseRegular("free_decor:1|2 gem|free_decor:1|15-5 free_decor"), false);
  CHECK(Owned().size() == 3);
  CHECK(std::ranges::count(Owned(), 15, &FreeDecorSaveData::categoryIdx) >= 1);
}

TEST_CASE("Each price lies in one band, of which rewards choose") {
  Furnished game;
  const FreeDecorDataRow sofa = Catalogue().allData.at("1-10");
  Catalogue().verifiedData.clear();
  for (const int price : {1, 80, 81, 150, 151, 210}) {
    // Copies of one piece that differ only in price stand right at the edges of the bands. 80 and
    // 81 must fall into different ones, and so must 150 and 151.
    FreeDecorDataRow& row = Catalogue().verifiedData[std::to_string(price)] = sofa;
    row.BuyPrice = static_cast<float>(price);
  }
  using Prices = std::set<float>;
  for (const auto& [tier, prices] : {std::pair("0", Prices{1, 80}), {"1", {81, 150}}, {"2", {151, 210}}}) {
    CAPTURE(tier);
    std::vector<FreeDecorDataRow> pieces;
    // Nine are asked for where only two fit, which is still possible: the amount doesn't have to
    // be covered by different pieces. The list receives all candidates, so no chance is involved.
    CHECK(Catalogue().CanGetFreeDecor("free_decor_tier_" + std::string(tier) + ":9", &pieces));
    Prices found;
    for (const FreeDecorDataRow& piece : pieces) found.insert(piece.BuyPrice);
    CHECK(found == prices);
  }
  CHECK_FALSE(Catalogue().CanGetFreeDecor("free_decor_tier_3:1"));

  // No piece is known before the first visit to the own room. That is nothing to warn of.
  Catalogue().verifiedData.clear();
  // Listens from here on, so only warnings from the next call are caught.
  const LogLines warnings(Log::Level::Warning);
  CHECK_FALSE(Catalogue().CanGetFreeDecor("free_decor_tier_1:1"));
  CHECK(warnings.lines.empty());
}

TEST_CASE("One of the fortune wheel's prizes is a cheap piece") {
  Furnished game;
  FortuneWheel::Instance().GenerateNewRewards();
  // The third prize of the wheel is a reward text, which is handed on as it is.
  const std::vector<FreeDecorDataRow> won = Catalogue().AddFreeDecorItem(FortuneWheel::Instance().Rewards()[2], false);
  REQUIRE(won.size() == 1);
  CHECK(won[0].BuyPrice <= 35);
}

TEST_CASE("A full inventory wins coins in place of furniture, and has room for what came all the same") {
  Furnished game;
  const FreeDecorDataRow& sofa = Catalogue().allData.at("1-10");
  // The order matters: the first round needs the room that the second one fills up. Each draw
  // names coins and furniture, and the coins may come only when nothing more fits.
  for (const bool isFull : {false, true}) {
    CAPTURE(isFull);
    while (isFull && FreeDecorPrices::HasRoom()) FreeDecorData::CreateNewDecor(sofa);
    CHECK((EventRewards::Draw("100 money", "free_decor_max_25:1").at(0).type == RegularType::Money) == isFull);
    FortuneWheel::Instance().GenerateNewRewards();
    CHECK(FortuneWheel::Instance().Rewards()[2].starts_with("free_decor") != isFull);
  }
  // Five pieces more than there is room for. Setting the defaults raises the limit to what is
  // owned, so there is no room now, but giving up a single piece makes some. With the old limit
  // four would still be too many.
  for (int prize = 0; prize < 5; ++prize) FreeDecorData::CreateNewDecor(sofa);
  SaveManager::SetDefaultPlayerDataValue(Player());
  CHECK_FALSE(FreeDecorPrices::HasRoom());
  Owned().pop_back();
  CHECK(FreeDecorPrices::HasRoom());
}

TEST_CASE("Each piece has an id of its own, also after one was sold") {
  Furnished game;
  const FreeDecorDataRow& sofa = Catalogue().allData.at("1-10");
  for (int i = 0; i < 3; ++i) FreeDecorData::CreateNewDecor(sofa);
  // Frees a number in the middle. Numbering by count alone would now give 1-10_2 a second time.
  // Instead the free 1 is taken first and then 3.
  std::erase_if(Owned(), [](const auto& piece) { return piece.uniqueId == "1-10_1"; });
  FreeDecorData::CreateNewDecor(sofa);
  FreeDecorData::CreateNewDecor(sofa);
  std::set<std::string> ids;
  for (const FreeDecorSaveData& piece : Owned()) ids.insert(piece.uniqueId);
  CHECK(ids == std::set<std::string>{"1-10_0", "1-10_1", "1-10_2", "1-10_3"});
}

TEST_CASE("A piece that is let go comes to rest by its rule") {
  // The area reaches from -5 up to -1, and each piece measures 2 by 2. A side marked "in" must
  // stay within the area, while "out" lets it stand over as long as the piece still touches.
  // Hanging at height 4, a standing piece falls to 0, where its lower edge is at -1. One that lies
  // goes down to -2, so that its upper edge is there.
  const Box area{{-10, -5}, {10, -1}};
  const std::string stands = "top:out,bottom:in,left:in,right:in", lies = "top:in,bottom:in,left:in,right:in";
  struct Case {
    const char* what;
    std::string rule;
    Vector2 place, rest;
  };
  for (const Case& each : {Case{"hanging free", stands, {3, 4}, {3, 0}},
                           {"touching the floor", stands, {3, -0.5f}, {3, -0.5f}},
                           {"below the floor", stands, {3, -9}, {3, -4}},
                           {"half beside it", stands, {10, -3}, {9, -3}},
                           {"free and beside it", stands, {-20, 4}, {-9, 0}},
                           {"too high to lie", lies, {0, 3}, {0, -2}},
                           {"beyond a corner", lies, {30, -30}, {9, -4}},
                           {"on top and to the right", "top:out,right:out", {30, 9}, {11, 0}},
                           {"without a rule", "", {50, 50}, {50, 50}}}) {
    CAPTURE(each.what);
    const Vector2 rest = Snapping::Settle(each.rule, area, Box::Around(each.place, {2, 2}));
    CHECK(rest.x == doctest::Approx(each.rest.x));
    CHECK(rest.y == doctest::Approx(each.rest.y));
  }
  // At 24 this piece is wider than the area of 20 and can't keep both sides in, so it is centered
  // at 0. Its height already fits and stays.
  const Box wide = Box::Around({4, -3}, {24, 2});
  CHECK(Snapping::Settle(stands, area, wide) == Vector2{0, -3});
}

TEST_CASE("No piece rests where the tools would hide it") {
  const Box back{{-9, -5}, {-7, -3}}, confirm{{7, -5}, {9, -3}};
  const Vector2 size{2, 2};
  // The piece leaves by the shortest way. Here 2 up is less than 2.5 to the right. In the next
  // check 1 to the right is less than 2.5 up. The last piece doesn't overlap the tool and stays
  // where it is.
  CHECK(Snapping::Clear(back, Box::Around({-8.5f, -4}, size)) == Vector2{-8.5f, -2});
  CHECK(Snapping::Clear(back, Box::Around({-7, -4.5f}, size)) == Vector2{-6, -4.5f});
  CHECK(Snapping::Clear(confirm, Box::Around({7, -4.5f}, size)) == Vector2{6, -4.5f});
  CHECK(Snapping::Clear(back, Box::Around({-5, -4}, size)) == Vector2{-5, -4});

  // The tools between them: so much has to look out above, or beside them, that it can be grasped.
  const Box tools{{-5, -5}, {5, -3}};
  // One unit has to look out, or the whole piece if it is smaller. The large one rises to -3 and
  // shows from -3 to -2, the small one rises until it lies fully above. A piece 12 wide already
  // shows 1 on each side and isn't moved.
  CHECK(Snapping::LookOut(tools, Box::Around({2, -4}, size)) == Vector2{2, -3});
  CHECK(Snapping::LookOut(tools, Box::Around({2, -4}, {0.5f, 0.5f})) == Vector2{2, -2.75f});
  CHECK(Snapping::LookOut(tools, Box::Around({2, -3}, size)) == Vector2{2, -3});
  CHECK(Snapping::LookOut(tools, Box::Around({0, -4}, {12, 2})) == Vector2{0, -4});
  CHECK(Snapping::LookOut(tools, Box::Around({7, -4}, size)) == Vector2{7, -4});
}

TEST_CASE("The cloud tells since when it serves each package as it is") {
  const Folder folder;
  std::filesystem::create_directories(folder.path);
  std::string error;
  const auto store = Store::Open(folder.path, error);
  REQUIRE(store);
  // Opens the publications anew each time, so the earlier times can come only from the store. The
  // new manifest has to be written before it is noted.
  const auto publish = [&](const std::string& manifest, std::int64_t now) {
    Files::Write(folder.path + "/manifest", manifest);
    Publications publications(*store, folder.path);
    publications.Note(now);
    return nlohmann::json::parse(publications.List())["android"];
  };
  CHECK(publish(R"({"1-1_data": "a", "1-2_data": "b"})", 100) == R"({"1-1_data": 100, "1-2_data": 100})"_json);
  // An unchanged package keeps its time, while changed and new ones get the present one.
  CHECK(publish(R"({"1-1_data": "a", "1-2_data": "c", "1-3_data": "d"})", 200) ==
        R"({"1-1_data": 100, "1-2_data": 200, "1-3_data": 200})"_json);
  // The machine's clock was set back.
  CHECK(publish(R"({"1-1_data": "x"})", 50) == R"({"1-1_data": 201})"_json);
}

TEST_CASE("The catalogue is downloaded once, tells of failures, and opens without a network") {
  // Declared before the game, which uses its address, and therefore destroyed after it.
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::string> heard;
  // Returns which callbacks came while the frames ran. An exact "done " or "failed " also shows
  // that only one of them came, and once.
  const auto download = [] {
    heard->clear();
    Catalogue().DownloadFreeDecorDataAsset(0, {[] { *heard += "done "; }}, {[] { *heard += "failed "; }});
    Game::Frames(3);
    return *heard;
  };
  // Asks for the list and returns how many packages are still to be downloaded. An answer that
  // hasn't come in time counts as 0.
  const auto ask = [] {
    Catalogue().InitDownloadId({[] { *heard += "asked "; }});
    Game::Frames(0.2f);
    return FreeDecorData::FreeDecorAssetCanDownload(0).size();
  };
  // Disturbs only requests for the list. The trouble is captured by value because the handler is
  // used after this call has returned.
  const auto treatList = [](HttpClient::Trouble trouble) {
    *HttpClient::trouble = [trouble](const HttpRequest& request) {
      return request.address.ends_with("/production.json") ? trouble : HttpClient::Trouble{};
    };
  };
  CHECK(!Catalogue().IsRoomThere(0));
  treatList({.isLost = true});
  CHECK(download() == "failed ");
  treatList({.delay = 8});
  CHECK(ask() == 0);  // this answer comes after the download
  treatList({});
  // That is twice the 70 pieces that the catalogue holds in the end.
  CHECK(ask() == 140);
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.address.ends_with("/1-1_data")};
  };
  // One lost package makes the whole download fail, but what did arrive is kept: only the lost one
  // is left to fetch. Until then the room doesn't count as there.
  CHECK(download() == "failed ");
  CHECK(FreeDecorData::FreeDecorAssetCanDownload(0) == std::vector<std::string>{"1-1_data"});
  CHECK(!Catalogue().IsRoomThere(0));
  *HttpClient::trouble = {};
  CHECK(download() == "done ");
  CHECK(Catalogue().allData.size() == 70);
  CHECK(Catalogue().Picture("1-1_preview"));
  Game::Frames(3);
  CHECK(ask() == 0);

  // A placed piece needs its picture, too.
  const std::string sofa = FreeDecorData::CreateNewDecor(Catalogue().allData.at("1-10"));
  // Placing it makes its full image necessary. Pieces that aren't placed don't ask for theirs,
  // which is why 1-1_image is still missing at the end.
  FreeDecorData::FindOwned(sofa)->hasPlaced = true;
  CHECK(FreeDecorData::FreeDecorAssetCanDownload(0) == std::vector<std::string>{"1-10_image"});
  CHECK(download() == "done ");
  // Saved before the restart, and the cloud is stopped before it too, so everything checked
  // afterwards comes from what was kept on the device.
  SaveManager::SaveGame();

  cloud.Stop();
  game.Restart();
  CHECK(Catalogue().IsRoomThere(0));
  CHECK(Catalogue().allData.size() == 70);
  Catalogue().LoadPicturesOf(0);
  CHECK(Catalogue().Picture("1-10_image"));
  CHECK(!Catalogue().Picture("1-1_image"));
  CHECK(ask() == 0);
}

TEST_CASE("Furniture that was won before the own room was downloaded comes with the next visit home after that") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Player().privateData.dialogueShowed.assign(200, true);
  Setup::Set("home.only", "owed furniture");
  const auto goHome = [] {
    Core::Instance()->LoadScene(SceneID::DecorScene);
    Game::Frames(6);
  };
  StartGame();
  // One named piece and two cheap ones are won while the catalogue is unknown. They are owed for
  // now, so the first visit home gives nothing.
  Utilities::AddRegular(Utilities::ParseRegular("free_decor:1 1-10|free_decor_max_25:2"), false);
  goHome();
  CHECK(Owned().empty());
  Catalogue().InitDownloadId({});
  Game::Frames(0.2f);
  Catalogue().DownloadFreeDecorDataAsset(0, {}, {});
  Game::Frames(3);
  // The first visit hands over all three and shows the window. The second must neither give them
  // again nor open it, and closing the window in between keeps the old one from being mistaken for
  // a new one.
  for (int visit = 0; visit < 2; ++visit) {
    goHome();
    CHECK(Owned().size() == 3);
    CHECK(Windows().IsWindowCurrentlyActive("WClaimFreeDecor") == (visit == 0));
    Windows().CloseAllWindow();
  }
}
