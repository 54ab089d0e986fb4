/*
 * Keeps the inbox in step with two places in the cloud and offers it as groups. Listen() may be
 * called again and again, on sign-in, on connection and on a visit home, because each listener
 * remembers the user it serves. Snapshots are merged into the mails of the save, and from these
 * UpdateList() builds the groups and raises MailListChanged. MarkRead() and Remove() change the
 * save and tell the cloud.
 */
#include "social/inbox/MailManager.h"

#include <algorithm>

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/Claims.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/config/ConnectionManager.h"
#include "engine/Classes.h"
#include "engine/JsonRecords.h"
#include "engine/Log.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/Settings.h"
#include "shell/account/AccountRecord.h"

template struct Registered<MailManager>;

MailManager& Mails() { return *Core::Instance()->mailManager; }

// The cloud names all by the short keys of SocialData::Describe: "g" are mails of players, "c" those of the makers, and
// "d" tells which of these have ever come.

namespace {

using MailMap = OrderedMap<std::string, Mail>;

SocialData& Social() { return SaveManager::playerData().socialData; }

// An empty text means a box without mails, not a fault, and gives true. After a fault the callers
// drop the whole snapshot and keep what the save has.
bool Read(const std::string& json, MailMap& mails) {
  const std::string fault = json.empty() ? "" : Json::ReadEach(json, mails);
  if (!fault.empty()) Log::Error("[MailManager] These are no mails: " + fault);
  return fault.empty();
}

// Friends write to newcomers, too: the core starts this manager only once some levels are won.
const Feature mailsFeature("mails",
                           {.onHomeVisit = [] { Mails().Listen(); }, .onRecordReplaced = [] { Mails().UpdateList(); }});

}  // namespace

void MailManager::Init(Callback<bool> onComplete) {
  // Subscribes only once; a later call just answers. The flag has to be set before Listen() below,
  // because the makers' mails aren't asked for while it's false.
  if (!std::exchange(alreadyInit, true)) {
    BackendAuthManager::SignedIn->Add(this, &MailManager::Listen);
    Connections().BackendConnectionChanged.Add(this, [this](bool isThere) {
      if (isThere) Listen();
    });
    Listen();
    // Shows the mails of the save at once, without waiting for the cloud.
    UpdateList();
  }
  onComplete(true);
}

void MailManager::Listen() {
  BeginListenForUserMailChanges();
  BeginListenForAdminMailChanges();
}

bool MailManager::AreMailsAwaited() const {
  // The makers' mails wait twice: for the list of those received, then for the listener that
  // starts after it. Until then adminListener is 0.
  return isAskingForAdminMails || BackendManager::IsAwaited(userListener) ||
         (adminListener && BackendManager::IsAwaited(adminListener));
}

// --- What other players send

void MailManager::BeginListenForUserMailChanges() {
  const std::string id = BackendManager::TryGetBackendUserId();
  // Without a user there is no box, and for the same user a listener runs already. After a change
  // of account the ids differ, and the old listener gives way to one for the new box.
  if (id.empty() || id == userIdUserMailListened) return;
  BackendDbManager& cloud = *BackendManager::Instance()->DB;
  cloud.Forget(userListener);
  userListener = cloud.Listen("users/" + id + "/social/g", {this, &MailManager::OnUserMails});
  userIdUserMailListened = id;
}

void MailManager::OnUserMails(Snapshot snapshot) {
  MailMap mails;
  const std::string box = "users/" + userIdUserMailListened + "/social/g";
  // If either check fails, the save keeps its mails. Complete() adds the changes of this game that
  // are still on their way, or an older state could undo them.
  if (!AccountRecord::IsOfUser() || !Read(HeldWrites::Complete(box, snapshot.json), mails)) return;
  for (const std::string& id : removed) mails.erase(id);
  // A present that was given, but whose answer got lost, stays until it's paid.
  for (const auto& [id, mail] : Social().userMails)
    if (Claims::IsNoted(box + "/" + id)) mails[id] = mail;
  // Compares both as text. Without this, each own change that comes back would save again and
  // raise MailListChanged for nothing.
  if (Json::Write(mails) == Json::Write(Social().userMails)) return;  // this game's own change
  Social().userMails = std::move(mails);
  SaveManager::SaveGame();
  UpdateList();
}

// --- What the makers send

// First it has to be known what came to the player's other devices.
void MailManager::BeginListenForAdminMailChanges() {
  const std::string id = BackendManager::TryGetBackendUserId();
  if (!alreadyInit || id.empty() || id == userIdAdminMailListened) return;
  isAskingForAdminMails = true;
  BackendManager::FetchReceivedAdminMailData({this, [this, id](OrderedMap<std::string, int> received, Failure failure) {
                                                isAskingForAdminMails = false;
                                                // The id is set only after a success, so a failure
                                                // leaves the way open for the next Listen(). Two
                                                // requests may be under way at once; the one that
                                                // answers second finds the id set and stops.
                                                if (failure || id == userIdAdminMailListened) return;
                                                userIdAdminMailListened = id;
                                                // Only the keys count, the value is 1 for all. Those
                                                // that the save knows already stay.
                                                for (const auto& [mail, one] : received)
                                                  Social().receivedAdminMails[mail] = 1;
                                                ListenForAdminMails();
                                              }});
}

void MailManager::ListenForAdminMails() {
  BackendDbManager& cloud = *BackendManager::Instance()->DB;
  cloud.Forget(adminListener);
  adminListener = cloud.Listen(Settings::Get().cheatActivate ? "content/admin/mails_test" : "content/admin/mails",
                               {this, &MailManager::OnAdminMails});
}

