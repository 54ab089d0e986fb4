#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"
#include "engine/Log.h"

class Dropdown;
class LogPages;
class PanelController;
class Text;
class TextInput;
class Toggle;

// Tools for developers, above everything else on the screen: give items, turn the game's clock, win the level,
// and watch the log, the dates and the frame rate. Four panels slide in and out by themselves. Players never have it.
class DebugPanelController final : public Component {
 public:
  // Makes it when there is none yet, and shows it.
  static void Open();

  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view buttonName);

  Ref<PanelController> debugPanelPC;  // the commands
  Ref<PanelController> overlayDebugTextPC;
  Ref<PanelController> fpsCounterPC;
  Ref<PanelController> cheatDatePC;
  Ref<LogPages> overlayDebugText;
  Ref<Text> cheatDateText;
  Ref<Toggle> tutorialToggle;
  Ref<Toggle> unlockFeaturesToggle;
  Ref<Toggle> testIapAndAdsToggle;
  Ref<Toggle> analyticModeToggle;
  Ref<Dropdown> addItemDropdown;
  Ref<TextInput> addItemInput;

 private:
  void Bind(Toggle& toggle, bool& setting);
  void OnAddItemFilterChanged(int index);
  void OnLogged(Log::Level level, std::string message);
  void UpdateDateText();

  // --- Commands
  void Close();
  void ToggleCommands();
  void ToggleDates();
  void ToggleFrameRate();
  void ToggleLog();
  void AddItem();
  void ResetDate();
  void CompleteLevel();
  void SwitchMondayOff();
  void SwitchWednesdayOff();
  void UpdateRank();
};
