// Nodes of the cloud that players share.

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "engine/JsonRecords.h"
#include "engine/Log.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Friend.h"
#include "foundation/Mail.h"
#include "shell/Settings.h"

namespace {

BackendDbManager::Texts ToTexts(CloudValues& values) {
  BackendDbManager::Texts texts;
  // The texts are moved out of the caller's list, which is of no use afterwards. When a path comes
  // twice, the later value wins.
  for (CloudValue& value : values) texts[value.path] = std::move(value.json);
  return texts;
}

// Replaces the first "$uid" only: for a user "p1", "users/$uid/social/a" becomes
// "users/p1/social/a". Without a user or without the mark the path comes back unchanged.
std::string WithUser(std::string path) {
  const std::size_t place = path.find("$uid");
  if (const BackendUser* user = BackendManager::User(); user && place != path.npos)
    path.replace(place, 4, user->UserId);
  return path;
}

}  // namespace

// --- Writes

void BackendManager::UpdateData(CloudValues values, Callback<Failure> onComplete) {
  // Also covers the time before the start, so DB exists in the next line and the caller hears of
  // every refusal.
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete(failure);
  Instance()->DB->UpdateData(ToTexts(values), std::move(onComplete));
}

void BackendManager::UpdateDataRaw(CloudValues values, Callback<Failure> onComplete) {
  // Unlike UpdateData, this drops the values before the start without calling back.
  if (!*IsInitialized) return;
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete(failure);
  Instance()->DB->UpdateDataRaw(ToTexts(values), std::move(onComplete));
}

// --- Reads of any node

// Also for players who aren't signed in; the cloud then decides.
void BackendManager::FetchDataFromRoot(const std::string& path, OnSnapshot onComplete) {
  // The check is sure to fail here, as IsInitialized is false; it's asked for the text of the
  // failure. Once the client has started, a missing user is no obstacle.
  if (!*IsInitialized) return onComplete({}, CheckIfCanUpdatedata());
  // The path goes out as it is: "$uid" isn't filled in on this way.
  Instance()->DB->FetchDirectly(path, std::move(onComplete));
}

void BackendManager::FetchTeamData(const std::string& path, OnSnapshot onComplete) {
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete({}, failure);
  // The check above has made sure of a user, so WithUser has an id to put in.
  Instance()->DB->FetchData(WithUser(path), std::move(onComplete));
}

void BackendManager::FetchDates(std::vector<std::string> paths, Callback<std::vector<DateTime>, Failure> onComplete) {
  // One Epoch for each path, so that callers may take dates[0] or dates[1] without looking at the
  // failure first.
  const std::vector<DateTime> never(paths.size(), DateTime::Epoch());
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete(never, failure);
  for (std::string& path : paths) path = WithUser(path);
  Instance()->DB->FetchDate(paths, {Instance(), [never, onComplete](std::vector<DateTime> dates, Failure failure) {
                                      // On a failure the whole list is replaced, so dates that
                                      // were read in part don't get through.
                                      onComplete(failure ? never : dates, failure);
                                    }});
}

// --- Mails and friends

void BackendManager::FetchLastUpdateMails(Callback<DateTime, DateTime, Failure> onComplete) {
  // The order of the paths is the order of the callback's dates: the operators' first, then the
  // player's.
  FetchDates({"content/admin/lastUpdateMails/", "users/$uid/social/a"},
             {Instance(),
              [onComplete](std::vector<DateTime> dates, Failure failure) { onComplete(dates[0], dates[1], failure); }});
}

void BackendManager::FetchLastUpdateAdminMails(Callback<DateTime, Failure> onComplete) {
  FetchDates(
      {"content/admin/lastUpdateMails/"},
      {Instance(), [onComplete](std::vector<DateTime> dates, Failure failure) { onComplete(dates[0], failure); }});
}

void BackendManager::FetchLastUpdateFriendList(Callback<DateTime, Failure> onComplete) {
  FetchDates({"users/$uid/social/f"}, {Instance(), [onComplete](std::vector<DateTime> dates, Failure failure) {
                                         onComplete(dates[0], failure);
                                       }});
}

