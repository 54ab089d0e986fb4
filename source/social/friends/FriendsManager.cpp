/*
 * Keeps the friends in the player's record in step with the cloud and tells the views of changes.
 * The member friends is only a sorted index of ids into Social().friends, so UpdateFriendList has
 * to follow whenever that map is replaced. A fetch reads a stamp, then the list if the stamp
 * differs, then the friends' details, and EndFetch closes it on every way out. Requests for lives
 * and claims of gems change the record first and tell the cloud afterwards.
 */
#include "social/friends/FriendsManager.h"

#include <algorithm>
#include <map>

#include "backend/cloud/BackendManager.h"
#include "economy/currencies/GemsManager.h"
#include "engine/Classes.h"
#include "engine/JsonRecords.h"
#include "engine/Log.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/Settings.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<FriendsManager>;

FriendsManager& Friends() { return *Core::Instance()->friendsManager; }

namespace {

SocialData& Social() { return SaveManager::playerData().socialData; }

// Where the cloud keeps a member of a friend, by its short key in Friend::Describe.
std::string PathOf(const std::string& id, const char* key) { return "social/e/" + id + "/" + key; }

// Copies only what the friends' details bring; the id, the dates and who invited whom stay as they
// are in who. It serves both ways: fresh details go into the record, and the record's details go
// into a list that was just fetched.
void TakeNews(Friend& who, const Friend& now) {
  who.name = now.name;
  who.level = now.level;
  who.facebookId = now.facebookId;
  who.challengeLevel = now.challengeLevel;
  who.currentVersion = now.currentVersion;
  // An empty face name doesn't wipe out the one that is known.
  if (!now.profileFaceName.empty()) who.profileFaceName = now.profileFaceName;
  // What was paid here may not have reached the cloud yet.
  who.hasClaimedReferralReward |= now.hasClaimedReferralReward;
}

// Each home visit starts a fetch. A replaced record needs the index built anew, or it would name
// the friends of the earlier one.
const Feature friendsFeature("friends", {.onHomeVisit = [] { Friends().FetchFriendsAndListen(); },
                                         .onRecordReplaced = [] { Friends().UpdateFriendList(); }});

}  // namespace

void FriendsManager::Init(Callback<bool> onComplete) { UpdateFriendList(std::move(onComplete)); }

void FriendsManager::UpdateFriendList(Callback<bool> onComplete) {
  friends.clear();
  for (auto& [id, who] : Social().friends) {
    who.Id = id;
    friends.push_back(id);
  }
  // Friends with the same date keep the order that they have in the record.
  std::ranges::stable_sort(friends, {}, [](const std::string& id) { return Social().friends.at(id).friendSince; });
  FriendListChanged();
  onComplete(true);
}

const Friend& FriendsManager::GetFriend(const std::string& id) const { return Social().friends.at(id); }
bool FriendsManager::HasFriend(const std::string& id) const { return Social().friends.contains(id); }

// --- What the cloud has of them

void FriendsManager::FetchFriendsAndListen() {
  if (!timeOutId.empty() || BackendManager::CheckIfCanUpdatedata()) return;
  if (friends.empty()) UpdateFriendList();
  constexpr float patience = 15;
  // One limit of 15 seconds covers all steps of the fetch together. Its id also marks the fetch as
  // running and tells it from later ones.
  timeOutId = BackendManager::Instance()->SetTimeout(patience, {this, &FriendsManager::EndFetch});
  BackendManager::FetchLastUpdateFriendList({this, [this, id = timeOutId](DateTime stamp, Failure failure) {
                                               // After the time has run out, timeOutId is empty or
                                               // belongs to a newer fetch, so a late answer is
                                               // dropped.
                                               if (id != timeOutId) return;
                                               failure ? EndFetch() : OnStampFetched(stamp);
                                             }});
}

