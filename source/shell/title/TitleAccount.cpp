// How the title scene signs players in and finds out whose record counts.

#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Log.h"
#include "engine/Patience.h"
#include "engine/SceneObject.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/account/AccountFlow.h"
#include "shell/account/AccountRecord.h"
#include "shell/account/TwoGames.h"
#include "shell/title/TitleSceneController.h"

void TitleSceneController::Login(AuthType authType) {
  object->GetOrAdd<AccountFlow>()->Login(authType, {.seconds = TIMEOUT_TIME,
                                                    .onLinked = {this, &TitleSceneController::CheckAndLoadDecor},
                                                    .onRecordTaken = {this, &TitleSceneController::OnRecordTaken}});
}

void TitleSceneController::OnRecordTaken() {
  SaveManager::playerData().needToShowLoginInfo = 2;
  SaveManager::SaveGame();
  UpdateLoginProviderButton();
  UpdateText();
}

// --- On the way home

// Who has lost the save would begin anew without the account's record, and lose that game, too, once it comes. So the
// connection has some time, and then the player is asked. Who still has the save may have played on with another
// device, whose game would soon take the place of this one: so a connection that is just being made has some time, too.
Routine<> TitleSceneController::LoadData(Callback<> OnComplete) {
  const bool isHere = AccountRecord::IsOfUser();
  const auto mayGoOn = [isHere] {
    return *BackendManager::IsOnline || (isHere && !BackendManager::Instance()->DB->IsConnecting());
  };
  if (!mayGoOn()) {
    ShowLoading(outside->translate("retrieving_your_data", "Retrieving your data"));
    co_await CameWithin(isHere ? 5 : 10, mayGoOn);
  }
  if (*BackendManager::IsOnline) {
    isSettling = true;
    ShowLoading(outside->translate("retrieving_your_data", "Retrieving your data"));
    BackendManager::FetchPlayerDataFromServer({this, &TitleSceneController::OnRecordRead});
    co_await While([this] { return isSettling && !timeOut; });
    if (timeOut) co_return;
  }
  if (AccountRecord::IsOfUser() || !BackendManager::User()) co_return OnComplete();
  EndWait();
  OnPlayTimeOut();
}

void TitleSceneController::OnRecordRead(PlayerParts copy, Failure failure) {
  if (timeOut) return;
  if (failure) return OnSettled(failure);
  TwoGames::Ask(AccountRecord::Compare(copy, BackendManager::User()->UserId, *SaveManager::forceLoadServerData), copy,
                {this, [this, copy](const RecordChoice& choice) { OnSettled(AccountRecord::Settle(copy, choice)); }});
}

// Without an answer the player goes on with this device's record; the next change asks again.
void TitleSceneController::OnSettled(const Failure& failure) {
  for (const std::string& message : failure.messages) Log::Warning("[TitleSceneController] " + message);
  if (failure) AccountRecord::Doubt();
  isSettling = false;
}
