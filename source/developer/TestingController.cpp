/*
 * Lets a tester choose the level to play and export the results. Buttons come in by name through
 * OnButtonClicked; ChangeLevel moves the saved progress by way of CheatMode and shows the level it
 * gets back. PlayM3 stands apart from the window and loads the testing scene directly.
 */
#include "developer/TestingController.h"

#include "board/levels/LevelData.h"
#include "developer/CheatMode.h"
#include "developer/TestingManager.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "foundation/SaveManager.h"
#include "session/LevelKind.h"
#include "session/boosters/WHeadStartBooster.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TooltipManager.h"

template struct Registered<TestingController>;

void TestingController::Describe(Fields& f) {
  f("explanationText", explanationText)("placeholderText", placeholderText)("inputLevelText", inputLevelText);
  f("exportButton", exportButton);
  f.Operation<&TestingController::OnButtonClicked>("OnButtonClicked", this);
}

void TestingController::OnFirstFrame() {
  explanationText->SetText("Input Level (1 - " + std::to_string(LevelData::Instance()->CurrentLevelCount()) + ") : ");
  // The save counts from 0 and the player from 1: a stored 4 is shown as level 5.
  ShowLevel(SaveManager::publicData().currentLevelPlayed + 1);
}

void TestingController::OnButtonClicked(std::string_view name) {
  if (name == "change_level") ChangeLevel();
  // The name is tested first, so other buttons don't use up the one export that this component
  // allows.
  if (name == "export" && !std::exchange(exported, true)) Export();
}

// What isn't a number means the first level.
void TestingController::ChangeLevel() {
  // Stays 0 when the text can't be read.
  std::int64_t level = 0;
  types::ReadNumber(inputLevelText->Value(), level);
  SaveManager::playerData().consecutiveFailCount = 0;
  // Shows the level that was reached, which needn't be the one typed.
  ShowLevel(CheatMode::ReachLevel(level));
  // The component has to stand below a WHeadStartBooster, whose title names the level.
  object->GetAbove<WHeadStartBooster>()->ShowTitle();
}

void TestingController::ShowLevel(int level) {
  placeholderText->SetText(std::to_string(level));
  inputLevelText->SetValue(std::to_string(level));
}

void TestingController::Export() {
  TestingManager::SaveTestingData();
  // The red button shows that the export has been used.
  exportButton->object->GetBelow<Image>()->sprite = Core::Instance()->WindowSprite("red_button");
}

void TestingController::PlayM3() {
  Core& core = *Core::Instance();
  // Input stays blocked until the scene is loaded and the callback frees it, so no tap lands in
  // between.
  core.SetBlockInput(true);
  Tooltips().KillAllTweenAndDeactive();
  Coins().KillAllTweenAndDeactive();
  LevelKind::Begin();
  core.LoadScene(SceneID::TestingScene, {.then = [] { Core::Instance()->SetBlockInput(false); }});
}
