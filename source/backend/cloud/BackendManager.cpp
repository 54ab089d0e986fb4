/*
 * Brings up the game's link to its cloud and keeps it running. Init settles the address, starts a
 * server in the game's own process where the setting asks for it, and leaves the rest to the
 * CheckDependency routine, which builds the services, tells the waiting callers and then sets
 * IsInitialized. From then on OnFrame moves the own server's clock, and a change of the connection
 * sets IsOnline and sends the held writes. The questions about the signed-in player pass through
 * Instance() and answer "nobody" while a link of that chain is missing.
 */
#include "backend/cloud/BackendManager.h"

#include "backend/auth/BackendAuthManager.h"
#include "backend/auth/BackendProviderManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendFunctionsManager.h"
#include "backend/cloud/Claims.h"
#include "backend/cloud/CloudAddress.h"
#include "backend/cloud/FrameWrites.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/config/RemoteConfigManager.h"
#include "backend/http/HttpClient.h"
#include "cloud/CloudServer.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Setup.h"
#include "engine/Vault.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/Settings.h"
#include "shell/account/AccountRecord.h"

template struct Registered<BackendManager>;

RunState<bool> BackendManager::IsInitialized;
RunState<bool> BackendManager::IsOnline;
RunState<bool> BackendManager::IsDestroying;
RunState<Event<int>> BackendManager::BackendInitialized;
RunState<std::string> BackendManager::inviteURL;

namespace {
constexpr int available = 0, other = 7;  // of the client's states
}  // namespace

BackendManager::BackendManager() = default;
BackendManager::~BackendManager() = default;

// --- Start

bool BackendManager::IsUsed() { return !Setup::Text("cloud.address").empty(); }

std::string BackendManager::Endpoint(const std::string& name) {
  const std::string place = Setup::Text("cloud." + name);
  // A setting with "://" in it is a whole address and is taken as it is. Anything else is a place
  // below the cloud's address: "files/" gives address + "/files/".
  return place.find("://") == place.npos ? Instance()->address + "/" + place : place;
}

void BackendManager::Init(Callback<int> onComplete) {
  // Init may be called again, so the handler is taken off before it is added; otherwise it could
  // be subscribed twice.
  BackendAuthManager::SignedIn->Remove(this, &BackendManager::OnSignedIn);
  BackendAuthManager::SignedIn->Add(this, &BackendManager::OnSignedIn);
  // A caller turned away here isn't called back: onComplete is dropped.
  if (!IsUsed() || IsCheckingDependency || Settings::Get().targetPlatform != TargetPlatform::GooglePlay) return;
  OnInitializeComplete = std::move(onComplete);
  IsCheckingDependency = true;
  if (!writes) writes = object->Add<FrameWrites>();
  address = CloudAddress::Spell(Setup::Text("cloud.address"));
  // Set afresh for each try: the 7 of an earlier failed start would otherwise make CheckDependency
  // skip the services again. It must come before StartOwnCloud, which may set it to 7.
  dependencyStatus = available;
  // Must run before CheckDependency, since it replaces the address that the services are given
  // there.
  if (address == CloudAddress::own) StartOwnCloud();
  IsCheckingDependency = false;
  Log::Debug("Backend dependency status: " + std::to_string(dependencyStatus));
  StartRoutine(CheckDependency());
}

// In the game's own process, with its file in the player's folder. Its players have well-known names, so nobody else on
// this machine may sign in.
void BackendManager::StartOwnCloud() {
  // The server asks for the time through `now`, so ownCloudTime has to be set first; it would
  // still be 0 at the first start.
  MoveOwnClock();
  // One key for both sides: the server gets it here and Auth gets it in CheckDependency.
  ownKey = Vault::RandomId();
  std::string error;
  ownCloud = CloudServer::Start({.data = Files::Data(),
                                 .content = Files::Built() + "/bundles",
                                 .seeds = Files::Assets() + "/cloud/seeds.json",
                                 .now = [this] { return ownCloudTime.load(); },
                                 .replacesDamaged = true,
                                 .key = ownKey},
                                "127.0.0.1", 0, error);
  // The marker `own` gives way to the address where the server really answers. That's why
  // CheckDependency asks ownCloud, not the address, which kind of cloud this is.
  if (ownCloud) return void(address = ownCloud->Address());
  Log::Error("[BackendManager] The game's own cloud can't start: " + error);
  // The services then stay unbuilt and IsInitialized stays false, while the callers are told 7.
  dependencyStatus = other;
}

