/*
 * Moves the player from one account to another in steps chained by callbacks. Login starts the
 * sign-in; a fresh link ends there, while an existing account passes through ReadRecord,
 * OnRecordRead and the questions before Enter makes it current. Until then `admission` holds the
 * account that was opened but not entered, and StayOutside gives it back. LogOut first settles the
 * two records, then AwaitWrites holds the caller until the writes are through. News for the home
 * scene is stored as a number in the save, which ShowNotice turns into a window.
 */
#include "shell/account/AccountFlow.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/Claims.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/http/WebRequestManager.h"
#include "economy/shop/ShopData.h"
#include "engine/Classes.h"
#include "engine/Log.h"
#include "engine/Reply.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/account/AccountRecord.h"
#include "shell/account/TwoGames.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/inbox/MailManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<AccountFlow>;

namespace {

using Notice = AccountFlow::Notice;
constexpr Notice noAnswer{"timeout", "Timeout", "request_timeout", "The server doesn't answer."};
constexpr Notice noRecord{"failed", "Failed", "failed_retrieving_data", "Failed retrieving data"};

constexpr int wrongPassword = 401;

// Why the cloud refused an account, if that is known.
Notice ReasonOf(const Failure& failure, const Notice& otherwise) {
  // Only these three codes have a text of their own. Any other failure gets the notice that the
  // caller passed, so that one has to fit the step that failed.
  switch (failure.errorCode) {
    case wrongPassword:
      return {"sign_in", "Sign in", "wrong_password",
              "This name is taken. If it's yours, check the password. Whoever runs the cloud can give you a new one."};
    case 403:
      return {"sign_in", "Sign in", "no_password_yet",
              "This account has no password yet. Sign in once on the machine that runs the cloud."};
    case 429:
      return {"sign_in", "Sign in", "too_many_passwords", "Too many wrong passwords. Wait a little, then try again."};
    default: return otherwise;
  }
}

void Tell(const Notice& notice, Callback<> onRead = {}) {
  Windows().ShowInfo({.title = outside->translate(notice.titleKey, notice.title),
                      .message = outside->translate(notice.messageKey, notice.message),
                      .posAction = std::move(onRead)});
}

bool IsLinkedToSocialNetwork() { return BackendManager::Instance()->Auth->IsUserLinkedTo(AuthType::Facebook); }

void WelcomeSocialAccount() {
  Mails().BeginListenForUserMailChanges();
  BackendManager::SendConnectingSocialGift();
  WrapperClass::LogEvent("FB Account Connected");
  LoyaltyFunctions::TrackAction("FB_ACCOUNT_CONNECTED");
  // ShowNotice reads 1 as "linked". OnAccountLinked saves after this call, so the notice reaches
  // the disk together with the new social id.
  SaveManager::playerData().needToShowLoginInfo = 1;
}

// A full disk may take a while to be cleared.
void KeepSessionOnceSaved() {
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  // The session is kept only after a save that succeeded; a failed one calls this function again
  // later, with a new save. Kept earlier, the session could belong to an account whose record
  // never reached the disk.
  SaveManager::SaveGameAndTell({auth, [auth](bool isSaved) {
                                  if (isSaved) return auth->Client()->Keep();
                                  Later(auth, 5, &KeepSessionOnceSaved);
                                }});
}

}  // namespace

// What still comes is for nobody: the next try has a flow of its own.
void AccountFlow::Wait(float seconds) {
  LimitWait({this,
             [this] {
               // The flow is destroyed on the next line, so this callback captures nothing of it.
               CloseLoading([] { Tell(noAnswer); });
               Destroy();
             }},
            seconds);
}

void AccountFlow::GiveUp(const Notice& notice, Callback<> onRead) {
  // The limit ends first, or it could still run out and put a timeout notice on top of this one.
  EndWait();
  // Bound to Core and holding copies, the notice doesn't depend on this flow.
  CloseLoading({Core::Instance(), [notice, onRead] { Tell(notice, onRead); }});
}

