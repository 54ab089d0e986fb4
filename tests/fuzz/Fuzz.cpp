#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <string_view>

#include "cloud/Cloud.h"
#include "cloud/Refusal.h"
#include "cloud/Request.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Vault.h"
#include "foundation/PlayerData.h"
#include "foundation/Requirements.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"

// Feeds damaged texts to the readers of all that comes from files or from the cloud. An error is a
// fine answer; a crash, or anything that the sanitizers see, is not. READER names the one to test;
// a new one is a function here and a folder of good texts in seeds/.

namespace {

// A wrapped block as it stands in a save, before it became text.
void Save(std::string_view block) {
  const std::string save = Files::Data() + "/playerData.sav";
  Files::Write(save, Vault::ToBase64(block));
  SaveManager::Init(SaveManager::LoadGame());
  Files::Delete(save + ".unreadable1");
}

void Record(std::string_view json) {
  PlayerData player;
  if (Json::Read(json, player).empty()) Json::Write(player);
}

void Rewards(std::string_view text) {
  for (int format = 0; format <= static_cast<int>(ParseRegularFormat::Quest); ++format) try {
      Utilities::ParseRegular(text, static_cast<ParseRegularFormat>(format));
    } catch (const std::exception&) {
    }
}

void Requirements(std::string_view text) {
  try {
    Utilities::CheckRequirements(0, text);
  } catch (const std::exception&) {
  }
}

// "PUT /tree/users/ID.json", a new line and the body, asked by somebody who is signed in.
void CloudRequest(std::string_view text) {
  static std::string error;
  static const std::unique_ptr<Cloud> cloud = Cloud::Open(
      {.data = Files::Data(), .seeds = Files::Assets() + "/cloud/seeds.json", .now = [] { return 0; }}, error);
  static const std::string account = cloud->Respond(Request("POST", "/accounts/new")).body;
  const std::size_t line = std::min(text.find('\n'), text.size()), blank = std::min(text.find(' '), line);
  try {
    Request request(std::string(text.substr(0, blank)),
                    text.substr(std::min(blank + 1, line), line - std::min(blank + 1, line)));
    request.body = text.substr(std::min(line + 1, text.size()));
    request.token = nlohmann::json::parse(account)["token"];
    for (std::string& segment : request.path)
      if (segment == "ID") segment = nlohmann::json::parse(account)["id"];
    cloud->Respond(request);
  } catch (const Refusal&) {
  }
}

const std::map<std::string_view, void (*)(std::string_view)> readers = {{"request", CloudRequest},
                                                                        {"save", Save},
                                                                        {"record", Record},
                                                                        {"rewards", Rewards},
                                                                        {"requirements", Requirements}};

}  // namespace

// What the readers keep must never meet what a player saved on this machine.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
  static const std::string folder = std::filesystem::temp_directory_path() / ("lorvane-fuzz-" + Vault::RandomId());
  Files::SetData(folder);
  std::atexit([] { std::filesystem::remove_all(folder); });
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
  static const auto read = readers.at(std::getenv("READER"));
  read({reinterpret_cast<const char*>(data), size});
  return 0;
}