// The game's own cloud lives in the same time as the game, with what a developer added to it. What is due there
// comes by itself, without a request of the player's.
void BackendManager::MoveOwnClock() {
  const auto added = static_cast<double>(SaveManager::playerData().addedTime);
  // The old value is kept to measure the jump. A usual frame moves the clock by some milliseconds;
  // an hour added by a developer moves it by 3,600,000, far beyond the limit of 60,000 below.
  const std::int64_t before = ownCloudTime.exchange(Clock::UtcNow().AddMinutes(added).UnixMilliseconds());
  if (!ownCloud || !DB) return;
  // Whoever turned the clock may have ended the token.
  if (std::abs(ownCloudTime - before) > 60'000) Auth->Client()->DropToken();
  const std::int64_t due = ownCloud->NextDueWork();
  // Asks once for each due time. With work due at 5000 and the clock at 5010, the exchange returns
  // 0 and the DB is asked; in the next frame it returns 5000 and nothing happens. The clock is
  // compared first, so that a time still to come isn't remembered as asked for.
  if (due <= ownCloudTime && std::exchange(askedForWork, due) != due) DB->LookForEvents();
}

Routine<> BackendManager::CheckDependency() {
  co_await While([this] { return IsCheckingDependency; });
  if (dependencyStatus == available) {
    // The own server's address is known only once it runs, so its fixed name serves as the realm.
    const std::string realm = ownCloud ? CloudAddress::own : address;
    providerManager = std::make_unique<BackendProviderManager>();
    Auth = std::make_unique<BackendAuthManager>();
    Auth->Init(providerManager.get(), address, realm, ownKey);
    // Works with Auth's client, so Auth must have been built and initialized before.
    DB = std::make_unique<BackendDbManager>(*Auth->Client(), address);
    DB->Init();
    Functions = std::make_unique<BackendFunctionsManager>();
    rcManager = std::make_unique<RemoteConfigManager>();
    DB->Listen(".info/connected", {this, &BackendManager::OnConnection});
  }
  // The member is emptied before the call, so a callback that starts Init again can leave a new
  // one there.
  const Callback<int> onComplete = std::exchange(OnInitializeComplete, {});
  // Whoever is told here still finds IsInitialized false: UpdatePlayerData only holds its values
  // at this point, and they are sent further down.
  onComplete(dependencyStatus);
  (*BackendInitialized)(dependencyStatus);
  if (dependencyStatus != available) co_return;
  *IsInitialized = true;
  // If the connection was reported before IsInitialized was set, OnConnection's own attempt
  // returned at once, so the held writes are sent from here.
  if (!HeldWrites::IsEmpty()) UpdatePendingPlayerData();
  Claims::AskAgain();
}

void BackendManager::OnFrame() {
  // With a fixed step, what the last frame has sent is answered before the cloud's clock goes on.
  if (ownCloud) HttpClient::Instance()->Wait();
  MoveOwnClock();
  if (*IsInitialized && providerManager) providerManager->CallUpdateCallback();
}

void BackendManager::OnDisabled() {
  // DB exists whenever IsInitialized is set, as CheckDependency builds it first. After
  // IsDestroying is set, User() answers with none.
  if (*IsInitialized) DB->GoOffline();
  *IsDestroying = true;
}

void BackendManager::OnQuit() { OnDisabled(); }

void BackendManager::OnPause(bool paused) {
  if (!paused) AccountRecord::LookAgain();
}

// --- The connection

void BackendManager::OnConnection(Snapshot connected) {
  *IsOnline = Utilities::ToLower(connected.json) == "true";
  Log::Debug(*IsOnline ? "The cloud is connected" : "The cloud is not connected");
  if (!*IsOnline) AccountRecord::Doubt();
  if (!*IsOnline) return;
  if (!HeldWrites::IsEmpty()) UpdatePendingPlayerData();
  Claims::AskAgain();
}

void BackendManager::CheckInternetConnection(Callback<> onComplete) {
  if (*IsOnline || !DB) return onComplete();
  DB->FetchDirectly(".info/connected", {this, [onComplete](Snapshot connected, Failure) {
                                          *IsOnline = Utilities::ToLower(connected.json) == "true";
                                          // The failure isn't looked at: whatever doesn't read
                                          // "true", in capitals or not, counts as offline.
                                          onComplete();
                                        }});
}

bool BackendManager::IsAwaited(int listener) {
  const auto& database = Instance()->DB;
  return database && database->IsAwaited(listener);
}

// --- Who is signed in

void BackendManager::OnSignedIn() { inviteURL->clear(); }

bool BackendManager::IsAuthLoggedIn() { return User() != nullptr; }

const BackendUser* BackendManager::User() {
  // Instance() comes last in this condition, so that it isn't asked for once the game is ending.
  const BackendManager* manager = IsUsed() && !*IsDestroying ? Instance() : nullptr;
  return manager && manager->Auth && manager->Auth->IsLoggedIn() ? manager->Auth->GetBackendUser() : nullptr;
}

std::string BackendManager::TryGetBackendUserId() {
  const BackendUser* user = outside->isServerTimeKnown() ? User() : nullptr;
  return user ? user->UserId : std::string();
}

bool BackendManager::IsProviderSupported(AuthType type) {
  const BackendManager* manager = Instance();
  return manager && manager->providerManager && manager->providerManager->SignInSupported(type);
}

Failure BackendManager::CheckIfCanUpdatedata() {
  if (!*IsInitialized || *IsDestroying) return {{"Cloud not initialized"}};
  if (!User()) return {{"User not authenticated"}};
  // An empty Failure tests as false, which the callers' `if (const Failure failure = ...)` relies
  // on.
  return {};
}

// --- Waits

std::string BackendManager::SetTimeout(float seconds, Callback<> action) {
  const std::string id = Vault::RandomId();
  timeOutMap[id] = StartRoutine(RunTimeout(id, seconds, std::move(action)));
  return id;
}

// The id and the action are taken by value, since the routine outlives the call of SetTimeout.
Routine<> BackendManager::RunTimeout(std::string id, float seconds, Callback<> action) {
  co_await Seconds(seconds);
  action();
  timeOutMap.erase(id);
}

void BackendManager::RemoveTimeout(const std::string& id) {
  const auto found = timeOutMap.find(id);
  // The id of a wait that has already run out is no longer in the map, and is ignored.
  if (found == timeOutMap.end()) return;
  found->second.Stop();
  timeOutMap.erase(found);
}

void BackendManager::ClearTimeout() {
  // The map is emptied before the first wait is stopped, so the loop runs over a list that nobody
  // else can change.
  for (auto& [id, timeOut] : std::exchange(timeOutMap, {})) timeOut.Stop();
}
