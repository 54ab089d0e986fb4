#pragma once

#include <string>
#include <string_view>

#include "shell/account/CloudWait.h"

class Button;
class ClipPlayer;
class Text;
enum class AuthType;
struct Failure;
struct PlayerParts;

// Leads the title scene: greets the player, signs in who has an account elsewhere, and goes home at a tap.
// Its operations stand in four files: those of the scene itself in this one's, the way home in TitlePlay.cpp,
// the room that waits there in TitleRoom.cpp, and accounts with their records in TitleAccount.cpp.
class TitleSceneController final : public CloudWait {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Text> playerNameText;
  Ref<Text> versionText;
  Ref<Button> appleButton;
  Ref<ClipPlayer> uiAnimator;
  Ref<ClipPlayer> cameraAnimation;

  // What each button calls, with its name.
  void OnButtonClicked(std::string_view btnName);
  void UpdateText();
  // Who has an account of a provider needs no button for it.
  void UpdateLoginProviderButton();

  // --- The way home: asks who hasn't told a name yet for one, settles the record with the cloud's and
  // fetches what the room needs.
  void CheckAndLoadDecor();

  // --- Accounts
  void Login(AuthType authType);
  // On the way home, for players who have an account of a provider: finds out whose record counts.
  Routine<> LoadData(Callback<> OnComplete);

 private:
  void NoteFirstVisit();
  void NoteVersion();
  void ChooseFace();

  // --- Before the way home: the cloud's client may still be starting
  void Play();
  void CheckBackendDependency(Callback<bool> OnComplete);
  Routine<> WaitingBackendDependency(Callback<bool> OnComplete);
  void OnDependencyCheckedCompleted(bool hasInitialized);
  void AskForCountry();

  // --- The way home, step by step
  void SettleAccount();
  void Proceed();
  void OnPlayTimeOut();
  Routine<> LoadDecorScene();
  Routine<> PrepareRoom();
  Routine<> AskForFreeDecor();
  Routine<> PrepareFreeDecorRoom();
  Routine<> AskForContest();
  Routine<> OfferContent();
  Routine<> CheckClientDecorData();
  Routine<> EnterHouse();
  void StartManagers();
  RunningRoutine wayHome;
  bool canProceed = false;    // it's known whose record counts
  bool animComplete = false;  // the house has come close
  bool areManagersStarting = false;

  // The account had a record before, which has taken the place of this one.
  void OnRecordTaken();
  void OnRecordRead(PlayerParts copy, Failure failure);
  void OnSettled(const Failure& failure);

  static constexpr float TIMEOUT_TIME = 30;  // seconds of each wait for the cloud
  bool isSettling = false;
};
