/*
 * Tests what the game keeps on disk: rights, whole-or-nothing writes, names from outside,
 * compressed blocks, the vault, settings and preferences. The fixture points Files at a folder of
 * its own and then reloads the preferences, in that order, so that they come from the new folder.
 * Settings and preferences are held in memory once read, so cases call ResetAll or Reload to stand
 * for a new run of the game.
 */
#include <sys/stat.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "Folder.h"
#include "LogLines.h"
#include "Testing.h"
#include "engine/Engine.h"
#include "engine/Preferences.h"
#include "engine/Resources.h"
#include "engine/RunState.h"
#include "engine/Setup.h"

namespace fs = std::filesystem;

namespace {

struct Fixture {
  Fixture() {
    Files::SetData(folder);
    Preferences::Reload();
  }
  const Folder place;
  const std::string& folder = place.path;
};

bool IsOnlyForOwner(const std::string& path) {
  return (fs::status(path).permissions() & (fs::perms::group_all | fs::perms::others_all)) == fs::perms::none;
}

}  // namespace

TEST_CASE("saves lie where the system keeps what belongs to the player") {
  Files::SetData("");
  CHECK(Files::Data() == std::string(std::getenv("XDG_DATA_HOME")) + "/lorvane");
  CHECK(IsOnlyForOwner(Files::Data()));
}

TEST_CASE_FIXTURE(Fixture, "the player's own settings count before those of the game") {
  RunStateBase::ResetAll();
  CHECK(Setup::Text("folder").empty());
  // Lines with # and empty ones are passed over, blanks around name and value are cut, and only
  // the first = divides.
  Files::Write(folder + "/settings.txt", "# a remark\n\n  folder =  /tmp/a = b \n");
  CHECK(Setup::Text("folder").empty());  // read once a run
  RunStateBase::ResetAll();
  CHECK(Setup::Text("folder") == "/tmp/a = b");
  Setup::Set("folder", "c");
  CHECK(Setup::Text("folder") == "c");
  CHECK(Setup::Text("no such setting").empty());
  // Forgets the c, which would otherwise reach the cases after this one.
  RunStateBase::ResetAll();
}

TEST_CASE_FIXTURE(Fixture, "a setting that means nothing is refused as an argument and told in the player's file") {
  for (const auto& [argument, fault] : {std::pair("cloud.adress=http://a", "There is no setting cloud.adress"),
                                        {"ads.seconds=5s", "ads.seconds takes a number, not \"5s\""},
                                        {"teams=yes", "teams is on or off, not \"yes\""},
                                        {"teams", "A setting needs a \"=\": teams"}})
    CHECK(Setup::TakeArgument(argument) == fault);
  const LogLines log;
  Files::Write(folder + "/settings.txt", "wind = west\nads.seconds = few\nteams = on\n");
  RunStateBase::ResetAll();
  CHECK(Setup::IsOn("teams"));
  // The faulty lines are told and left out: the 5 is what holds without the file, and the good
  // line after them still counts.
  CHECK(Setup::Number("ads.seconds") == 5);
  CHECK(log.Tell("There is no setting wind"));
  CHECK(log.Tell("ads.seconds takes a number"));
  RunStateBase::ResetAll();
}

TEST_CASE_FIXTURE(Fixture, "a failed write leaves the old file, and nothing beside it") {
  const std::string path = folder + "/deep/er/save";
  CHECK_FALSE(Files::Read(path));
  REQUIRE(Files::Write(path, "old"));
  fs::create_directory(path + ".new");  // in the way of the next write
  // Write fills path.new first and then puts it in the place of path, so a failure up to there
  // leaves the old content.
  CHECK_FALSE(Files::Write(path, "new"));
  CHECK(Files::Read(path) == "old");
  fs::remove(path + ".new");
  // The length is given because a plain literal would end at the zero byte.
  CHECK(Files::Write(path, std::string("new\0\xff", 5)));
  CHECK(Files::Read(path) == std::string("new\0\xff", 5));
  CHECK(Files::List(folder + "/deep/er") == std::vector<std::string>{"save"});
  CHECK_FALSE(Files::Read(folder));
  // 64 GiB, which Read has to answer with nothing instead of ending the game.
  fs::resize_file(path, std::uintmax_t{1} << 36);  // more than any memory
  CHECK_FALSE(Files::Read(path));
  CHECK(IsOnlyForOwner(folder));
}

TEST_CASE_FIXTURE(Fixture, "a file that comes and goes on another thread is whole or none") {
  const std::string path = folder + "/save";
  // Asked to stop and joined when the case ends, before the path it refers to goes.
  std::jthread writer([&path](const std::stop_token& stop) {
    while (!stop.stop_requested()) {
      Files::Write(path, "whole");
      Files::Delete(path);
    }
  });
  // A missing file is fine at any moment; an empty or half-written one is not.
  for (int i = 0; i < 20000; ++i) REQUIRE(Files::Read(path).value_or("whole") == "whole");
}

