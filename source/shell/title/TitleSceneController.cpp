/*
 * Greets the player on the title scene, keeps small facts in the save, and leads a tap on play to
 * the way home. OnFirstFrame fills the texts and the Apple button once and subscribes both to
 * later changes, then notes visit, version and face in the record. Taps come in through
 * OnButtonClicked by the button's name. Play goes straight to CheckAndLoadDecor, or first through
 * CheckBackendDependency, whose answer ends in OnDependencyCheckedCompleted. Most steps share the
 * record in SaveManager, change it through references and then save.
 */
#include "shell/title/TitleSceneController.h"

#include <algorithm>

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/GameConfig.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Patience.h"
#include "engine/Random.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/account/AccountRecord.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<TitleSceneController>;

void TitleSceneController::Describe(Fields& f) {
  f("playerNameText", playerNameText)("versionText", versionText)("appleButton", appleButton);
  f("uiAnimator", uiAnimator)("cameraAnimation", cameraAnimation);
  f.Operation<&TitleSceneController::OnButtonClicked>("OnButtonClicked", this);
}

// Both updates are called directly as well as subscribed, because the events only tell of later
// changes and the scene needs its texts and button now.
void TitleSceneController::OnFirstFrame() {
  LocalizationTable::Instance()->changed.Add(this, &TitleSceneController::UpdateText);
  UpdateText();
  UpdateLoginProviderButton();
  BackendAuthManager::Linked->Add(this, &TitleSceneController::UpdateLoginProviderButton);
  NoteFirstVisit();
  NoteVersion();
  ChooseFace();
  BackendManager::TryTrackLevelReached();
  if (AccountRecord::WasInterrupted())
    Windows().ShowInfo({.title = outside->translate("played_elsewhere_title", "Your game went on"),
                        .message = outside->translate(
                            "played_elsewhere", "You played on another device meanwhile. Tap to go on from there.")});
  // An account without a name here is a known player on a new device.
  const BackendUser* user = BackendManager::User();
  // Only an account that isn't anonymous counts, and only while the local name is empty. A player
  // who already has a name here keeps the flag as it was.
  if (user && !user->IsAnonymous() && SaveManager::publicData().playerName.empty())
    *SaveManager::forceLoadServerData = true;
}

// Tries three forms in turn: the greeting on one line, the name alone on one line, the name alone
// wrapped. It runs again at each change of language, so it builds everything from the record anew.
void TitleSceneController::UpdateText() {
  const std::string& name = SaveManager::publicData().playerName;
  const std::string shownName = name.empty() ? outside->translate("guest", "Guest") : Utilities::TryFixArabicText(name);
  playerNameText->SetText(Utilities::Replace(outside->translate("hello_txt", "Hello, {0}!"), "{0}", shownName));
  // A long name needs the room alone, and one of twenty Japanese letters two lines.
  const float room = playerNameText->object->Rect()->Size().x;
  // Wrapping goes off before measuring, so that both widths are those of a single line and nothing
  // is left over from an earlier call.
  playerNameText->wrap = false;
  if (playerNameText->PreferredSize().x > room) playerNameText->SetText(shownName);
  // The width is measured again, since the text may now be the bare name. With room for 300, a
  // greeting of 340 and a name of 260 end as the name on one line; a name of 320 wraps.
  playerNameText->wrap = playerNameText->PreferredSize().x > room;
  const std::string& commit = Core::Instance()->gameConfig->localBuildConfig.commitID;
  // The first six characters of the commit are enough to tell builds apart: "a1b2c3d4" shows as
  // "Build-a1b2c3". A shorter or empty one is shown as it is.
  versionText->SetText("v " + Device::Version() + " Build-" + commit.substr(0, 6));
}

namespace {

// Newcomers only, and once.
void NoteOnce(bool& isNoted, const char* event) {
  // The flag is a reference into the saved record, so setting it before SaveGame is what makes the
  // event come once across starts. Who has completed the onboarding leaves here with the flag
  // untouched.
  if (isNoted || Core::Instance()->AlreadyCompleteOnboarding()) return;
  WrapperClass::LogEvent(event);
  isNoted = true;
  SaveManager::SaveGame();
}

}  // namespace

void TitleSceneController::NoteFirstVisit() {
  NoteOnce(SaveManager::privateData().notFirstTimeEnterTitleScene, "First Time Enter TitleScene");
}

// Compares for difference, not for order, so an older version or an empty entry counts as a change
// too. The new version is saved at once, and the next start with it logs nothing.
void TitleSceneController::NoteVersion() {
  std::string& known = SaveManager::privateData().gameVersion;
  if (known == Device::Version()) return;
  WrapperClass::LogEvent("update_game");
  known = Device::Version();
  SaveManager::SaveGame();
}

// Everybody has one, if only by chance.
void TitleSceneController::ChooseFace() {
  // Faces are the pictures of the window atlas with "_face" in their names. A face that is still
  // among them stays; an empty or unknown one is replaced by chance. Without any faces there is
  // nothing to choose from, and the record stays as it is.
  std::vector<std::string> faces;
  for (const auto& [name, sprite] : Core::Instance()->windowAtlas)
    if (name.find("_face") != name.npos) faces.push_back(name);
  // This must stay a reference: the choice is written through it, and NoteChange is given the
  // address of the record's own field.
  std::string& face = SaveManager::publicData().profileFaceName;
  if (faces.empty() || std::find(faces.begin(), faces.end(), face) != faces.end()) return;
  face = Random::Choice(faces);
  RecordMirror::NoteChange(&face, RecordMirror::Deed::None);  // nobody has chosen it
  SaveManager::SaveGame();
}

