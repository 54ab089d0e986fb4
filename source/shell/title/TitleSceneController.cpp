#include "shell/title/TitleSceneController.h"

#include "backend/config/GameConfig.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WindowManager.h"

static const Registered<TitleSceneController> registered;

void TitleSceneController::Describe(Fields& f) {
  f("playerNameText", playerNameText)("versionText", versionText);
  f.Operation<&TitleSceneController::OnButtonClicked>("OnButtonClicked", this);
}

void TitleSceneController::OnFirstFrame() {
  LocalizationTable::Instance()->changed.Add(this, &TitleSceneController::UpdateText);
  UpdateText();
  NoteVersion();
}

void TitleSceneController::UpdateText() {
  const std::string& name = SaveManager::playerData().publicData.playerName;
  const std::string shownName = name.empty() ? outside->translate("guest", "Guest") : Utilities::TryFixArabicText(name);
  playerNameText->SetText(Utilities::InReadingOrder({outside->translate("hello_txt", "Hello,"), " ", shownName, "!"}));
  const std::string& commit = Core::Instance()->gameConfig->localBuildConfig.commitID;
  versionText->SetText("v " + Device::Version() + " Build-" + commit.substr(0, 6));
}

void TitleSceneController::NoteVersion() {
  std::string& known = SaveManager::playerData().privateData.gameVersion;
  if (known == Device::Version()) return;
  WrapperClass::LogEvent("update_game");
  known = Device::Version();
  SaveManager::SaveGame();
}

void TitleSceneController::OnButtonClicked(std::string_view btnName) {
  const Core& core = *Core::Instance();
  if (core.isLoadingScene) return;
  if (btnName == "play") CheckAndLoadDecor();
  if (btnName == "settings") core.windowManager->ShowWindow("AllScene/WSettings");
  if (btnName == "language") core.windowManager->ShowWindow("Title/WChangeLanguage");
  if (btnName == "change_name") core.windowManager->ShowWindow("Title/WChangeName", WChangeNameData());
  if (btnName == "login_fb") Login(AuthType::Facebook);
  if (btnName == "login_apple") Login(AuthType::Apple);
}

void TitleSceneController::UpdateLoginProviderButton() {}
