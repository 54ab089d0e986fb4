// What the player presses at home.

#include <map>

#include "backend/cloud/BackendManager.h"
#include "board/levels/LevelData.h"
#include "economy/lives/LifeManager.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Utils.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/LevelStar.h"

namespace {

// A window that a button opens. Large ones first clear the screen.
struct Opening {
  std::string_view window;
  bool clearsScreen = false;
  std::string data = {};
  std::string report = {};
};

const std::map<std::string_view, Opening> openings{
    {"lives", {"Decor/WMoreLives"}},
    {"settings", {"AllScene/WSettings"}},
    {"shop", {"Decor/WShop"}},
    {"achievement", {"Decor/WAchievement"}},
    {"prestige", {"Decor/WPrestige"}},
    {"room", {"Decor/WDecorRooms"}},
    {"changeroom", {"Decor/WChangeRoom", true}},
    {"event_help", {"Decor/WDesignContestHelp"}},
    {"star", {"Decor/WCoreLoop"}},
    {"task", {"Decor/WTask"}},
    {"mail", {"Decor/WInbox", false, "mail"}},
    {"login bonus", {"Decor/WBonus", true, {}, "Click Login Bonus"}},
    {"leaderboard", {"Decor/WLeaderboard"}},
    {"seasonal_currency", {"Decor/WSeasonLoop", true}},
};

}  // namespace

bool DecorSceneController::Opens(std::string_view button) {
  const auto opening = openings.find(button);
  return opening != openings.end() && Templates::Find("Windows/" + std::string(opening->second.window));
}

void DecorSceneController::OnButtonClicked(std::string_view name) {
  Core& core = *Core::Instance();
  if (core.isLoadingScene || blockClick || isAnimatingSketch || core.windowManager->CurrentActiveWindow()) return;
  core.tooltipManager->HideTooltipImmediately();

  using Act = void (DecorSceneController::*)();
  static const std::map<std::string_view, Act> acts{
      {"play", &DecorSceneController::Play},
      {"star_box", &DecorSceneController::OpenStarBox},
      {"sketch", &DecorSceneController::ShowSketch},
      {"observe", &DecorSceneController::Observe},
      {"screenshot", &DecorSceneController::TakeScreenshot},
      {"leaderboard", &DecorSceneController::CheckLeaderboard},
      {"team", &DecorSceneController::CheckTeam},
  };
  if (const auto act = acts.find(name); act != acts.end()) return (this->*act->second)();
  if (name == "loyalty_program") return LoyaltyFunctions::ShowLoyaltyView();
  if (!Opens(name)) return;
  const Opening& opening = openings.at(name);
  if (opening.clearsScreen) TweenOutAllUI();
  core.windowManager->ShowWindow(opening.window, opening.data.empty() ? std::any() : std::any(opening.data),
                                 name != "changeroom");
  if (!opening.report.empty()) WrapperClass::LogEvent(opening.report);
  alreadyShowWTask |= name == "task";
}

// --- The way into a level

void DecorSceneController::Play() {
  WindowManager& windows = *Core::Instance()->windowManager;
  Core::Instance()->dialogueManager->DialogueEvent("play_button_clicked");
  if (!LifeManager::Instance().CanPlay()) return;
  PlayerData& player = SaveManager::playerData();
  if (LevelData::Instance()->HasPassedNormalLeveling() && !*hasShowedMaxLevelNotif &&
      !player.privateData.dontShowMaxLevelNotif) {
    *hasShowedMaxLevelNotif = true;
    windows.ShowWindow("Decor/WMaxLevelNotif");
    player.privateData.lastMaxLevelReached = LevelData::Instance()->CurrentLevelCount();
    SaveManager::SaveGame();
    return BackendManager::UpdatePlayerData({&player.privateData.lastMaxLevelReached});
  }
  LevelData::Instance()->CurrentLevelType = BuildConfig::LevelType::Normal;
  constexpr const char* headStart = "Decor/WHeadStartBooster";
  if (!Templates::Find(std::string("Windows/") + headStart)) return PlayM3();
  windows.ShowWindow(headStart);
}

// --- Small ones

void DecorSceneController::OpenStarBox() {
  Core& core = *Core::Instance();
  if (!LevelStar::Instance().HasReachedBoxTarget()) {
    core.windowManager->ShowWindow("Decor/WStarBoxInfo");
    return;
  }
  core.dialogueManager->DialogueEvent("star_box_clicked");
  LevelStar::Instance().ShowWindow({this, &DecorSceneController::UpdateView});
}

void DecorSceneController::ShowSketch() {
  StartRoutine(RollSketch());
  Core::Instance()->dialogueManager->DialogueEvent("sketch_button_clicked");
}

// Teams are closed for now.
void DecorSceneController::CheckTeam() {
  ExplainAbove("Team", outside->translate("teams", "Teams"),
               outside->translate("team_maintenance", "Teams is disabled for maintenance"));
}

void DecorSceneController::CheckLeaderboard() {
  constexpr int levelToUnlock = 30;
  if (SaveManager::playerData().publicData.currentLevelPlayed + 1 >= levelToUnlock) {
    Core::Instance()->windowManager->ShowWindow("Decor/WLeaderboard");
    return;
  }
  ExplainAbove(
      "Ranking", outside->translate("leaderboard", "Leaderboard"),
      Utils::FormatText(outside->translate("unlock_at_level", "Unlock at level {0}"), {std::to_string(levelToUnlock)}));
}

void DecorSceneController::ExplainAbove(std::string_view button, std::string_view title, std::string_view text) const {
  Core::Instance()->tooltipManager->ShowTooltip(title, text, object->FindBelow(button)->Position() + Vector2{0, 0.8f},
                                                TooltipArrow::BOTTOM, 500, 0.5f, 4, TooltipTheme::Black);
}
