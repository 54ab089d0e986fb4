#pragma once

#include <string_view>

#include "engine/Callback.h"
#include "shell/windows/SoundSwitches.h"

class Button;
class Text;
enum class AuthType;

// The player's settings: sounds, language, name and picture, and the account that keeps the game safe.
class WSettings final : public SoundSwitches {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnDestroy() override;
  void OnButtonClick(std::string_view name);

  // --- What the window shows; to be called when it has changed
  void UpdateUserId();
  void UpdateLoginProviderButton();

  // --- The player's account, in WSettingsAccount.cpp
  // Links the anonymous account to one of a provider, or signs in to the game that it belongs to.
  void LoginOrLinkAccount(AuthType authType);
  void LogOut();
  // Begins a new player, who keeps the settings of this device.
  static void ResetGame(Callback<> OnComplete = {});

  // Tells where to change the picture.
  void ShowChangeProfileTooltip();

  Ref<Toggle> skipTutorialCheck;
  Ref<Text> languageLabel;
  Ref<SceneObject> profilePicture;
  Ref<SceneObject> UIDGO;
  Ref<Text> UIDText;
  Ref<SceneObject> copyGO;
  Ref<Text> connectText;
  Ref<Button> socialButton;
  Ref<Button> appleButton;
  Ref<Button> googleButton;
  Ref<Text> organicText;

 private:
  void TakeSkipTutorial(bool skips);
  void OnLinked();
  void OnRecordTaken();
  void ShowProvider(Button& button, AuthType provider);
  void ShowForDevelopers();

  void ChangeName();
  void ChangeLanguage();
  void CopyUserId();
  void WriteToUs();
  void PressProvider(AuthType provider);
  void SwitchSpender();
};