// A password is easily mistyped: the window for it comes again.
void AccountFlow::Refuse(const Failure& failure, const Notice& otherwise) {
  Callback<> onRead;
  // The retry goes through Login with the stored type and place, so a second wrong password leads
  // back here. Other failures end with the notice.
  if (failure.errorCode == wrongPassword) onRead = {this, [this] { Login(authType, place); }};
  GiveUp(ReasonOf(failure, otherwise), onRead);
}

// --- Signing in

void AccountFlow::Login(AuthType type, Place from) {
  authType = type;
  place = std::move(from);
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  // Checked before the loading view is opened, so there is none to close here.
  if (!auth) return Tell(place.failed);
  ShowLoading(outside->translate("retrieving_your_data", "Retrieving your data"));
  Wait(place.seconds);
  // One of three ways on: the sign-in failed, the provider was linked to the current account, or
  // the provider has an account already and its record must be read.
  auth->CallSignIn(authType, {this, &AccountFlow::SignInFailed}, {this, &AccountFlow::FirstTimeLinkComplete},
                   {this, &AccountFlow::ReadRecord});
}

void AccountFlow::LoginFromHome(Callback<> onLinked) {
  Login(AuthType::Facebook,
        {.seconds = 10, .failed = loginFailed, .onLinked = std::move(onLinked), .onRecordTaken = [] {
           Core::Instance()->LoadScene(SceneID::TitleScene);
         }});
}

void AccountFlow::FirstTimeLinkComplete(RequestResult<BackendUser> requestResult) {
  EndWait();
  // A player who cancelled knows it, so no notice follows.
  if (requestResult.isCancelled) return CloseLoading();
  if (requestResult.exceptions) return Refuse(requestResult.exceptions, noConnection);
  CloseLoading(place.onLinked);
}

void AccountFlow::SignInFailed(RequestResult<BackendUser> requestResult) {
  EndWait();
  if (requestResult.isCancelled) return CloseLoading();
  Refuse(requestResult.exceptions, place.failed);
}

// The account exists already. Until its record is here the player stays who they were.
void AccountFlow::ReadRecord(Entry entry) {
  Wait(place.seconds);
  // Stored before the fetch: from here on a failure, a refusal or the end of this flow can decline
  // it through StayOutside.
  admission = entry.admission;
  const auto onRead = [this, entry](const PlayerParts& copy, const Failure& failure) {
    OnRecordRead(entry, copy, failure);
  };
  BackendManager::FetchPlayerData(entry.admission, {this, onRead});
}

void AccountFlow::OnRecordRead(const Entry& entry, const PlayerParts& copy, const Failure& failure) {
  const RecordChoice choice = AccountRecord::Compare(copy, entry.admission.user.UserId, true);
  for (const std::string& message : failure.messages) Log::Warning("[AccountFlow] " + message);
  // The account is declined before the player is told. A copy that came without a failure still
  // ends here if Decide finds no winner.
  if (failure || choice.Decide() == RecordChoice::Winner::Nobody) return StayOutside(), GiveUp(noRecord);
  // The player may take any time over the questions that follow, so the limit has to end before
  // them.
  EndWait();
  const auto onChosen = [this, entry, copy](const RecordChoice& chosen) {
    // Entry and copy are captured by value because the answer can come long after this call has
    // returned.
    AskFirst(chosen, {this, [=, this] { Enter(entry, copy, chosen); }});
  };
  TwoGames::Ask(choice, copy, {this, onChosen});
}

namespace {

// But for what the player hasn't got yet, which goes along.
std::string BoughtByGuest() {
  const PrivateData& player = SaveManager::privateData();
  std::vector<std::string> names;
  for (const auto& [id, date] : player.purchasedIAPs) {
    // Counted per id: bought twice with one unconsumed gives 2 <= 1, so the item was received once
    // and is named as lost. Bought once and unconsumed once gives 1 <= 1, so it is owed and left
    // out.
    const bool isOwed = std::ranges::count(player.purchasedIAPs, id, &IAPPurchaseData::id) <=
                        std::ranges::count(player.unconsumedIAP, id);
    const ShopDataRow* row = isOwed ? nullptr : ShopData::Find(id);
    // Ids without a shop row are skipped, and a name is listed once however often it was bought.
    if (row && !std::ranges::count(names, row->LocalizedName())) names.push_back(row->LocalizedName());
  }
  std::string all;
  for (const std::string& name : names) all += (all.empty() ? "" : ", ") + name;
  return all;
}

}  // namespace

