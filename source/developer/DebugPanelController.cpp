/*
 * Turns the names of pressed buttons into commands for developers. OnButtonClick looks a name up
 * in a table and calls the method, which slides one of four panels or acts on the clock, the
 * items, the level, the quests or the rank. The toggles write straight into the settings. The log
 * takes another way: the handler on the Core's object calls OnLogged, which passes the message to
 * the log pages. OnFirstFrame makes these connections, so the references to panels and widgets
 * must be set before it.
 */
#include "developer/DebugPanelController.h"

#include <map>

#include "backend/cloud/BackendManager.h"
#include "board/SessionInfo.h"
#include "developer/DeveloperClock.h"
#include "developer/DeveloperItems.h"
#include "developer/GlobalLogHandler.h"
#include "developer/LogPages.h"
#include "engine/Classes.h"
#include "engine/Dropdown.h"
#include "engine/Fields.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/Toggle.h"
#include "engine/Tween.h"
#include "events/quests/QuestManagerV2.h"
#include "session/rules/LevelRule.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/Settings.h"

template struct Registered<DebugPanelController>;

void DebugPanelController::Describe(Fields& f) {
  f("debugPanelPC", debugPanelPC)("overlayDebugTextPC", overlayDebugTextPC)("fpsCounterPC", fpsCounterPC);
  f("cheatDatePC", cheatDatePC)("overlayDebugText", overlayDebugText)("cheatDateText", cheatDateText);
  f("tutorialToggle", tutorialToggle)("unlockFeaturesToggle", unlockFeaturesToggle);
  f("testIapAndAdsToggle", testIapAndAdsToggle)("analyticModeToggle", analyticModeToggle);
  f("addItemDropdown", addItemDropdown)("addItemInput", addItemInput);
  f.Operation<&DebugPanelController::OnButtonClick>("OnButtonClick", this);
}

// The Core must exist when the panel has to be made, because it is hung on the Core's top layer. A
// panel that is there already is just made active again, with the log it has gathered.
void DebugPanelController::Open() {
  static RunState<Ref<DebugPanelController>> panel;
  if (!*panel)
    *panel = Templates::Make("AllScene/Debug Panel", Core::Instance()->topLayerCanvasGO)->Get<DebugPanelController>();
  (*panel)->object->SetActive(true);
}

void DebugPanelController::OnFirstFrame() {
  // Has to be a reference: the toggles keep references to its fields, and with a local copy they
  // would write into memory that is gone after this method.
  Settings& settings = Settings::Get();
  Bind(*tutorialToggle, settings.showTutorials);
  Bind(*unlockFeaturesToggle, settings.unlockAllFeatures);
  Bind(*testIapAndAdsToggle, settings.testIapAndAds);
  Bind(*analyticModeToggle, settings.enableAnalytics);

  // The options come first, as the handler looks up the chosen name among them by its index.
  addItemDropdown->options = DeveloperItems::Names();
  addItemDropdown->changed.Add(this, &DebugPanelController::OnAddItemFilterChanged);
  // Called by hand for the first item, so that its usual amount stands in the field before
  // anything is chosen: "Money" puts 1000 there.
  OnAddItemFilterChanged(0);

  Core::Instance()->object->GetOrAdd<GlobalLogHandler>()->logged.Add(this, &DebugPanelController::OnLogged);
  UpdateDateText();
  // The dates move on without any command, so the text is written again and again.
  Repeat(this, 1, 1, [this] { UpdateDateText(); }).RealTime().Id("global");
}

// For the rest of the run.
void DebugPanelController::Bind(Toggle& toggle, bool& setting) {
  // Set before the handler is added; otherwise showing the stored value could already slide the
  // panel out.
  toggle.SetOn(setting);
  toggle.changed.Add(this, [this, &setting](bool isOn) {
    debugPanelPC->TweenOut();
    setting = isOn;
  });
}

// --- Items

