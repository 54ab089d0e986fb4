#include "shell/title/InitSceneController.h"

#include "backend/bundles/LanguagePack.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Preferences.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/AdMediation.h"
#include "services/GDPRUIController.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WChangeLanguage.h"

static const Registered<InitSceneController> registered;

void InitSceneController::Describe(Fields& f) { f("bar", bar)("loadingText", loadingText); }

void InitSceneController::OnFirstFrame() {
  AdMediation::Instance()->RequireConsentOptIn({this, &InitSceneController::ShowConsentDialog},
                                               {this, &InitSceneController::Continue});
}

void InitSceneController::ShowConsentDialog() {
  bar->object->SetActive(false);
  auto* dialog = Templates::Make("InitScene/Kestrova GDPR", object)->Get<GDPRUIController>();
  dialog->GDPRAccept.Add(this, &InitSceneController::OnConsentGiven);
}

void InitSceneController::OnConsentGiven() {
  WrapperClass::SetConsent(true);
  Preferences::SetInt(Constants::PP_PASSED_GDPR, 1);
  bar->object->SetActive(true);
  Continue();
}

void InitSceneController::Continue() {
  LanguagePack::InstallKept();
  StartRoutine(LoadNextScene());
}

Routine<> InitSceneController::LoadNextScene() {
  co_await NextFrame();  // the picture is seen before the work begins
  Core::Instance()->Init();
  SwitchSounds();
  AskForFonts();
  co_await While([this] { return isAskingForFonts; });
  loadingText->SetText(outside->translate("loading_txt", "LOADING..."));
  Core::Instance()->LoadScene(SceneID::TitleScene, nullptr, {this, &InitSceneController::ShowProgress}, {}, {}, false);
}

// A language whose letters can't be drawn yet can't ask for them either: the question comes in English.
void InitSceneController::AskForFonts() {
  const std::string language = LocalizationTable::Instance()->CurrentLanguage();
  if (LanguagePack::HasFonts(language)) return;
  isAskingForFonts = true;
  LocalizationTable::Instance()->SetCurrentLanguage("EN");
  const auto goOnIn = [this](const std::string& chosen) {
    WChangeLanguage::UpdateLanguage(chosen);
    isAskingForFonts = false;
  };
  LanguagePack::Offer(language, {this, [=] { goOnIn(language); }}, {this, [=] { goOnIn("EN"); }});
}

void InitSceneController::SwitchSounds() {
  const PlayerData& player = SaveManager::playerData();
  AudioManager::Instance()->ToggleBGMMute(!player.muteMusic);
  AudioManager::Instance()->ToggleSFXMute(!player.muteSound);
}

void InitSceneController::ShowProgress(float part) { bar->SetValue(part); }
