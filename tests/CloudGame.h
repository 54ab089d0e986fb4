#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "CloudFixture.h"
#include "GameFixture.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Json.h"
#include "engine/Setup.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/account/AccountRecord.h"

// A game that was started with a cloud. Every test begins with who plays it signed in. For a certain day both need the
// same time: a CloudFixture that has it, and Clock::SetUtcNow after the start (TestContests.cpp).
struct CloudGame : Game {
  explicit CloudGame(const std::string& address) : address(address) { Begin(); }
  void Begin() {
    Setup::Set("cloud.address", address);
    Core::Instance()->Init();
    Frames(0.1f);
  }
  void Restart() {
    Game::Restart();
    Begin();
  }

  static nlohmann::json Read(const std::string& path) {
    static RunState<std::string> read;
    BackendManager::FetchData<JsonText>(path, Callback<JsonText, Failure>{[](JsonText value, Failure failure) {
                                          *read = failure ? "\"" + failure.messages.front() + "\"" : value.json;
                                        }});
    Frames(0.05f);
    return nlohmann::json::parse(*read, nullptr, false);
  }
  // As Play does, but for a question.
  static Failure Settle(const PlayerParts& copy, bool prefersCloud = false) {
    const RecordChoice choice = AccountRecord::Compare(copy, BackendManager::User()->UserId, prefersCloud);
    if (choice.Decide() == RecordChoice::Winner::Open) return {{"the player has to choose"}};
    return AccountRecord::Settle(copy, choice);
  }

  // The cloud has no node for what is null.
  static nlohmann::json WithoutNulls(const std::string& json) {
    nlohmann::json part = nlohmann::json::parse(json);
    for (auto member = part.begin(); member != part.end();)
      member = member->is_null() ? part.erase(member) : std::next(member);
    return part;
  }
  // What the cloud has of this player's record, and what this game has. Friends and mails come by themselves.
  static nlohmann::json Remote() { return WithoutOthers(Read("users/$uid")); }
  static nlohmann::json Local() {
    const PlayerData& player = SaveManager::playerData();
    return WithoutOthers({{"private", WithoutNulls(Json::Write(player.privateData))},
                          {"public", WithoutNulls(Json::Write(player.publicData))},
                          {"social", WithoutNulls(Json::Write(player.socialData))}});
  }
  static nlohmann::json WithoutOthers(nlohmann::json record) {
    if (record.is_object() && record.contains("social"))
      for (const char* key : {"a", "e", "f", "g"}) record["social"].erase(key);
    return record;
  }

  std::string address;
};
