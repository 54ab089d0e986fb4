#include "developer/CheatMode.h"

#include <algorithm>

#include "board/levels/LevelData.h"
#include "developer/DebugPanelController.h"
#include "engine/Fields.h"
#include "events/RemoteEventManager.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/Days.h"
#include "foundation/SaveManager.h"
#include "shell/Settings.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/tasks/TaskManager.h"

// "weeklyevent_level_3" is the third set of the weekend's levels; 0 for what names none.
static int SetOfWeekend(std::string_view bundle) {
  constexpr std::string_view beginning = "weeklyevent_level_";
  std::int64_t set = 0;
  constexpr int sets = 7;
  const bool isNumber = bundle.starts_with(beginning) && types::ReadNumber(bundle.substr(beginning.size()), set);
  return isNumber && set >= 1 && set <= sets ? static_cast<int>(set) : 0;
}

// The event that the cloud names for testing is on alone, whatever the day.
static void ForceEvent() {
  auto& events = RemoteEvents().remoteEventData;
  if (!events || events->debug.empty()) return;
  for (const RemoteEvent event :
       {RemoteEvent::VivuzuDedidu, RemoteEvent::DivevidUzaziruvu, RemoteEvent::MovesCollector})
    events->switches[event].isOn = false;
  events->switches[RemoteEvent::WeeklyEvent].isOn = events->debug == "WE";
  SaveManager::privateData().movesCollectorResetDate = Days::Today();
  if (events->debug == "WE") WeeklyEvent::Instance().HoldToday(SetOfWeekend(events->weeklySet));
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
