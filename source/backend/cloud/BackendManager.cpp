#include "backend/cloud/BackendManager.h"

#include "engine/Classes.h"
#include "engine/Vault.h"

static const Registered<BackendManager> registered;

RunState<bool> BackendManager::IsInitialized;
RunState<bool> BackendManager::IsOnline;
RunState<std::string> BackendManager::inviteURL;

bool BackendManager::IsAuthLoggedIn() { return false; }
const BackendUser* BackendManager::User() { return nullptr; }
std::string BackendManager::TryGetBackendUserId() { return {}; }

void BackendManager::UpdatePlayerData(CloudValues, Callback<Failure>, bool, bool) {}
void BackendManager::UpdatePlayerDataRaw(CloudValues, Callback<Failure>, bool, bool) {}
void BackendManager::BackupToStorage() {}

void BackendManager::UpdateData(CloudValues, Callback<Failure> onComplete) { onComplete({{"not initialized"}}); }
void BackendManager::UpdateDataRaw(CloudValues, Callback<Failure>) {}

void BackendManager::GenerateInvitationURI(Callback<std::string>) {}

std::string BackendManager::SetTimeout(float seconds, Callback<> action) {
  const std::string id = Vault::RandomId();
  timeOutMap[id] = StartRoutine(RunTimeout(id, seconds, std::move(action)));
  return id;
}

Routine<> BackendManager::RunTimeout(std::string id, float seconds, Callback<> action) {
  co_await Seconds(seconds);
  action();
  timeOutMap.erase(id);
}

void BackendManager::RemoveTimeout(const std::string& id) {
  const auto found = timeOutMap.find(id);
  if (found == timeOutMap.end()) return;
  found->second.Stop();
  timeOutMap.erase(found);
}