TEST_CASE("names from outside stay below their folder") {
  CHECK(Files::Below("/r", "a/b c.txt") == "/r/a/b c.txt");
  // Dots are worked out first, and the result counts: a/../b stays below, while a/.. would be the
  // folder itself and is refused.
  CHECK(Files::Below("/r", "a/../b") == "/r/b");
  for (const std::string name : {"", ".", "..", "/etc/passwd", "../x", "a/../../x", "a\\..\\x", "a/.."})
    CHECK_MESSAGE(Files::Below("/r", name).empty(), name);
  CHECK(Files::Below("/r", std::string_view("a\0b", 3)).empty());
  CHECK_FALSE(Resources::Text("../CMakeLists"));
}

TEST_CASE("compressed blocks come back whole, broken ones not at all") {
  const std::string texts[] = {"", "x", "short text that does not shrink", std::string(100'000, 'a')};
  for (const std::string& text : texts) {
    const std::string block = Files::Compress(text);
    // Text that doesn't shrink may cost no more than 8 bytes extra, the empty one included.
    CHECK(block.size() <= text.size() + 8);
    CHECK(Files::Decompress(block) == text);
    CHECK_FALSE(Files::Decompress(std::string_view(block).substr(0, block.size() - 1)));
  }
  CHECK_FALSE(Files::Decompress("1234567"));
  CHECK_FALSE(Files::Decompress(std::string("\xff\xff\xff\xff\x04\0\0\0abcd", 12)));  // claims 4 GB
}

TEST_CASE_FIXTURE(Fixture, "the vault opens only what it closed with its own key") {
  const std::string path = folder + "/secret";
  std::string text = "before";
  CHECK(Vault::Load(path, text) == Vault::Result::Missing);
  Files::Write(path, "plain text");
  CHECK(Vault::Load(path, text) == Vault::Result::NotAContainer);
  REQUIRE(Vault::Store(path, "55 coins"));
  CHECK(Files::Read(path)->find("coins") == std::string::npos);
  CHECK(Vault::Load(path, text) == Vault::Result::Ok);
  CHECK(text == "55 coins");

  std::string changed = *Files::Read(path);
  changed.back() ^= 1;
  Files::Write(path, changed);
  CHECK(Vault::Load(path, text) == Vault::Result::Broken);
  Vault::Store(path, "56 coins");
  CHECK(IsOnlyForOwner(folder + "/vault.key"));
  Files::Delete(folder + "/vault.key");
  // The key is kept twice, so the loss is complete only when both are gone.
  Files::Delete(folder + "/vault.key.copy");
  CHECK(Vault::Load(path, text) == Vault::Result::Broken);
  // A load that fails leaves the text alone: it is still that of the last good one, not 56.
  CHECK(text == "55 coins");

  CHECK(Vault::ToBase64("\xff\x01z") == "/wF6");
  CHECK(Vault::FromBase64("/wF6") == "\xff\x01z");
  CHECK_FALSE(Vault::FromBase64("no base64!"));
  CHECK(Vault::Sha256("abc") == "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST_CASE_FIXTURE(Fixture, "preferences last over runs") {
  Preferences::SetInt("level", 12);
  Preferences::SetFloat("volume", 0.1f);
  Preferences::SetText("name", "Mia \"7\"\n");
  Preferences::Flush();
  Preferences::SetInt("level", 13);  // never written
  Preferences::Reload();
  CHECK(Preferences::GetInt("level") == 12);
  // Compared exactly, so the file must hold enough digits to give the same float back.
  CHECK(Preferences::GetFloat("volume") == 0.1f);
  CHECK(Preferences::GetText("name") == "Mia \"7\"\n");
  // A value of another kind counts as none, and the fallback is given.
  CHECK(Preferences::GetInt("name", 5) == 5);
  Preferences::Delete("name");
  CHECK_FALSE(Preferences::Has("name"));
  Preferences::DeleteAll();
  Preferences::Flush();
  Preferences::Reload();
  CHECK_FALSE(Preferences::Has("level"));
}

TEST_CASE_FIXTURE(Fixture, "a slow disk holds up no frame, and has all of it in the end") {
  Engine::Start({.dataFolder = folder});
  const std::string file = folder + "/preferences.json", pipe = file + ".new";
  REQUIRE(mkfifo(pipe.c_str(), 0600) == 0);  // whoever writes into it waits until somebody reads
  std::jthread disk([&pipe] {
    // The first write stands still for half a second, so frames that waited for it would go past
    // the 400 milliseconds checked below.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    std::ifstream(pipe).ignore(1000);
  });
  const auto start = std::chrono::steady_clock::now();
  for (int move = 1; move <= 3; ++move) {
    Preferences::SetInt("move", move);
    Engine::Frame(0.02f, false);
  }
  CHECK(std::chrono::steady_clock::now() - start < std::chrono::milliseconds(400));
  // Has to wait for the disk: right after it, the last value, 3, must be in the file.
  Engine::Pause(true);
  CHECK(Files::Read(file).value_or("").find("3") != std::string::npos);
  Engine::Stop();
}
