// How the core starts the way to the cloud, and what it does for who signs in.

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"

// Nobody waits for it: without a cloud the game goes on offline.
void Core::InitBackend() {
  if (!BackendManager::IsUsed()) return;
  BackendAuthManager::SignedIn->Add(this, &Core::OnUserSignedIn);
  BackendManager::BackendInitialized->Add(this, &Core::OnBackendInitialized);
  if (!*BackendManager::IsInitialized) BackendManager::Instance()->Init();
}

namespace {

// A cloud that lost its file knows nobody. What this device has then goes into a new account, as at first.
void OnAccountLost() { BackendManager::Instance()->Auth->SignInAnonymously({}); }

}  // namespace

// Everybody has an account from the first start on.
void Core::OnBackendInitialized(int status) {
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  if (status == 0) auth->Client()->Lost.Add(this, &OnAccountLost);
  if (status == 0 && !auth->IsLoggedIn()) auth->SignInAnonymously({});
}

// What waits to be sent belongs to one account. A new one takes over all that was played before; an older
// one has a record already, which a game that lost its own must not replace.
void Core::OnUserSignedIn() {
  const BackendAuthManager& auth = *BackendManager::Instance()->Auth;
  const std::string& id = auth.GetBackendUser()->UserId;
  std::string& last = SaveManager::playerData().lastBackendId;
  if (!last.empty() && last != id) BackendManager::ClearPendingData();
  last = id;
  HeldWrites::GiveUser(last);
  SaveManager::SaveGame();
  const PlayerData& player = SaveManager::playerData();
  if (auth.Client()->IsNew())
    BackendManager::UpdatePlayerDataRaw({&player.privateData, &player.publicData, &player.socialData},
                                        {this, [client = auth.Client()](Failure) { client->OnFilled(); }});
  else if (!HeldWrites::IsEmpty())
    BackendManager::UpdatePendingPlayerData();
}
