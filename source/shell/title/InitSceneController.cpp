/*
 * Takes the first scene from the question of consent to the title. OnFirstFrame leads either to
 * LoadGDPR, which waits for the player to agree, or straight to StartScene; both ways end in
 * LoadNextScene. That routine starts the core, then awaits the cloud, its content and missing
 * fonts one after the other. stepsDone and ShowProgress keep the bar in line with it, also when
 * progress arrives by callback.
 */
#include "shell/title/InitSceneController.h"

#include "backend/bundles/LanguagePack.h"
#include "backend/config/GameConfig.h"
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
#include "shell/Onboarding.h"
#include "shell/SceneID.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WChangeLanguage.h"

template struct Registered<InitSceneController>;

void InitSceneController::Describe(Fields& f) {
  f("bar", bar)("loadingText", loadingText)("commitIdText", commitIdText);
}

// --- Consent

void InitSceneController::OnFirstFrame() {
  AdMediation::Instance()->RequireConsentOptIn({this, &InitSceneController::LoadGDPR},
                                               {this, &InitSceneController::StartScene});
}

void InitSceneController::LoadGDPR() {
  bar->object->SetActive(false);
  // core.Init hasn't run at this point, so the language is chosen here, before the dialog is made.
  Core::Instance()->SpeakLanguageOfDevice();
  auto* dialog = Templates::Make("InitScene/Kestrova GDPR", object)->Get<GDPRUIController>();
  dialog->GDPRAccept.Add(this, &InitSceneController::DataConsentAccepted);
}

void InitSceneController::DataConsentAccepted() {
  WrapperClass::SetConsent(true);
  bar->object->SetActive(true);
  StartScene();
}

// --- The way to the title

void InitSceneController::StartScene() { StartRoutine(LoadNextScene()); }

Routine<> InitSceneController::LoadNextScene() {
  co_await NextFrame();  // the picture is seen before the work begins
  Core& core = *Core::Instance();
  core.Init();
  // A new record has deleted all preferences, and older games noted no more than the language.
  if (AdMediation::Instance()->HasConsent()) Preferences::SetInt(Constants::PP_PASSED_GDPR, 1);
  // Runs on the core and isn't awaited, so the start doesn't wait for it.
  core.StartRoutine(LanguagePack::FetchForOthers());
  FinishStep();
  SwitchSounds();
  commitIdText->SetText(core.gameConfig->localBuildConfig.commitID.substr(0, 6));
  // Noted before the switch to English, as OfferFonts needs the player's own language later.
  const std::string language = LocalizationTable::Instance()->CurrentLanguage();
  const bool lacksFonts = !LanguagePack::InstallKept(language);
  if (lacksFonts) LocalizationTable::Instance()->SetCurrentLanguage("EN");
  loadingText->SetText(outside->translate("loading_txt", "LOADING..."));
  Onboarding::Pass(Constants::PASSED_CORE);
  // Begun before AskCloud so that both run side by side; AwaitContent calls it again, which does
  // nothing once content is set.
  BeginContent();
  co_await AskCloud();
  FinishStep();
  co_await AwaitContent();
  FinishStep();
  if (lacksFonts) co_await OfferFonts(language);
  FinishStep();
  Onboarding::Pass(Constants::PASSED_BACKEND_DEPENDENCY);
  Onboarding::Pass(Constants::PASSED_BACKEND_REMOTE_CONFIG);
  core.LoadScene(SceneID::TitleScene,
                 {.onProgress = {this, &InitSceneController::ShowProgress}, .withLoadingScreen = false});
}

void InitSceneController::SwitchSounds() {
  const PlayerData& player = SaveManager::playerData();
  AudioManager::Instance()->ToggleBGMMute(!player.muteMusic);
  AudioManager::Instance()->ToggleSFXMute(!player.muteSound);
}

// Without them the game speaks English from now on.
Routine<> InitSceneController::OfferFonts(std::string language) {
  // Either reply ends the wait, which has no time limit. language is taken by value, so it lasts
  // until then.
  const Reply<> isThere, isRefused;
  LanguagePack::Offer(language, isThere.To(this), isRefused.To(this));
  co_await Until([&] { return isThere() || isRefused(); });
  WChangeLanguage::UpdateLanguage(isThere() ? language : "EN");
}

void InitSceneController::FinishStep() {
  ++stepsDone;
  ShowProgress(0);
}

void InitSceneController::ShowProgress(float part) {
  // part is the share of the current step: with 2 steps done and 3 of 6 packages, (2 + 0.5) / 5
  // fills half the bar.
  constexpr float steps = 5;
  bar->SetValue((static_cast<float>(stepsDone) + part) / steps);
}
