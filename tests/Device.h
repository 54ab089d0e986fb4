#pragma once

#include <string>

#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "foundation/SaveFile.h"
#include "shell/account/AccountRecord.h"

// A device of somebody with an account. It can be put down, or its battery ends.
class Device {
 public:
  explicit Device(const std::string& address) : address(address) {}
  void Open() {
    Engine::Start({.dataFolder = folder.path});
    Setup::Set("cloud.address", address);
    Core::Instance()->Init();
    Game::Frames(0.2f);
    if (BackendManager::User()->IsAnonymous()) {
      BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", "Mira"});
      Game::Frames(0.2f);
    }
    BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure failure) {
      if (!failure) AccountRecord::Settle(copy, false);
    }});
    Game::Frames(0.3f);
    int& level = SaveManager::playerData().publicData.currentLevelPlayed;
    if (level == 0) {  // a start would reset the gems
      level = 5;
      SaveManager::SaveGame();
    }
    Game::Frames(0.2f);
  }
  void Close(bool isKilled) {
    SaveFile::Finish();
    const std::string save = folder.path + "/playerData.sav", kept = Files::Read(save).value_or("");
    Engine::Stop();
    if (isKilled) Files::Write(save, kept);
  }

 private:
  const Folder folder;
  const std::string address;
};
