/*
 * Turns the cloud's own connection flag into an event and a yes-or-no answer, both of which bridge
 * short losses.
 */
#include "backend/config/ConnectionManager.h"

#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "shell/Core.h"

template struct Registered<ConnectionManager>;

ConnectionManager& Connections() { return *Core::Instance()->connectionManager; }

static constexpr float graceSeconds = 2;

void ConnectionManager::OnFirstFrame() {
  if (BackendManager::IsUsed()) StartRoutine(Watch());
}

Routine<> ConnectionManager::Watch() {
  // The database is reached through the instance, so listening has to wait for the initialization.
  co_await Until([] { return *BackendManager::IsInitialized; });
  BackendManager::Instance()->DB->Listen("/.info/connected", {this, &ConnectionManager::OnValue});
}

void ConnectionManager::OnValue(Snapshot value) {
  connected = value.json == "true";
  Log::Debug(connected ? "Backend connected" : "Backend disconnected");
  // Each new value cancels the loss still waiting to be told: back after one second, listeners
  // hear true and never the false.
  tellingLoss.Kill();
  if (connected) return BackendConnectionChanged(true);
  disconnectTime = Clock::RealTime();
  tellingLoss = Later(this, graceSeconds, [this] { BackendConnectionChanged(connected); });
}

bool ConnectionManager::IsConnected() const { return connected || Clock::RealTime() - disconnectTime < graceSeconds; }
