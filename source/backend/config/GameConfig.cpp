/*
 * Gives out the session's switches at once, the local ones at first, and fetches the cloud's in
 * the background until a fetch succeeds.
 */
#include "backend/config/GameConfig.h"

#include <utility>

#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Json.h"

template struct Registered<GameConfig>;

void GameConfig::OnCreate() { BackendManager::BackendInitialized->Add(this, &GameConfig::OnBackendInitialized); }

// The switches are read once somebody is signed in, whom the cloud lets read them.
void GameConfig::OnBackendInitialized(int status) {
  if (status == 0) GetSessionConfig();
}

const SessionConfig& GameConfig::GetSessionConfig() {
  if (remoteSessionConfig) return *remoteSessionConfig;
  // The order of the two tests matters: isAsking is set only when a request really goes out, and
  // while it's set no second one follows.
  if (*BackendManager::IsInitialized && !std::exchange(isAsking, true))
    BackendManager::FetchRemoteSessionConfiguration({this, [this](Snapshot snapshot, Failure failure) {
                                                       // Cleared on failure too, so the next call of
                                                       // GetSessionConfig asks again.
                                                       isAsking = false;
                                                       // Read into a fresh object, so JSON that fails
                                                       // halfway never reaches remoteSessionConfig.
                                                       SessionConfig read;
                                                       if (!failure && snapshot &&
                                                           Json::Read(snapshot.json, read).empty())
                                                         remoteSessionConfig = read;
                                                     }});
  return localSessionConfig;
}
