#pragma once

#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "foundation/Friend.h"
#include "foundation/Mail.h"

// The player's friends, oldest first, as the record holds them and the cloud renews them. Each can be asked for a life
// once a day. What players send each other are mails; MailManager has those that come.
class FriendsManager final : public Component {
 public:
  static constexpr int GEM_REWARD = 30;  // for a friend who came by an invitation, and for many friends
  static constexpr int FRIENDS_FOR_REWARD = 10;

  void Init(Callback<bool> onComplete);
  // Reads who is a friend if that has changed, else how far they are. Nothing happens while it runs.
  void FetchFriendsAndListen();
  void UpdateFriendList(Callback<bool> onComplete = {});
  // The list was built anew, or friends have changed.
  Event<> FriendListChanged;
  // However it ended.
  Event<> FriendsDataFetched;

  int Count() const { return static_cast<int>(friends.size()); }
  const Friend& GetFriend(int index) const { return GetFriend(friends.at(static_cast<std::size_t>(index))); }
  const Friend& GetFriend(const std::string& id) const;
  bool HasFriend(const std::string& id) const;

  // --- Lives. When they don't get through, the player is told, and can ask the same friends again.
  bool CanAskLives(const Friend& who) const;
  // Seconds until they can be asked again; 0 when they can be now.
  double AskLivesTimeLeft(const Friend& who) const;
  void AskLives(const std::vector<std::string>& ids, Callback<Failure> onComplete = {});
  void SendLives(const std::vector<std::string>& ids, Callback<Failure> onComplete = {});

  // --- Gems for invitations: once for each friend who has come far enough, and once for ten friends.
  static bool HasReferral(const Friend& who) { return who.isInvited || who.isInviter; }
  // Players write their levels themselves: what is no number counts as 0.
  static int Number(const std::string& text);
  bool CanClaimReferral(const Friend& who) const;
  void ClaimReferral(const std::string& id);
  bool TryClaimFriendsGems();

 private:
  void OnStampFetched(DateTime stamp);
  void RenewFriends();
  void OnFriendsRenewed(const std::string& json);
  void EndFetch();
  void SendMails(const std::vector<std::string>& ids, MailType type, std::int64_t Friend::* when, const char* key,
                 Callback<Failure> onComplete);

  std::vector<std::string> friends;  // ids, in order
  std::string timeOutId;             // of the fetch that runs
};

FriendsManager& Friends();
