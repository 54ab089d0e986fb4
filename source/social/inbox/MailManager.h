#pragma once

#include <set>
#include <string>
#include <vector>

#include "backend/cloud/Snapshot.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "foundation/Mail.h"

// The player's inbox: mails of other players, which lie in the player's own node of the cloud, and those that the
// game's makers send to everybody. Both are listened to, each by itself, so that the inbox always shows what the cloud
// has. What was done here and hasn't reached the cloud yet counts already.
class MailManager final : public Component {
 public:
  void Init(Callback<bool> onComplete = {});
  // To both, unless that goes on already. Newcomers have only friends to hear from.
  void Listen();
  void BeginListenForUserMailChanges();
  void BeginListenForAdminMailChanges();

  // Presents and messages come one by one, oldest first; then all lives that were sent, as one group, and all who ask
  // for one.
  using Group = std::vector<Mail>;
  std::vector<Group> Mails;
  // Builds the groups anew.
  void UpdateList();
  Event<> MailListChanged;
  bool AreMailsAwaited() const;  // the cloud hasn't told them yet

  int Count() const { return static_cast<int>(Mails.size()); }
  int ReceivedLives() const;
  bool HasNewAskLivesMail() const;
  // Lives wait for an answer until they get one.
  int UnreadCount() const;
  bool isAnswering = false;  // requests for lives; the inbox may be closed meanwhile

  // Its node below the player's own in the cloud.
  static std::string PathOf(const Mail& mail);
  void MarkRead(const Mail& mail);
  // Here and in the cloud, in one save with what was done with them.
  void Remove(const Group& mails);

 private:
  void OnUserMails(Snapshot snapshot);
  void ListenForAdminMails();
  void OnAdminMails(Snapshot snapshot);

  bool alreadyInit = false;
  std::string userIdUserMailListened, userIdAdminMailListened;
  int userListener = 0, adminListener = 0;
  bool isAskingForAdminMails = false;
  std::set<std::string> removed;  // an older state of the cloud that comes late doesn't bring them back
};

MailManager& Mails();