void TitleSceneController::OnButtonClicked(std::string_view btnName) {
  const Core& core = *Core::Instance();
  // While a scene is loading, taps are dropped, so no window or login starts on a scene that is
  // being left.
  if (core.isLoadingScene) return;
  if (btnName == "play") Play();
  if (btnName == "settings") Windows().ShowWindow("AllScene/WSettings");
  if (btnName == "language") Windows().ShowWindow("Title/WChangeLanguage");
  if (btnName == "change_name") Windows().ShowWindow("Title/WChangeName", WChangeNameData());
  if (btnName == "login_fb") Login(AuthType::Facebook);
  if (btnName == "login_apple") Login(AuthType::Apple);
}

// The button shows only if three things hold: nobody is signed in or the user is anonymous, the
// provider is supported here, and the onboarding is complete.
void TitleSceneController::UpdateLoginProviderButton() {
  const BackendUser* user = BackendManager::User();
  appleButton->object->SetActive((!user || user->IsAnonymous()) &&
                                 BackendManager::IsProviderSupported(AuthType::Apple) &&
                                 Core::Instance()->AlreadyCompleteOnboarding());
}

// --- Play, while the cloud's client may still be starting

void TitleSceneController::Play() {
  // A tap while wayHome is still running ends here, before anything is logged or asked.
  if (!wayHome.Done()) return;
  NoteOnce(SaveManager::privateData().notFirstTimeClickPlay, "First Time Click Play");
  const bool needsCloud = BackendManager::IsUsed() && Settings::Get().targetPlatform == TargetPlatform::GooglePlay;
  if (!needsCloud) return CheckAndLoadDecor();
  // The country is asked for right after the check has begun, without waiting for its end; neither
  // needs the other's answer.
  CheckBackendDependency({this, &TitleSceneController::OnDependencyCheckedCompleted});
  AskForCountry();
}

// When no check is running, OnComplete is called before this returns. Otherwise a routine waits
// and calls it later, so callers must be ready for both.
void TitleSceneController::CheckBackendDependency(Callback<bool> OnComplete) {
  if (!BackendManager::Instance()->IsCheckingDependency) return OnComplete(*BackendManager::IsInitialized);
  StartRoutine(WaitingBackendDependency(std::move(OnComplete)));
}

// The callback is taken by value, because the routine goes on after its caller has returned.
Routine<> TitleSceneController::WaitingBackendDependency(Callback<bool> OnComplete) {
  ShowLoading(outside->translate("wait_dependency", "Waiting Dependencies"));
  constexpr double patience = 5;
  // Waits until the check is no longer running, but for 5 seconds at most; false means that the
  // patience ran out first.
  const bool hasEnded = co_await CameWithin(patience, [] { return !BackendManager::Instance()->IsCheckingDependency; });
  // The answer is handed on through CloseLoading's callback, not beside it. The lambda holds
  // copies, since the routine's own variables are gone once it has ended.
  CloseLoading({this, [hasEnded, OnComplete] { OnComplete(hasEnded); }});
}

// With true the way home begins at once. Otherwise the player chooses: retry calls Init again and
// goes home on status 0, continue goes home without the cloud. The back key can't close the
// question, as that would leave it without an answer.
void TitleSceneController::OnDependencyCheckedCompleted(bool hasInitialized) {
  if (hasInitialized) return CheckAndLoadDecor();
  const auto retry = [this] {
    BackendManager::Instance()->IsCheckingDependency = false;
    BackendManager::Instance()->Init({this, [this](int status) {
                                        if (status == 0) CheckAndLoadDecor();
                                      }});
  };
  // The cloud inside the game needs no internet, only its files.
  const bool isOwn = Setup::Text("cloud.address") == "own";
  Windows().ShowInfo(
      {.title = isOwn ? outside->translate("own_cloud_failed", "Playing alone")
                      : outside->translate("dependency_failed", "Checking Dependency Failed"),
       .message =
           isOwn ? outside->translate(
                       "own_cloud_failed_info",
                       "The game can't open its files for teams and events. Try once more, or play on without them.")
                 : outside->translate("internet_failed_info", "Try once more, or play on without a connection."),
       .posButtonText = outside->translate("retry", "Retry"),
       .negButtonText = outside->translate("continue", "Continue"),
       .posAction = {this, retry},
       .negAction = {this, &TitleSceneController::CheckAndLoadDecor},
       .closeableByPressingBack = false});
}

// A known country is never asked for again, and without a user there is only a line in the log.
void TitleSceneController::AskForCountry() {
  if (!SaveManager::publicData().country.empty()) return;
  if (!BackendManager::User()) return Log::Info("Auth is null when try to get player country");
  // Bound to Core and capturing nothing of this scene, so storing the answer doesn't depend on the
  // title scene.
  BackendManager::GetCountry({Core::Instance(), [](const Failure& failure, const std::string& country) {
                                if (failure)
                                  return Log::Warning("Fail to retrieve country data " + failure.messages.front());
                                // The record is looked up when the answer comes, not when the
                                // question is sent.
                                std::string& known = SaveManager::publicData().country;
                                known = country;
                                SaveManager::SaveGame();
                              }});
}
