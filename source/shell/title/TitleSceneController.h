#pragma once

#include <string>
#include <string_view>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/RequestResult.h"
#include "engine/Callback.h"
#include "engine/Component.h"

class Text;
class WLoading;

// Leads the title scene: greets the player, signs in who has an account elsewhere, and goes home at a tap.
// Its operations stand in three files: those of the scene itself in this one's, the way home in
// TitlePlay.cpp, and what becomes of accounts and their records in TitleAccount.cpp.
class TitleSceneController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Text> playerNameText;
  Ref<Text> versionText;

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
  // The account had a record before, which takes the place of this one.
  void SignInComplete(RequestResult<BackendUser> requestResult);
  // The anonymous account became the provider's, and this record stays. Then the way home goes on.
  void FirstTimeLinkComplete(RequestResult<BackendUser> requestResult);
  void FetchSaveData();
  // Sends the whole record if the cloud's copy lacks some of it.
  void CheckShouldSyncData();
  // On the way home, for who has an account of a provider: finds out whose record counts.
  Routine<> LoadData(Callback<> OnComplete);

 private:
  void NoteVersion();
  void GoHome();

  // --- Waiting for the cloud
  static constexpr float TIMEOUT_TIME = 30;
  // One wait at a time is limited: a new limit takes the place of the last. `onTimeOut` comes if nobody
  // ends the wait before; answers that come later look at `timeOut` and do nothing.
  void LimitWait(Callback<> onTimeOut);
  void EndWait();
  bool timeOut = false;
  std::string timeOutId;
  // Covers the title; what is under way shows on it. A second one takes the place of the first.
  void ShowLoading(std::string_view message);
  // `then` comes once it has closed, or at once if there is none.
  void CloseLoading(Callback<> then = {});
  Ref<WLoading> loadingWindow;
};
