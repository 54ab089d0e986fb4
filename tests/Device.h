#pragma once

#include <functional>
#include <string>

#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/http/HttpClient.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/IBlockClick.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/TestPurchaseDialog.h"
#include "engine/World.h"
#include "foundation/SaveFile.h"
#include "shell/account/TwoGames.h"
#include "shell/windows/WInfo.h"

// A device of somebody with an account. It can be put down, or its battery ends, or it gets an old save back.
class Device {
 public:
  explicit Device(const std::string& address) : address(address) {}
  void Open(void (*onStart)() = nullptr, void (*beforeInit)() = nullptr) {
    Engine::Start({.dataFolder = folder.path});
    if (beforeInit) beforeInit();
    Setup::Set("cloud.address", address);
    Core::Instance()->Init();
    Game::Frames(0.2f);
    if (onStart) onStart();
    if (BackendManager::User()->IsAnonymous()) {
      BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", "Mira"});
      Game::Frames(0.2f);
    }
    BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure failure) {
      if (!failure) Settle(copy);
    }});
    Game::Frames(0.3f);
    int& level = SaveManager::publicData().currentLevelPlayed;
    if (level == 0) {  // a start would reset the gems
      level = 5;
      SaveManager::SaveGame();
    }
    Game::Frames(0.2f);
  }
  // Who has to choose goes on with the further game, or as a test says.
  static inline std::function<bool(const PlayerParts&, const RecordChoice&)> takesCopy;
  static void Settle(const PlayerParts& copy) {
    const RecordChoice choice = AccountRecord::Compare(copy, BackendManager::User()->UserId, false);
    const auto settle = [copy](const RecordChoice& chosen) { AccountRecord::Settle(copy, chosen); };
    TwoGames::Ask(choice, copy, {BackendManager::Instance(), settle});
    if (choice.Decide() != RecordChoice::Winner::Open) return;
    const bool isOther = takesCopy ? takesCopy(copy, choice) : choice.there > choice.here;
    World::Find<WInfo>()->OnButtonClick(isOther ? "pos" : "neg");
  }
  void Close(bool isKilled) {
    SaveFile::Finish();
    const std::string save = folder.path + "/playerData.sav", kept = Files::Read(save).value_or("");
    Engine::Stop();
    if (isKilled) Files::Write(save, kept);
  }
  std::string Save() const { return SaveFile::Finish(), Files::Read(folder.path + "/playerData.sav").value_or(""); }
  void Restore(const std::string& save) const { Files::Write(folder.path + "/playerData.sav", save); }

  static void BuyGems() {
    struct Seller final : Component, IBlockClick {};
    Seller* seller = SceneObject::Make("Seller")->Add<Seller>();
    Purchases().BuyIAP("s_gems", seller, {seller, [](const ShopDataRow& row) { Purchases().GivePurchase(row); }});
    World::Find<TestPurchaseDialog>()->Buy();
  }

  // Until the next start, what the game writes may be late or lost, or the answer to it. `chance(20)` is true in 20 of
  // a hundred cases.
  template <class Chance>
  static void SpoilNetwork(const Chance& chance) {
    *HttpClient::trouble = [chance](const HttpRequest& request) {
      if (request.method == "GET" || request.address.ends_with("/events")) return HttpClient::Trouble{};
      return HttpClient::Trouble{.delay = chance(20) ? 0.2f : 0, .isLost = chance(15), .answerIsLost = chance(25)};
    };
  }

  const Folder folder;

 private:
  const std::string address;
};