void FriendsManager::EndFetch() {
  // The id is emptied before the event fires: a listener can start a new fetch right away, and
  // answers to the old one no longer match.
  BackendManager::Instance()->RemoveTimeout(std::exchange(timeOutId, {}));
  FriendsDataFetched();
}

void FriendsManager::OnStampFetched(DateTime stamp) {
  // An equal stamp means that the list itself is unchanged, so only the details are read, and
  // nothing at all when there are no friends.
  if (stamp == Social().lastUpdateFriendList) return Social().friends.empty() ? EndFetch() : RenewFriends();
  BackendManager::FetchFriends(
      {this, [this, stamp, id = timeOutId](OrderedMap<std::string, Friend> all, Failure failure) {
         if (id != timeOutId) return;
         if (failure) return EndFetch();
         // The cloud's list has them as they were when they came.
         for (auto& [friendId, who] : all)
           if (HasFriend(friendId)) TakeNews(who, GetFriend(friendId));
         Social().friends = std::move(all);
         // The stamp is stored only together with its list. After a failure the old one stays, so
         // the next fetch asks for the list again.
         Social().lastUpdateFriendList = stamp;
         SaveManager::SaveGame();
         // The index still holds the ids of the replaced map. It is rebuilt before RenewFriends,
         // which sends those ids.
         UpdateFriendList();
         friends.empty() ? EndFetch() : RenewFriends();
       }});
}

void FriendsManager::RenewFriends() {
  BackendManager::GetAndUpdateFriendsData(friends, {this, [this, id = timeOutId](Failure failure, std::string json) {
                                                      if (!failure) OnFriendsRenewed(json);
                                                      // Details that come after the time limit are still
                                                      // taken, since they are matched by id. They just
                                                      // mustn't end a newer fetch.
                                                      if (id == timeOutId) EndFetch();
                                                    }});
}

void FriendsManager::OnFriendsRenewed(const std::string& json) {
  OrderedMap<std::string, Friend> news;
  // Details that can't be read change nothing in the record and fire no FriendListChanged; the
  // fetch ends all the same.
  if (const std::string fault = Json::ReadEach(json, news); !fault.empty())
    return Log::Warning("[FriendsManager] The friends' details can't be read: " + fault);
  for (const auto& [id, now] : news)
    if (HasFriend(id)) TakeNews(Social().friends.at(id), now);
  SaveManager::SaveGame();
  FriendListChanged();
}

// --- Lives

// A request that lies ahead was noted before the clock was put back: it doesn't count.
double FriendsManager::AskLivesTimeLeft(const Friend& who) const {
  const double wait = Settings::Get().cheatActivate ? 60 : 24 * 60 * 60;
  const double passed = outside->now() - who.LastAskLives();
  // Asked 20 hours ago, 72,000 of 86,400 seconds have passed and 14,400 are left.
  return passed < 0 ? 0 : std::max(0., wait - passed);
}

bool FriendsManager::CanAskLives(const Friend& who) const {
  return outside->isServerTimeKnown() && AskLivesTimeLeft(who) <= 0;
}

void FriendsManager::AskLives(const std::vector<std::string>& ids, Callback<Failure> onComplete) {
  SendMails(ids, MailType::ASK_LIVES, &Friend::lastAskLives, "b", std::move(onComplete));
  WrapperClass::LogEvent("Ask Lives");
}

void FriendsManager::SendLives(const std::vector<std::string>& ids, Callback<Failure> onComplete) {
  SendMails(ids, MailType::SEND_LIVES, &Friend::lastSendLives, "c", std::move(onComplete));
  WrapperClass::LogEvent("Send Lives");
}

