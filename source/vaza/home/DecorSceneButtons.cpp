// What the player presses at home.

#include <functional>
#include <map>

#include "board/levels/LevelData.h"
#include "economy/lives/LifeManager.h"
#include "economy/shop/WShop.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "events/seasonal/WSeasonLoop.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Utils.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButtons.h"
#include "vaza/home/RoomAlone.h"
#include "vaza/home/WayIntoLevel.h"

namespace {

// What stands fixed on the screen, beside the buttons that features announce.
const std::map<std::string_view, const char*> windows{
    {"lives", "Decor/WMoreLives"},
    {"settings", "AllScene/WSettings"},
    {"achievement", "Decor/WAchievement"},
    {"prestige", "Decor/WPrestige"},
    {"event_help", "Decor/WDesignContestHelp"},
    {"star", "Decor/WCoreLoop"},
};

}  // namespace

// Looks the name up in a fixed order: acts of the home itself, the shop, the fixed windows, then
// the buttons that features announce. An earlier match hides a later one, and an unknown name does
// nothing.
void DecorSceneController::OnButtonClicked(std::string_view name) {
  const Core& core = *Core::Instance();
  if (core.isLoadingScene || blockClick || isAnimatingSketch || Windows().CurrentActiveWindow()) return;
  Tooltips().HideTooltipImmediately();

  using Home = DecorSceneController;
  // Built once for the run, while each visit has its own controller; so the entries take the
  // controller as an argument and capture nothing.
  static const std::map<std::string_view, std::function<void(Home&)>> acts{
      {"play", &Home::Play},
      {"sketch", &Home::ShowSketch},
      {"observe", [](const Home& home) { home.object->Get<RoomAlone>()->Show(); }},
      {"seasonal_currency", [](const Home&) { WSeasonLoop::Show(); }},
      {"screenshot", [](const Home& home) { home.object->Get<RoomAlone>()->TakePhoto(); }},
  };
  if (const auto act = acts.find(name); act != acts.end()) return act->second(*this);
  if (name == "gems") return WShop::OpenAt(ShopCategories::GemsPack);
  if (const auto window = windows.find(name); window != windows.end())
    return void(Windows().ShowWindow(window->second));
  if (const HomeButton::Looks* button = HomeButton::Find(name)) Press(*button);
}

void DecorSceneController::Press(const HomeButton::Looks& button) const {
  if (HomeButton::IsLocked(button)) {
    // Levels count from 0 in opensAt: 9 is shown to the player as level 10.
    const std::string when = outside->translate("unlock_at_level", "Unlocks at level {0}");
    return ExplainButton(button.name, outside->translate(button.title, ""),
                         Utils::FormatText(when, {std::to_string(button.opensAt + 1)}));
  }
  // An announced button without a window has to bring a tap, which is called here unchecked by a
  // window.
  if (!button.window) return button.tap();
  Windows().ShowWindow(button.window);
}

// Does nothing for an unknown button or one that isn't visible, so callers needn't ask first.
void DecorSceneController::ExplainButton(std::string_view name, std::string_view title, std::string_view text) const {
  const SceneObject* button = buttons->Get(name);
  if (!button || !button->IsActiveInTree()) return;
  // Away from the edge that it stands at.
  const Vector2 place = PanelController::RestingPlace(*button);
  const bool isHigh = place.y > -3;
  const TooltipArrow arrow = !isHigh ? TooltipArrow::AUTO : place.x < 0 ? TooltipArrow::RIGHT : TooltipArrow::LEFT;
  // A button at (-5, 1) gets its bubble at (-4.2, 1), towards the middle; a low one at (2, -4)
  // gets it above, at (2, -3.2).
  const Vector2 edge = !isHigh ? Vector2{0, 0.8f} : Vector2{place.x < 0 ? 0.8f : -0.8f, 0};
  const float offset = isHigh ? 0 : 0.5f;  // to the side it would lead back over the button
  Tooltips().ShowTooltip(title, text, place + edge, arrow, 500, offset, 4, TooltipTheme::Black);
}

// --- The way into a level

void DecorSceneController::Play() {
  WindowManager& windows = Windows();
  // Raised before lives are checked, so a dialogue that waits for this press goes on even when no
  // level can start.
  Dialogues().DialogueEvent("play_button_clicked");
  if (!LifeManager::Instance().CanPlay()) return;
  PlayerData& player = SaveManager::playerData();
  // Shown once in a run and not to those who declined it. This press ends with the notice; the
  // next one goes past it to the level.
  if (LevelData::Instance()->HasPassedNormalLeveling() && !*hasShowedMaxLevelNotif &&
      !player.privateData.dontShowMaxLevelNotif) {
    *hasShowedMaxLevelNotif = true;
    windows.ShowWindow("Decor/WMaxLevelNotif");
    player.privateData.lastMaxLevelReached = LevelData::Instance()->CurrentLevelCount();
    return SaveManager::SaveGame();
  }
  // Set before both ways on, because PlayM3() starts whatever type was chosen last.
  LevelData::Instance()->CurrentLevelType = BuildConfig::LevelType::Normal;
  constexpr const char* headStart = "Decor/WHeadStartBooster";
  // Without a template for the booster window there is nothing to ask, and the level starts at
  // once.
  if (!Templates::Find(std::string("Windows/") + headStart)) return PlayM3();
  windows.ShowWindow(headStart);
}

void DecorSceneController::PlayM3() {
  // A second tap must not pay a second life, and the title may be on its way.
  if (isLoadingM3 || Core::Instance()->isLoadingScene) return;
  // The first flag stops a second start and keeps the panels from coming back in
  // MakeRoomForWindows(); the second stops the other buttons.
  isLoadingM3 = blockClick = true;
  // Both what is coming up and what still waits is dropped, so that nothing opens over the way
  // into the level.
  RemovePopUpCor();
  popUpActionList->clear();
  StartRoutine(object->Get<WayIntoLevel>()->Go());
  Core::Instance()->SetBlockInput(true);
}

// --- Small ones

void DecorSceneController::ShowSketch() {
  // The roll is started before dialogues hear of the press, so a line that follows finds it under
  // way.
  StartRoutine(RollSketch());
  Dialogues().DialogueEvent("sketch_button_clicked");
}
