#include "developer/CheatMode.h"

#include <algorithm>

#include "board/levels/LevelData.h"
#include "developer/DebugPanelController.h"
#include "events/RemoteEventManager.h"
#include "foundation/Days.h"
#include "foundation/SaveManager.h"
#include "shell/Settings.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/tasks/TaskManager.h"

// The event that the cloud names for testing is on alone: a quest or the moves collector on any day, the weekend trail
// once the clock is turned to one.
static void ForceEvent() {
  auto& events = RemoteEvents().remoteEventData;
  if (!events || events->debug.empty()) return;
  for (const RemoteEvent event :
       {RemoteEvent::VivuzuDedidu, RemoteEvent::DivevidUzaziruvu, RemoteEvent::MovesCollector})
    events->switches[event].isOn = false;
  events->switches[RemoteEvent::WeeklyEvent].isOn = events->debug == "WE";
  SaveManager::privateData().movesCollectorResetDate = Days::Today();
}

void CheatMode::Activate() {
  SaveManager::privateData().boosterShopProgress.resetDate = {};  // new offers at the next look
  Settings::Get().cheatActivate = true;
  ForceEvent();
  DebugPanelController::Open();
}

int CheatMode::ReachLevel(std::int64_t level) {
  const int next = static_cast<int>(std::clamp<std::int64_t>(level, 1, LevelData::Instance()->CurrentLevelCount()));
  int& won = SaveManager::publicData().currentLevelPlayed;
  won = next - 1;
  Tasks().UpdateAutoPopupData();  // nobody has to be told of the tasks on the way
  SaveManager::SaveGame();
  if (DecorSceneController* home = DecorSceneController::Find()) home->UpdateView();
  return next;
}
