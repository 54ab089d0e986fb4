/*
 * Shows the player's settings and carries out what is pressed there. OnFirstFrame fills the window
 * and subscribes to later changes; OnButtonClick turns a button's name into a method or an account
 * provider. What the account buttons show is worked out anew from BackendManager whenever
 * UpdateLoginProviderButton runs, also when an account gets linked. Changes go straight into the
 * save or the settings, so closing the window has nothing left to store.
 */
#include "shell/windows/WSettings.h"

#include <map>

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Text.h"
#include "engine/Toggle.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/Settings.h"
#include "shell/TooltipManager.h"
#include "shell/language/LocalizationTable.h"
#include "shell/widgets/PlayerView.h"
#include "shell/windows/ExitConfirmation.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WSettings>;

namespace {

// Explains what lies there; `height` is that of the object, up or down.
void Explain(const SceneObject& place, float height, const std::string& text, TooltipArrow arrow, float width) {
  Tooltips().ShowTooltip("", text, place.Position() + Vector2{0, height}, arrow, width, 0.5f, 4, TooltipTheme::Black);
}

// The rectangle has its size in the object's own units, while tooltips are placed by world
// position. A height of 200 at a scale of 0.01 gives 2.
float HeightOf(const SceneObject& shown) { return shown.Rect()->Size().y * shown.WorldScale().y; }

}  // namespace

void WSettings::Describe(Fields& f) {
  SoundSwitches::Describe(f);
  f("skipTutorialCheck", skipTutorialCheck)("languageLabel", languageLabel)("profilePicture", profilePicture);
  f("UIDGO", UIDGO)("UIDText", UIDText)("copyGO", copyGO)("connectText", connectText);
  f("socialButton", socialButton)("appleButton", appleButton)("googleButton", googleButton);
  f("organicText", organicText);
  f.Operation<&WSettings::OnButtonClick>("OnButtonClick", this);
}

void WSettings::OnFirstFrame() {
  SoundSwitches::OnFirstFrame();
  // Set before the handler is added, so that filling the window doesn't save the game and play the
  // click.
  skipTutorialCheck->SetOn(SaveManager::playerData().skipTutorial);
  skipTutorialCheck->changed.Add(this, &WSettings::TakeSkipTutorial);
  languageLabel->SetText(LocalizationTable::NameOf(LocalizationTable::Instance()->CurrentLanguage()));
  UpdateUserId();
  Repeat(this, 1, 1, [this] { UpdateUserId(); }).RealTime();  // on the title the cloud may tell it late
  object->GetBelow<PlayerView>()->ShowOwn();
  UpdateLoginProviderButton();
  BackendAuthManager::Linked->Add(this, &WSettings::UpdateLoginProviderButton);
  ShowForDevelopers();
}

void WSettings::OnDestroy() {
  // A tooltip isn't part of this window and could outlast it. While the game quits it is left
  // alone.
  if (!*Core::isQuitting) Tooltips().HideTooltipImmediately();
}

// --- What is shown

void WSettings::UpdateUserId() {
  // The first line gets the odd character: an ID of 7 is split into 4 and 3. An empty ID hides the
  // whole block.
  const std::string id = BackendManager::TryGetBackendUserId();
  UIDGO->SetActive(!id.empty());
  // Two lines are large enough to be read.
  UIDText->SetText(id.substr(0, (id.size() + 1) / 2) + "\n" + id.substr((id.size() + 1) / 2));
}

void WSettings::UpdateLoginProviderButton() {
  // The three buttons come first, because the text above them depends on whether the Google button
  // ended up active.
  ShowProvider(*socialButton, AuthType::Facebook);
  ShowProvider(*appleButton, AuthType::Apple);
  ShowProvider(*googleButton, AuthType::Google);
  const BackendUser* user = BackendManager::User();
  // The accounts of the game's own cloud lie beside the save, and go with it.
  connectText->SetText(BackendManager::Instance()->HasOwnCloud()
                           ? outside->translate("game_for_each", "Several players on this computer?")
                           : outside->translate("keep_game_safe", "Keep your game safe:"));
  // A missing user counts like an anonymous one. Once an account is connected, the invitation
  // goes, even if the Google button stays to log out.
  connectText->object->SetActive(googleButton->object->IsActive() && !(user && !user->IsAnonymous()));
}

// Who has connected an account sees only that one. The social network has an invitation of its own.
void WSettings::ShowProvider(Button& button, AuthType provider) {
  // Without a user there is no auth to ask, and both flags below are false, as for a guest.
  const BackendAuthManager* auth = BackendManager::User() ? BackendManager::Instance()->Auth.get() : nullptr;
  const bool isConnected = auth && !auth->IsAnonymous();
  const bool isLinked = auth && auth->IsUserLinkedTo(provider);
  // A guest is offered Apple and Google but not Facebook. A player linked to Apple sees just the
  // Apple button, which then reads "Log out".
  const bool isOffered = isConnected ? isLinked : provider != AuthType::Facebook;
  // Being offered isn't enough: the provider must be supported here and the onboarding completed.
  button.object->SetActive(isOffered && BackendManager::IsProviderSupported(provider) &&
                           Core::Instance()->AlreadyCompleteOnboarding());
  button.object->GetBelow<Text>(true)->SetText(isLinked ? outside->translate("logout", "Log out")
                                                        : outside->translate("connect", "Connect"));
}

