/*
 * Makes pictures that are and aren't photos such as the game sends, and follows them through the
 * places where one may come in. First the check itself gets sound photos, altered ones and ones
 * cut short; then the cloud gets them by upload and from its own store; last the game gets them
 * from another cloud and from its own folder. A progressive JPEG serves throughout as the picture
 * that can be decoded and still has to be refused.
 */
#include <turbojpeg.h>

#include <filesystem>

#include "CloudDesk.h"
#include "CloudGame.h"
#include "SentPhoto.h"
#include "backend/http/HttpClient.h"
#include "cloud/Store.h"
#include "engine/MainThread.h"
#include "engine/Photo.h"
#include "engine/Vault.h"
#include "freedecor/contest/LastWinner.h"
#include "shell/title/StartGame.h"

namespace {

// Comes finer and finer: a JPEG, but none that games send.
std::string MakeProgressive() {
  const std::unique_ptr<void, int (*)(tjhandle)> writer(tjInitCompress(), tjDestroy);
  // Four bytes for each of 64 by 64 pixels, as TJPF_RGBX expects.
  const Texture::Pixels grey(std::size_t{4} * 64 * 64, 128);
  unsigned char* file = nullptr;
  unsigned long size = 0;
  // With no buffer given, the library allocates one itself, so it has to go back through tjFree
  // once its content is copied.
  REQUIRE(tjCompress2(writer.get(), grey.data(), 64, 0, 64, TJPF_RGBX, &file, &size, TJSAMP_420, 60,
                      TJFLAG_PROGRESSIVE) == 0);
  std::string content(reinterpret_cast<char*>(file), size);
  tjFree(file);
  return content;
}

// From where a part begins.
std::size_t PlaceOf(const std::string& photo, char letter) { return photo.find({'\xff', letter}); }

std::string With(std::string photo, std::size_t place, char byte) {
  photo[place] = byte;
  return photo;
}

}  // namespace

TEST_CASE("Others see photos of rooms, and nothing else that a JPEG may be") {
  CHECK(Photo::FaultOf(SentPhoto()) == "");
  CHECK(Photo::FaultOf(SentPhoto(Photo::width, Photo::height, 100)) == "");
  for (const auto& design : std::filesystem::directory_iterator(Files::Built() + "/designs"))
    CHECK(Photo::FaultOf(*Files::Read(design.path())) == "");

  const std::string photo = SentPhoto(), progressive = MakeProgressive();
  // The general decoder has to read the progressive file, or its refusal below would prove nothing
  // about photos.
  REQUIRE(Texture::Decode(progressive));
  // Static, so that the callback can reach it without a capture. The answers are complete only
  // after MainThread::Run.
  static std::string read;
  for (const std::string& file : {photo, progressive})
    Texture::DecodePhoto(file, [](std::shared_ptr<Texture> found) { read += found ? "a photo, " : "nothing, "; });
  MainThread::Run();
  CHECK(read == "a photo, nothing, ");
  // The markers of a JPEG: c0 begins the frame with the size, c4 the Huffman tables, and da the
  // picture itself.
  const std::size_t frame = PlaceOf(photo, '\xc0'), tables = PlaceOf(photo, '\xc4'), picture = PlaceOf(photo, '\xda');
  const std::string frames = photo.substr(frame, tables - frame);
  // The last two bytes are the marker that ends the file and mustn't be repeated with the picture.
  const std::string pictures = photo.substr(picture, photo.size() - 2 - picture);
  // Offsets count from the marker, which has two bytes, followed by two for the length. So tables
  // + 2 and + 3 are the length, frame + 6 is the lower byte of the height, and picture + 4 is the
  // number of colours.
  const std::pair<const char*, std::string> cases[] = {
      {"progressive", progressive},
      {"too wide", SentPhoto(Photo::width + 1, 8)},
      {"too high", SentPhoto(8, Photo::height + 1)},
      {"without a height", With(photo, frame + 6, 0)},
      {"two frames", std::string(photo).insert(frame, frames)},
      {"a frame after the tables", std::string(photo).insert(picture, frames)},
      {"two pictures", std::string(photo).insert(picture, pictures)},
      {"colours one by one", With(photo, picture + 4, 1)},
      {"something behind it", photo + "x"},
      {"a part without a length", With(With(photo, tables + 2, 0), tables + 3, 0)},
      {"another kind of file", "\x89PNG\r\n\x1a\n"},
  };
  for (const auto& [name, file] : cases) {
    CAPTURE(name);
    CHECK(Photo::FaultOf(file) != "");
  }
  // Every beginning of a sound photo is tried, from nothing at all up to the file without its last
  // byte.
  for (std::size_t size = 0; size < photo.size(); ++size) {
    CAPTURE(size);
    CHECK(Photo::FaultOf(photo.substr(0, size)) != "");
  }
}