void DebugPanelController::OnAddItemFilterChanged(int index) {
  // Replaces whatever was typed before: choosing "Star" puts 100 there. An index outside the
  // options throws.
  addItemInput->SetValue(std::string(DeveloperItems::UsualAmount(addItemDropdown->options.at(index))));
}

void DebugPanelController::AddItem() {
  // Some items move the clock, so the dates are written anew at once: "hour" with 2 puts it 120
  // minutes forward.
  DeveloperItems::Add(addItemDropdown->options.at(addItemDropdown->Value()), addItemInput->Value());
  UpdateDateText();
}

// --- The clock and the log

void DebugPanelController::UpdateDateText() { cheatDateText->SetText(DeveloperClock::Text()); }

void DebugPanelController::ResetDate() {
  DeveloperClock::Reset();
  UpdateDateText();
}

// An error shows itself.
void DebugPanelController::OnLogged(Log::Level level, std::string message) {
  // The log slides in only while this object is active and the log isn't in yet. The message is
  // appended in either case, so it can be read later.
  if (level == Log::Level::Error && object->IsActive() && !overlayDebugTextPC->IsIn()) overlayDebugTextPC->TweenIn();
  overlayDebugText->Append(level, message);
}

// --- Commands

void DebugPanelController::OnButtonClick(std::string_view buttonName) {
  using Panel = DebugPanelController;
  // The keys have to match the names that the buttons send letter for letter, spaces included.
  // They are views of literals, so they stay valid as long as the map.
  static const std::map<std::string_view, void (Panel::*)()> commands{
      {"close", &Panel::Close},
      {"toggle", &Panel::ToggleCommands},
      {"cheat_date", &Panel::ToggleDates},
      {"fps", &Panel::ToggleFrameRate},
      {"debug_text", &Panel::ToggleLog},
      {"add", &Panel::AddItem},
      {"reset_cheat_date", &Panel::ResetDate},
      {"level_complete", &Panel::CompleteLevel},
      {"off _monday_funday", &Panel::SwitchMondayOff},
      {"off_whoopee_wednesday", &Panel::SwitchWednesdayOff},
      {"update_rank", &Panel::UpdateRank},
  };
  // A name that isn't in the table does nothing.
  if (const auto command = commands.find(buttonName); command != commands.end()) (this->*command->second)();
}

// One button both shows and hides: the present state decides the direction.
static void Slide(PanelController& panel) { panel.IsIn() ? panel.TweenOut() : panel.TweenIn(); }

void DebugPanelController::Close() { debugPanelPC->TweenOut(); }

void DebugPanelController::ToggleCommands() {
  // A press during the slide is ignored, so a movement isn't turned round halfway.
  if (!debugPanelPC->IsTweening()) Slide(*debugPanelPC);
}

void DebugPanelController::ToggleDates() {
  if (!debugPanelPC->IsTweening()) Slide(*cheatDatePC);
}

void DebugPanelController::ToggleFrameRate() {
  // Asked before Close, because Close itself sets this panel moving.
  if (debugPanelPC->IsTweening()) return;
  Close();
  Slide(*fpsCounterPC);
}

void DebugPanelController::ToggleLog() {
  // Asks the log's own panel, since an error may be sliding it in at this very moment.
  if (overlayDebugTextPC->IsTweening()) return;
  Close();
  Slide(*overlayDebugTextPC);
}

void DebugPanelController::CompleteLevel() {
  // Outside a level there may be no session, or one without a rule; then the button does nothing.
  if (SessionInfo::current && SessionInfo::current->rule) SessionInfo::current->rule->Complete();
}

// The two quest commands only switch off; no command in the table switches a quest on again.
void DebugPanelController::SwitchMondayOff() {
  QuestManagerV2::Instance().ForceSetActivation(QuestManagerV2::QuestType::VivuzuDedidu, false);
}
void DebugPanelController::SwitchWednesdayOff() {
  QuestManagerV2::Instance().ForceSetActivation(QuestManagerV2::QuestType::DivevidUzaziruvu, false);
}

void DebugPanelController::UpdateRank() { BackendManager::ForceUpdateRank(); }