void WSettings::ShowForDevelopers() {
  const Core& core = *Core::Instance();
  const auto word = [](bool is) { return is ? "True" : "False"; };
  // Both conditions must hold, so the text stays hidden at level 1 even with cheats on.
  organicText->object->SetActive(Settings::Get().cheatActivate && SaveManager::publicData().currentLevelPlayed >= 2);
  organicText->SetText(std::string("Organic:") + word(core.organicPlayer) +
                       ";\nSpender:" + word(core.IsSpenderBaseOnStatus()));
}

void WSettings::ShowChangeProfileTooltip() {
  const SceneObject& picture = *profilePicture;
  // Above it, as the player's name lies below.
  Explain(picture, HeightOf(picture) / 2 - 0.5f,
          outside->translate("change_profile_desc", "Change profile picture here"), TooltipArrow::BOTTOM, 500);
  // Counted and saved with each showing, so the count outlives a restart.
  ++SaveManager::privateData().changeProfilePictureTooltipShowedCount;
  SaveManager::SaveGame();
}

// --- Buttons

void WSettings::OnButtonClick(std::string_view name) {
  // Done before the action, since CopyUserId and WriteToUs show tooltips of their own, which would
  // vanish at once if this came later.
  Tooltips().HideTooltipImmediately();
  using Act = void (WSettings::*)();
  static const std::map<std::string_view, Act> acts{
      {"player_name", &WSettings::ChangeName}, {"language", &WSettings::ChangeLanguage},
      {"copy", &WSettings::CopyUserId},        {"contact", &WSettings::WriteToUs},
      {"spender", &WSettings::SwitchSpender},
  };
  static const std::map<std::string_view, AuthType> providers{
      {"facebook", AuthType::Facebook}, {"apple", AuthType::Apple}, {"google", AuthType::Google}};
  // A name found in a map ends the call, so the comparisons below see only the rest. An unknown
  // name does nothing more.
  if (const auto act = acts.find(name); act != acts.end()) return (this->*act->second)();
  if (const auto provider = providers.find(name); provider != providers.end()) return PressProvider(provider->second);
  if (name == "close") Windows().CloseActiveWindow();
  if (name == "credits") Windows().ShowWindow("AllScene/WCredits");
  // For computers: a phone has keys for both, and its settings no such buttons.
  if (name == "mainmenu") Core::Instance()->LoadScene(SceneID::TitleScene, {.withLoadingScreen = false});
  if (name == "exit") ExitConfirmation::Ask();
}

void WSettings::TakeSkipTutorial(bool skips) {
  SaveManager::playerData().skipTutorial = skips;
  SaveManager::SaveGame();
  AudioManager::PlayEffect("button_click");
}

void WSettings::ChangeName() { Windows().ShowWindow("Title/WChangeName", WChangeNameData{}); }

void WSettings::ChangeLanguage() {
  WindowManager& windows = Windows();
  // The order matters: CloseActiveWindow closes whichever window is active, and after ShowWindow
  // that would be the new one. Changing the name, by contrast, leaves the settings open.
  windows.CloseActiveWindow();
  windows.ShowWindow("Title/WChangeLanguage");
}

void WSettings::CopyUserId() {
  // Takes the ID from its source, as the text on screen has a line break in the middle.
  Device::SetClipboard(BackendManager::TryGetBackendUserId());
  Explain(*copyGO, HeightOf(*copyGO), outside->translate("user_uid_copied_to_clipboard", "Your ID is copied."),
          TooltipArrow::BOTTOM, 200);
}

// The address can be read, too: who has mails in a browser has no program that opens.
void WSettings::WriteToUs() {
  Core::Instance()->ReportProblem();
  const SceneObject& button = *object->FindBelow("Contact");
  Explain(button, HeightOf(button) / 2 - 0.5f, Setup::Text("publisher.support"), TooltipArrow::BOTTOM_LEFT, 500);
}

void WSettings::PressProvider(AuthType provider) {
  const BackendAuthManager* auth = BackendManager::User() ? BackendManager::Instance()->Auth.get() : nullptr;
  // One button serves both ways: an account that isn't linked, or a missing user, leads to the
  // login, and a linked one to the question below. Pressing alone logs nobody out; LogOut runs as
  // the action of the confirmation.
  if (!auth || !auth->IsUserLinkedTo(provider)) return LoginOrLinkAccount(provider);
  // Both cases share their English words but have keys of their own, so a translation can tell
  // them apart.
  const bool isSocial = provider == AuthType::Facebook;
  Windows().ShowWindow(
      "AllScene/WConfirmation",
      WConfirmationData{
          .title = isSocial ? outside->translate("logout_from_fb", "Log out?")
                            : outside->translate("logout_general", "Log out?"),
          .description = isSocial
                             ? outside->translate("facebook_logout_info",
                                                  "Your game is safe in your account. Log in any time to play on.")
                             : outside->translate("general_logout_info",
                                                  "Your game is safe in your account. Log in any time to play on."),
          .confirmAction = {this, &WSettings::LogOut},
          .confirmText = outside->translate("logout", "Log out"),
          .declineText = outside->translate("cancel", "Cancel")});
}

void WSettings::SwitchSpender() {
  // A reference, so that the flip below changes the setting itself. It isn't written to the save
  // here.
  bool& isForced = Settings::Get().forceSpender;
  isForced = !isForced;
  // Shows the new state at once, as nothing else here refreshes that text.
  ShowForDevelopers();
}