// The dates hold at once, so that nobody is asked twice meanwhile; a mail that didn't go out gives them back.
void FriendsManager::SendMails(const std::vector<std::string>& ids, MailType type, std::int64_t Friend::* when,
                               const char* key, Callback<Failure> onComplete) {
  // With nobody to write to, no mail goes out and onComplete isn't called.
  if (ids.empty()) return;
  std::map<std::string, std::int64_t> before;
  const std::int64_t now = outside->now().UnixMilliseconds();
  // The earlier date of each friend is kept for the case of a failure. An id should come only once
  // in the list: a repeat would replace the kept date with the new one.
  for (const std::string& id : ids)
    if (HasFriend(id)) before[id] = std::exchange(Social().friends.at(id).*when, now);
  SaveManager::SaveGame();
  FriendListChanged();

  Mail mail;
  mail.items = {"1 lives"};
  mail.senderID = BackendManager::TryGetBackendUserId();
  mail.sender = SaveManager::publicData().playerName;
  mail.type = type;
  // Runs after SendMails has returned, so it holds copies of all that it needs.
  const auto onSent = [this, before, now, when, key, onComplete](const Failure& failure) {
    CloudValues dates;
    for (const auto& [id, last] : before) {
      // The list may have been replaced while the mail was under way, so the friend is looked for
      // again.
      if (failure && HasFriend(id)) Social().friends.at(id).*when = last;
      dates.emplace_back(PathOf(id, key), std::to_string(now));
    }
    if (failure) {
      SaveManager::SaveGame();
      FriendListChanged();
      HomePopUp::Tell("lives_not_sent", "The request didn't get through. Try again later!");
    } else {
      // The cloud gets the dates only now, so a failed mail leaves nothing to take back there.
      BackendManager::UpdatePlayerData(std::move(dates));
    }
    onComplete(failure);
  };
  BackendManager::SendAskLives(ids, mail, {this, onSent});
}

// --- Gems for invitations

int FriendsManager::Number(const std::string& text) {
  std::int64_t number = 0;
  // Limited before the cast, so that it fits an int: "84" gives 84, a negative number 0, and two
  // million become one million.
  return types::ReadNumber(text, number) ? static_cast<int>(std::clamp<std::int64_t>(number, 0, 1'000'000)) : 0;
}

bool FriendsManager::CanClaimReferral(const Friend& who) const {
  constexpr int levelsToWin = 48;
  if (who.hasClaimedReferralReward || !HasReferral(who)) return false;
  // For an invited friend, their own progress counts: level 49 is enough and 48 isn't, while one
  // challenge level does at any level. For a friend who invited the player, the player's level is
  // measured instead.
  if (who.isInvited) return Number(who.level) > levelsToWin || Number(who.challengeLevel) >= 1;
  return SaveManager::publicData().currentLevelPlayed > levelsToWin;
}

void FriendsManager::ClaimReferral(const std::string& id) {
  if (!outside->isServerTimeKnown() || !HasFriend(id) || !CanClaimReferral(GetFriend(id))) return;
  const SaveManager::Together together;
  // Marked before the gems are added, so that a second call is turned away by CanClaimReferral.
  Social().friends.at(id).hasClaimedReferralReward = true;
  BackendManager::UpdatePlayerData({{PathOf(id, "k"), "true"}});
  Utilities::AddRegular(Utilities::ParseRegular(std::to_string(GEM_REWARD) + " gem"), true, {},
                        {.freeCollectionType = "friend_referral"});
  constexpr int mostClaims = 30;
  // Once 30 friends have been claimed, the reward for ten friends counts as taken too:
  // TryClaimFriendsGems then refuses, and the page hides it.
  if (std::ranges::count_if(Social().friends,
                            [](const auto& entry) { return entry.second.hasClaimedReferralReward; }) >= mostClaims)
    SaveManager::privateData().friendsGemReward = true;
  SaveManager::SaveGame();
  FriendListChanged();
}

bool FriendsManager::TryClaimFriendsGems() {
  // A reference into the record, so setting it below marks the reward there, ahead of the gems.
  bool& isTaken = SaveManager::privateData().friendsGemReward;
  if (isTaken || Count() < FRIENDS_FOR_REWARD) return false;
  const SaveManager::Together together;
  isTaken = true;
  Gems().Add(GEM_REWARD, true, {}, {}, "referral_friend");
  return true;
}