// Takes only what never came before: what was answered and removed doesn't come again. What is taken back goes.
void MailManager::OnAdminMails(Snapshot snapshot) {
  MailMap sent;
  if (!AccountRecord::IsOfUser() || !Read(snapshot.json, sent)) return;
  SocialData& social = Social();
  CloudValues changes;
  for (auto& [id, mail] : sent) {
    if (social.adminMails.contains(id)) {
      // The makers may have changed the content, which is taken over below, but whether it was
      // read is the player's own and has to outlast that.
      mail.readStatus = social.adminMails.at(id).readStatus;
      social.adminMails.at(id) = mail;
    } else if (!social.receivedAdminMails.contains(id)) {
      social.adminMails[id] = mail;
      // This mark outlives the mail, as Remove() leaves it alone. A mail that is marked but no
      // longer in the box matches neither case and is passed over.
      social.receivedAdminMails[id] = 1;
      changes.emplace_back("social/c/" + id, Json::Write(mail));
      changes.emplace_back("social/d/" + id, "1");
    }
  }
  // Walks over a copy, since erasing from the map that is being walked would break the loop. The
  // mark of receipt stays, so a mail taken back doesn't return under the same id.
  for (const auto& [id, mail] : MailMap(social.adminMails)) {
    if (sent.contains(id)) continue;
    social.adminMails.erase(id);
    changes.emplace_back("social/c/" + id, "null");
  }
  SaveManager::SaveGame();
  if (!changes.empty()) BackendManager::UpdatePlayerData(std::move(changes));
  UpdateList();
}

// --- The groups

void MailManager::UpdateList() {
  // References to groups or their mails are invalid from here on, and an index may mean another
  // mail afterwards.
  Mails.clear();
  Group received, asked;
  const auto file = [&](MailMap& mails, MailLocation location) {
    // Writes id, place and name into the saved mails themselves; the groups then get copies.
    // PathOf() and MarkRead() rely on the first two.
    for (auto& [id, mail] : mails) {
      mail.id = id;
      mail.mailLocation = location;
      // A friend may have another name by now.
      if (Social().friends.contains(mail.senderID)) mail.sender = Social().friends.at(mail.senderID).name;
      if (mail.type == MailType::ASK_LIVES)
        asked.push_back(mail);
      else if (mail.type == MailType::SEND_LIVES)
        received.push_back(mail);
      else
        Mails.push_back({mail});
    }
  };
  file(Social().userMails, MailLocation::USER);
  file(Social().adminMails, MailLocation::ADMIN);
  // Sorts only letters and presents, as the hearts aren't in the list yet. Those of the same date
  // keep their order, players' mails before the makers'. Two letters, three lives sent and one
  // request end up as groups of 1, 1, 3 and 1.
  std::ranges::stable_sort(Mails, {}, [](const Group& group) { return group.front().date; });
  if (!received.empty()) Mails.push_back(std::move(received));
  // Requests must come last, because HasNewAskLivesMail() looks only at the end of the list.
  if (!asked.empty()) Mails.push_back(std::move(asked));
  MailListChanged();
}

int MailManager::ReceivedLives() const {
  for (const Group& group : Mails)
    if (group.front().type == MailType::SEND_LIVES) return static_cast<int>(group.size());
  return 0;
}

bool MailManager::HasNewAskLivesMail() const {
  return !Mails.empty() && Mails.back().front().type == MailType::ASK_LIVES;
}

// Counts mails, not rows: two unread letters and a group of three unread lives give 5, where
// Count() gives 3.
int MailManager::UnreadCount() const {
  int count = 0;
  for (const Group& group : Mails)
    for (const Mail& mail : group) count += !mail.readStatus;
  return count;
}

// --- What the player does with them

std::string MailManager::PathOf(const Mail& mail) {
  // Needs the mail's id and place to be filled in, nothing else.
  return (mail.mailLocation == MailLocation::USER ? "social/g/" : "social/c/") + mail.id;
}

void MailManager::MarkRead(const Mail& mail) {
  MailMap& mails = mail.mailLocation == MailLocation::USER ? Social().userMails : Social().adminMails;
  // Stops if the mail has gone meanwhile or was read before, so nothing is written twice.
  if (!mails.contains(mail.id) || std::exchange(mails.at(mail.id).readStatus, true)) return;
  // The groups hold copies, so the flag has to be set here as well. The list isn't built anew, and
  // MailListChanged stays silent.
  for (Group& group : Mails)
    if (group.front().id == mail.id) group.front().readStatus = true;
  BackendManager::UpdatePlayerData({{PathOf(mail) + "/i", "true"}});
  SaveManager::SaveGame();
}

void MailManager::Remove(const Group& mails) {
  const SaveManager::Together together;
  CloudValues changes;
  for (const Mail& mail : mails) {
    (mail.mailLocation == MailLocation::USER ? Social().userMails : Social().adminMails).erase(mail.id);
    // Noted before the cloud is told, so that OnUserMails() already leaves the mail out of
    // snapshots from the time between.
    removed.insert(mail.id);
    changes.emplace_back(PathOf(mail), "null");
  }
  BackendManager::UpdatePlayerData(std::move(changes));
  SaveManager::SaveGame();
  // Has to come last: the mails given may be a group of this very list, which is cleared here.
  UpdateList();
}