// Whoever has played here as a guest may not know that this game goes, and what was bought in it.
void AccountFlow::AskFirst(const RecordChoice& choice, Callback<> enter) {
  const bool hasPlayed = choice.here.levels > 0 || !SaveManager::privateData().purchasedIAPs.empty();
  // All three must hold: something to lose, a record that belongs to another account, and the
  // cloud's copy winning. Otherwise `enter` runs at once, with no question.
  const bool losesGame =
      hasPlayed && choice.owner == RecordChoice::Owner::Another && choice.Decide() == RecordChoice::Winner::Cloud;
  if (!losesGame) return enter();
  // The count is of levels won, so 0 won reads as Level 1 and 4 won as Level 5.
  const auto level = [](int won) { return std::to_string(won + 1); };
  std::string message = outside->translate(
      "two_games", "Your account: Level {0}\nThis device: Level {1}\nContinue, and this device's game is gone.");
  message = Utilities::Replace(message, "{0}", level(choice.there.levels));
  message = Utilities::Replace(message, "{1}", level(choice.here.levels));
  if (const std::string bought = BoughtByGuest(); !bought.empty())
    message += "\n" + Utilities::Replace(outside->translate("two_games_bought", "You also lose: {0}"), "{0}", bought);
  CloseLoading({this, [this, message, enter] {
                  Windows().ShowInfo({.title = outside->translate("two_games_title", "Two games"),
                                      .message = message,
                                      .posButtonText = outside->translate("continue", "Continue"),
                                      .negButtonText = outside->translate("cancel", "Cancel"),
                                      .posAction = enter,
                                      .negAction = {this, &AccountFlow::StayOutside},
                                      .closeableByPressingBack = false});
                }});
}

void AccountFlow::StayOutside() {
  // Emptying the member first makes a second call harmless, such as OnDestroy after a failed read.
  const auto left = std::exchange(admission, {});
  // OnDestroy also gets here while the game shuts down, when the manager must not be used any
  // more.
  if (left && !*BackendManager::IsDestroying) BackendManager::Instance()->Auth->Client()->Decline(*left);
}

void AccountFlow::Enter(const Entry& entry, const PlayerParts& copy, const RecordChoice& choice) {
  // From here the account is entered; a leftover admission would be declined when this flow is
  // destroyed.
  admission.reset();
  // Has to precede Settle, which binds the record to the current backend user.
  BackendManager::Instance()->Auth->Enter(entry);
  AccountRecord::Settle(copy, choice);
  KeepSessionOnceSaved();
  CloseLoading(place.onRecordTaken);
}

// --- Signing out

void AccountFlow::LogOut(Callback<bool> onReady) {
  ShowLoading(outside->translate("loading_txt", "Loading..."));
  Wait(10);
  // A record that isn't this user's is not compared or sent; AwaitWrites then reports false.
  if (!AccountRecord::IsOfUser()) return void(StartRoutine(AwaitWrites(std::move(onReady))));
  BackendManager::UpdatePendingPlayerData();
  const auto onRead = [this, onReady](const PlayerParts& copy, const Failure& failure) {
    if (failure) return GiveUp(noConnection);
    const auto onChosen = [this, copy, onReady](const RecordChoice& choice) {
      // Settle gives a Failure, which counts as true when the copy can't be read. An empty one
      // means that both records are united and only the writes remain.
      if (AccountRecord::Settle(copy, choice)) return GiveUp(noConnection);
      StartRoutine(AwaitWrites(onReady));
    };
    // Unlike at sign-in, the comparison is told not to prefer the cloud's copy.
    TwoGames::Ask(AccountRecord::Compare(copy, BackendManager::User()->UserId, false), copy, {this, onChosen});
  };
  BackendManager::FetchPlayerDataFromServer({this, onRead});
}

