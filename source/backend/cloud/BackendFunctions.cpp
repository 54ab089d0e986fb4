// What the facade asks of the cloud's functions, and the links that invite friends.

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendFunctionsManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/http/HttpClient.h"
#include "backend/http/WebRequestManager.h"
#include "cloud/Request.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Setup.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"

void BackendManager::UpdateFriends(const std::string& inviteId, Callback<Failure> onComplete) {
  // The check comes first: a refusal goes straight to onComplete, inside the call, and Functions
  // isn't touched.
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete(failure);
  Log::Debug("Update friends with " + inviteId);
  Instance()->Functions->UpdateFriends(inviteId, std::move(onComplete));
}

void BackendManager::UpdateRank(Callback<std::string, Failure> onComplete) {
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete({}, failure);
  Instance()->Functions->UpdateRank(std::move(onComplete));
}

// Before initialization this does nothing, and the caller isn't told.
void BackendManager::ForceUpdateRank() {
  if (*IsInitialized) Instance()->Functions->ForceUpdateRank();
}
void BackendManager::ForceUpdateRoomWithBot() {
  if (*IsInitialized) Instance()->Functions->ForceUpdateRoomWithBot();
}

// Before initialization onComplete isn't called at all, unlike in UpdateFriends and UpdateRank,
// which hand over a Failure. A caller mustn't wait for it without checking IsInitialized. The same
// holds for GetCountry.
void BackendManager::GetAndUpdateFriendsData(const std::vector<std::string>& friendsId,
                                             Callback<Failure, std::string> onComplete) {
  if (*IsInitialized) Instance()->Functions->GetAndUpdateFriendsData(friendsId, std::move(onComplete));
}
void BackendManager::GetCountry(Callback<Failure, std::string> onComplete) {
  if (*IsInitialized) Instance()->Functions->GetCountry(std::move(onComplete));
}

// --- How far players come

namespace {

// Counts full spans of 86400 seconds, not midnights: 23 hours give 0 and 47 hours give 1.
int WholeDays(DateTime from, DateTime to) { return static_cast<int>((to - from) / 86400); }

// Sends the number that this report will have. With 4 stored 5 goes out, and 5 is stored only once
// the answer has come without an error.
void ReportLevel() {
  const PrivateData& data = SaveManager::privateData();
  WebRequestManager::TrackLevelReached(
      BackendManager::TryGetBackendUserId(), WholeDays(data.completeOnboardingDate, outside->now()),
      data.trackLevelCounter + 1, data.levelFirstPurchaseIAP, SaveManager::publicData().currentLevelPlayed,
      {BackendManager::Instance(), [](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>>) {
         // Neither the date nor the counter moves on an error, so a later TryTrackLevelReached may
         // try again at once and with the same number.
         if (error) return Log::Warning("Track level reached: " + error->message);
         PrivateData& data = SaveManager::privateData();
         data.lastTimeTrackLevelReachedDate = outside->now();
         ++data.trackLevelCounter;
         SaveManager::SaveGame();
       }});
}

}  // namespace

void BackendManager::TryTrackLevelReached() {
  const PrivateData& data = SaveManager::privateData();
  const DateTime now = outside->now();
  // Reports only when the onboarding is over, a full day has passed since then and another since
  // the last successful report. An unset date is sorted out first, since counting days from it
  // would mean nothing.
  if (data.completeOnboardingDate.IsUnset() || WholeDays(data.completeOnboardingDate, now) < 1 ||
      WholeDays(data.lastTimeTrackLevelReachedDate, now) < 1 || !IsUsed())
    return;
  // The cloud decides whether reports are wanted: only the exact value true starts one. A missing
  // node gives an empty text and so none.
  FetchDataFromRoot("trackLevel/tracking/", {Instance(), [](Snapshot isWanted, Failure failure) {
                                               if (failure) return Log::Warning(failure.messages.front());
                                               if (isWanted.json == "true") ReportLevel();
                                             }});
}

// --- Invitations

void BackendManager::GenerateInvitationURI(Callback<std::string> onComplete) {
  const BackendUser* user = User();
  const std::string store = Setup::Text("cloud.storePage"), id = Device::AppId();
  // Without a user the inviter stays empty, but the link is still made.
  const std::string invitation = "invitedby=" + (user ? user->UserId : "") + "&id=" + id;
  // The invitation is escaped as a whole, since its own & and = would otherwise be read as
  // parameters of the outer link. The store page with its id is escaped for the same reason.
  const std::string link = Endpoint("linkDomain") + "/?afl=" + EscapeForAddress(store + "?id=" + id) +
                           "&amv=12&apn=" + id + "&link=" + store + "?" + EscapeForAddress(invitation) + "&ibi=" + id +
                           ".ios&ifl=" + Setup::Text("cloud.appleStorePage") +
                           "&isi=" + Setup::Text("cloud.appleStoreId") + "&imv=1";
  // Without the cloud nobody can shorten the link, so the long one is handed over, inside the
  // call.
  if (!IsUsed()) return onComplete(link);
  HttpClient::Instance()->Send(
      {.address = Endpoint("linkService") + "/v1/shortLinks?key=" + EscapeForAddress(Setup::Text("cloud.WEB_API_KEY")),
       .method = "POST",
       .body = "longDynamicLink=" + EscapeForAddress(link),
       .contentType = "application/x-www-form-urlencoded",
       .timeOut = WebRequestManager::functionTimeOut},
      {Instance(), [link, onComplete](const HttpAnswer& answer) {
         // The game's own cloud is asked only since simulated friends come by that.
         if (Instance()->HasOwnCloud()) return onComplete({});
         OrderedMap<std::string, std::string> body;
         // Three things must hold: the request succeeded, the body can be read and it has a
         // shortLink. Otherwise the long link serves.
         const bool isShort =
             !answer.HasFailed() && Json::Read(answer.body, body).empty() && body.contains("shortLink");
         const std::string found = isShort ? body["shortLink"] : link;
         // A link that begins with a slash is relative to the cloud: "/s/abc" gets its address put
         // in front.
         onComplete(found.starts_with('/') ? Instance()->address + found : found);
       }});
}

// A short link redirects to a long one, whose "link" is what the game is told. Without an answer it's told nothing.
void BackendManager::FollowLink(const std::string& link, Callback<std::string> onComplete) {
  HttpClient::Instance()->Send({.address = link, .timeOut = WebRequestManager::functionTimeOut},
                               {Instance(), [link, onComplete](const HttpAnswer& answer) {
                                  if (!answer.error.empty()) return;
                                  // Without a redirect the link is taken for the long one itself,
                                  // so one that was never shortened works too. The reference
                                  // points to the captured link or into the answer, and both last
                                  // until onComplete returns.
                                  const std::string& longLink = answer.location.empty() ? link : answer.location;
                                  onComplete(ParameterOf(longLink, "link"));
                                }});
}