TEST_CASE("The cloud takes and shows photos only") {
  CloudDesk desk;
  const std::string owner = "_v2/" + desk.Join("ann"), place = "free_decor_screenshot/" + owner;
  const auto upload = [&](const std::string& file) {
    const nlohmann::json body{{"imagebinary", Vault::ToBase64(file)}, {"userid", owner}};
    return desk.Ask("ann", "POST", "/images/user/upload_visit_image", body.dump());
  };
  const auto shown = [&] {
    return desk.cloud->Respond(Request("GET", "/images/" + place + "/free_decor_visit_image.jpg"));
  };
  CHECK(upload(SentPhoto())["success"] == true);
  CHECK(upload(MakeProgressive()) == 400);
  // The refused upload must leave the photo from before in place.
  CHECK(shown().body == SentPhoto());

  // From a time when it took everything.
  desk.cloud.reset();
  // The picture is put straight into the store, as the upload would refuse it. For that the cloud
  // was ended first, and it starts again on the same data.
  std::string error;
  Store::Open(desk.place, error)->Set("image/" + place + "/free_decor_visit_image.jpg", MakeProgressive());
  desk.Open();
  CHECK(shown().status == 404);
}

TEST_CASE("A winner whose picture is no photo doesn't come to the start screen, and is asked for once") {
  // An older cloud, which hands out what it was given.
  const Folder winner;
  std::filesystem::create_directories(winner.path);
  // The number tells the game whether there is a new winner, so the same number twice means
  // nothing new to fetch.
  const auto win = [&winner](const char* number, const std::string& picture) {
    Files::Write(winner.path + "/increment.txt", number);
    Files::Write(winner.path + "/player_data.json", R"({"playerName": "Ann", "votingName": "Beach"})");
    Files::Write(winner.path + "/splash.jpg", picture);
  };
  std::string error;
  const auto older = CloudServer::Start({.data = winner.path, .content = winner.path}, "127.0.0.1", 0, error);
  REQUIRE(older);
  CloudFixture cloud;
  CloudGame game(cloud.address);
  int asked = 0;
  // Who has furnished the first room sees the winner.
  const auto isShown = [&] {
    game.Restart();
    Setup::Set("cloud.BUNNYCDN_URL_SPLASH", older->Address() + "/content/older/");
    for (int& bought : SaveManager::privateData().decorItemBought[0]) bought = 3;
    *HttpClient::trouble = [&asked](const HttpRequest& request) {
      asked += request.address.ends_with("splash.jpg");
      return HttpClient::Trouble();
    };
    StartGame();
    Game::Frames(3);
    REQUIRE(World::Find<LastWinner>());
    return World::Find<LastWinner>()->room->IsActive();
  };
  win("1", MakeProgressive());
  CHECK_FALSE(isShown());
  CHECK_FALSE(isShown());
  // The second start finds the same number and mustn't ask for the refused picture again. A new
  // number makes it ask once more.
  CHECK(asked == 1);
  win("2", SentPhoto());
  CHECK(isShown());
  CHECK(asked == 2);
  // One that an older game has kept.
  Files::Write(Files::Data() + "/splash.jpg", MakeProgressive());
  // The kept file is checked on its own: it's not shown, and isn't fetched anew either, as the
  // number is still 2.
  CHECK_FALSE(isShown());
  CHECK(asked == 2);
}