// Whatever still comes, such as a purchase of the game that goes or a prize, belongs to the account, too.
Routine<> AccountFlow::AwaitWrites(Callback<bool> onReady) {
  const auto hasAll = [] { return HeldWrites::IsEmpty() && !Claims::AreAwaited(); };
  const bool isInCloud = AccountRecord::IsOfUser();
  co_await NextFrame();  // the cloud is told at the end of this one what has just changed
  // Skipped for a record that isn't the user's. The limit from LogOut isn't renewed between
  // rounds.
  while (isInCloud) {
    co_await Until(hasAll);
    const Reply<std::optional<WebRequestError>, std::optional<WebRequestResponse<>>> answer;
    WebRequestManager::CallFunction("SyncRecord", std::string(), answer.To(this));
    co_await Until(answer);
    constexpr int unknown = 404;  // to an older cloud
    const auto& [error, response] = *answer;
    // A 404 passes as success, so a cloud without this function doesn't block signing out.
    if (error && error->errorCode != unknown) co_return GiveUp(noConnection);
    // Something new may have come during the call. A purchase that arrived meanwhile makes hasAll
    // false, and another round waits for it and asks again.
    if (hasAll()) break;
  }
  EndWait();
  // The loading view is still open here; closing it is left to onReady.
  onReady(isInCloud);
}

// --- Told at home

// Only the player knows which provider it was. The social network has an invitation of its own.
static void AskToSignInAgain() {
  Windows().ShowInfo(
      {.title = outside->translate("sign_in", "Sign in"),
       .message = outside->translate("signed_out", "You were signed out. Sign in again to keep your game safe."),
       .posAction = [] {
         const bool isSocial = !BackendManager::Instance()->providerManager->SocialId().empty();
         Windows().ShowWindow(isSocial ? "Title/WConnectInfo" : "AllScene/WSettings");
       }});
}

static void ShowNotice() {
  // A reference into the save: 1 and 2 tell of a linked account, 3 of a lost session, and zero or
  // less of nothing.
  int& notice = SaveManager::playerData().needToShowLoginInfo;
  if (notice <= 0) return;
  // Cleared and saved before a window opens, so the other way into this function finds 0 and
  // doesn't show it twice.
  const int shown = std::exchange(notice, 0);
  SaveManager::SaveGame();
  WindowManager& windows = Windows();
  if (shown == 1) windows.ShowLinkedSocialAccountWindow();
  if (shown == 2) windows.ShowAlreadyLinkedSocialAccountWindow();
  // The player may have signed in again since the number was stored, which makes the request
  // pointless.
  if (shown == 3 && BackendManager::Instance()->Auth->IsAnonymous()) AskToSignInAgain();
}
static const HomePopUp popUp("account", &ShowNotice);

// Whoever has connected at home hears of it in the same visit.
static Routine<> ShowNoticeOnceQuiet() {
  co_await HomePopUp::Quiet();
  ShowNotice();
}

// A game that ends before the record is on the disk hears of it once more in the next run.
void AccountFlow::OnAccountLinked() {
  // Play finds out whose record counts.
  if (!AccountRecord::IsOfUser()) return BackendManager::Instance()->Auth->Client()->Keep();
  // Read before OnLinked, which can overwrite it from the provider. Linking the same social id
  // again leaves it equal, so the gift isn't sent twice.
  const std::string before = SaveManager::publicData().socialId;
  AccountRecord::OnLinked();
  if (IsLinkedToSocialNetwork() && SaveManager::publicData().socialId != before) WelcomeSocialAccount();
  KeepSessionOnceSaved();
  // Away from home nothing is started; the stored number waits for the pop-up above.
  if (DecorSceneController* home = DecorSceneController::Find()) home->StartRoutine(ShowNoticeOnceQuiet());
}
