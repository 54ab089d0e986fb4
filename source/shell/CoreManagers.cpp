// How the core starts the managers that need the internet.

#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Log.h"
#include "engine/Patience.h"
#include "engine/Reply.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "events/RemoteEventManager.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "social/friends/FriendsManager.h"
#include "social/inbox/MailManager.h"
#include "social/teams/TeamManager.h"
#include "social/tournaments/TournamentManager.h"

RunState<bool> Core::hasInitInternetRequiredManagers;
RunState<bool> Core::hasInitAmazonRequiredManagers;

namespace {

// What was started before is ready at once; the callers' windows stay long enough to be seen.
void TellSoon(Core* core, const Callback<>& onComplete) {
  Later(core, 0.5f, [onComplete] { onComplete(); });
}

// The very first run begins without them: before a level is won there is nothing to ask the cloud for. One that began
// with a single level has all but the tournaments.
void StartInFirstRun() {
  if (!BackendManager::IsUsed() ||
      SaveManager::publicData().currentLevelPlayed < TournamentManager::LEVEL_TO_SHOW_MINI_TOURNAMENT)
    return;
  if (*Core::hasInitInternetRequiredManagers)
    Tournaments().Init({});
  else
    Core::Instance()->InitManagersOnceOnline();
}
const Feature managersFeature("managers", {.onHomeVisit = &StartInFirstRun});

// Waits for the manager's answer, be it a no. A service that doesn't answer holds nobody up: it may come later.
template <class Manager>
Routine<> Start(Ref<Manager> manager, void (Manager::*init)(Callback<bool>) = &Manager::Init) {
  constexpr double patience = 3;
  const Reply<bool> isReady;
  (manager.Get()->*init)(isReady.To(manager.Get()));
  if (!co_await CameWithin(patience, isReady))
    Log::Warning("[Core] " + std::string(ClassName<Manager>()) + " doesn't answer and is passed over");
}

}  // namespace

void Core::InitInternetRequiredManagers(Callback<> onComplete, bool forceInit) {
  if (*hasInitInternetRequiredManagers && !forceInit) return TellSoon(this, onComplete);
  StartRoutine(InitInternetRequiredManagersCor(std::move(onComplete)));
}

void Core::InitManagersOnceOnline() {
  awaitedConnection.Stop();
  awaitedConnection = StartRoutine(AwaitConnection());
}

// A newcomer's sign-up may get lost while the connection stands: it's asked for again.
Routine<> Core::AwaitConnection() {
  constexpr double halfMinute = 30;
  const auto isThere = [] { return *BackendManager::IsOnline && !BackendManager::TryGetBackendUserId().empty(); };
  while (!co_await CameWithin(halfMinute, isThere)) OnConnectionChanged(*BackendManager::IsOnline);
  remoteEventManager->Init();
  InitInternetRequiredManagers({});
}

void Core::InitAmazonRequiredManagers(Callback<> onComplete) {
  if (*hasInitAmazonRequiredManagers) return TellSoon(this, onComplete);
  StartRoutine(InitAmazonRequiredManagersCor(std::move(onComplete)));
}

Routine<> Core::InitInternetRequiredManagersCor(Callback<> onComplete) {
  const int level = SaveManager::publicData().currentLevelPlayed;
  if (level <= 0) {
    onComplete();
    co_return;
  }
  // All ask the cloud at once: one after the other would take a distant one many times as long.
  std::vector<std::pair<std::string, RunningRoutine>> started;
  const auto start = [&](const char* status, auto manager) {
    started.emplace_back(status, StartRoutine(Start(manager)));
  };
  start("init_friend_manager", friendsManager);
  start("init_mail_manager", mailManager);
  start("", teamManager);
  if (level >= TournamentManager::LEVEL_TO_SHOW_MINI_TOURNAMENT) start("init_tournament_manager", tournamentManager);
  if (level >= SeasonalManager::LEVEL_TO_UNLOCK) start("init_seasonal_manager", seasonalManager);
  for (const auto& [status, manager] : started) {
    if (!status.empty()) OnInternetReqManagerInitEvent(status);
    co_await manager;
  }
  *hasInitInternetRequiredManagers = true;
  co_await NextFrame();
  onComplete();
}

Routine<> Core::InitAmazonRequiredManagersCor(Callback<> onComplete) {
  co_await Start(seasonalManager, &SeasonalManager::InitDataFromLocal);
  co_await Start(remoteEventManager, &RemoteEventManager::InitDataFromLocal);
  *hasInitAmazonRequiredManagers = true;
  co_await NextFrame();
  onComplete();
}

void Core::ReAddAllInternetRequiredManagers(Callback<> onComplete) {
  const auto replace = [this]<class T>(Ref<T>& manager) {
    manager->Destroy();
    manager = object->Add<T>();
  };
  *hasInitInternetRequiredManagers = false;
  replace(friendsManager);
  replace(mailManager);
  replace(teamManager);
  replace(tournamentManager);
  onComplete();
}