// A node that can't be read is a failure: taken for an empty list, the next save would make it one.
void BackendManager::FetchAdminMailData(OnMap<Mail> onComplete) {
  FetchData(Settings::Get().cheatActivate ? "content/admin/mails_test/" : "content/admin/mails/",
            std::move(onComplete));
}
void BackendManager::FetchReceivedAdminMailData(OnMap<int> onComplete) {
  FetchData("users/$uid/social//d", std::move(onComplete));
}
// The box where SendAskLives and SendConnectingSocialGift put their mails, each under its own id.
void BackendManager::FetchUserMailData(OnMap<Mail> onComplete) {
  FetchData("users/$uid/social/g", std::move(onComplete));
}
// With what was changed here and hasn't arrived yet.
void BackendManager::FetchFriends(OnMap<Friend> onComplete) {
  FetchTeamData("users/$uid/social/e", {Instance(), [onComplete](Snapshot snapshot, Failure failure) {
                                          OrderedMap<std::string, Friend> friends;
                                          // The friends are still empty here, so a failed read
                                          // brings no names with it.
                                          if (failure) return onComplete(friends, failure);
                                          // Spelled with the id in place of "$uid", as
                                          // PlayerPath() spells the paths of the held writes, so
                                          // that Complete can match them.
                                          const std::string path = "users/" + User()->UserId + "/social/e";
                                          // Without this, a friend changed here would show the
                                          // cloud's old state until the held write has arrived.
                                          const std::string json = HeldWrites::Complete(path, snapshot.json);
                                          // An empty text means that there are no friends, here or
                                          // in the cloud: the map stays empty and there is no
                                          // failure.
                                          if (!json.empty())
                                            if (const std::string fault = Json::ReadEach(json, friends); !fault.empty())
                                              return onComplete({}, {{fault}});
                                          onComplete(friends, failure);
                                        }});
}

// --- Events and switches. Developers read nodes of their own, where what is to come is tried out.

namespace {

// The data and its version both start from this node, so a build reads the two from the same
// branch: a release build asks for the version at "config/remote_event_v2/data/version".
std::string EventNode() {
  return std::string("config/remote_event_v2/") + (Settings::isDebugBuild() ? "testingData" : "data");
}

}  // namespace

void BackendManager::FetchSeasonalData(OnSnapshot onComplete) {
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete({}, failure);
  // The version is fetched on the side and goes into the season itself; onComplete hears only of
  // the data and doesn't wait for it.
  if (Season().isFirstTimeFetchVersion)
    FetchSeasonalVersion({Instance(), [](Snapshot snapshot, Failure failure) {
                            SeasonalManager& season = Season();
                            // Read gives back the text of a fault, so an empty one means success.
                            // On the way out here the flag stays set, and the next
                            // FetchSeasonalData asks for the version again.
                            if (failure || !snapshot || !Json::Read(snapshot.json, season.version).empty())
                              return Log::Warning("The season's version can't be read");
                            season.isFirstTimeFetchVersion = false;
                          }});
  Instance()->DB->FetchData(std::string("config/seasonalGP/") + (Settings::IsForTesting() ? "testingData" : "data"),
                            std::move(onComplete));
}

void BackendManager::FetchSeasonalVersion(OnSnapshot onComplete) {
  // Read from the root, so the version can be had without a signed-in user, while
  // FetchSeasonalData refuses without one.
  FetchDataFromRoot(std::string("config/seasonalGP/") + (Settings::isDebugBuild() ? "testingVersion" : "version"),
                    std::move(onComplete));
}
void BackendManager::FetchRemoteEventData(OnSnapshot onComplete) {
  // FetchDataFromRoot would let players through who aren't signed in; this check keeps the event's
  // data for those who are.
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete({}, failure);
  FetchDataFromRoot(EventNode(), std::move(onComplete));
}
void BackendManager::FetchRemoteEventVersion(OnSnapshot onComplete) {
  // Asks for the version alone, so a caller can compare it without loading all of the event's
  // data.
  FetchDataFromRoot(EventNode() + "/version", std::move(onComplete));
}
void BackendManager::FetchRemoteSessionConfiguration(OnSnapshot onComplete) {
  // Needs no signed-in user, just a client that has started.
  FetchDataFromRoot("config/session_config", std::move(onComplete));
}
void BackendManager::FetchAnnouncementData(OnSnapshot onComplete) {
  // Goes through FetchTeamData, so without a signed-in user the caller gets a failure.
  FetchTeamData("localization/announcement", std::move(onComplete));
}
