// The mirror of the player's record in the cloud.

#include <utility>

#include "backend/auth/BackendAuthManager.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/Claims.h"
#include "backend/cloud/FrameWrites.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/config/ABTestManager.h"
#include "backend/http/HttpClient.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/JsonText.h"
#include "engine/Log.h"
#include "engine/Vault.h"
#include "foundation/Mail.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/account/AccountRecord.h"
#include "vaza/dialogues/DialogueManager.h"

namespace {

// A placeholder that the database replaces with its own time when it stores the value, so the
// device's clock has no say in it.
constexpr const char* timestamp = R"({".sv":"timestamp"})";

std::string PlayerPath() {
  // Without a user the path keeps "$uid", as in "users/$uid/private/ai". So a write made before
  // signing in can be held already; UpdatePendingPlayerData gives it the id later.
  const BackendUser* user = BackendManager::User();
  return "users/" + (user ? user->UserId : "$uid") + "/";
}

bool IsDialogueRunning() {
  const Core* core = Core::Instance();
  return core && core->dialogueManager && core->dialogueManager->IsShowing();
}

// Who has signed in to an account still plays with another's record until the account's own was taken.
Failure CheckWhoseRecord() {
  // With nobody signed in there is no account that the record could be foreign to, so this is no
  // failure.
  if (!BackendManager::User() || AccountRecord::IsOfUser()) return {};
  return {{"The record belongs to another account"}};
}

}  // namespace

// --- Writes

void BackendManager::UpdatePlayerData(CloudValues values, Callback<Failure> onComplete, bool force) {
  // The values are held in the player's record, so it has to be loaded. The caller isn't called
  // back from here.
  if (!IsUsed() || !SaveManager::IsLoaded()) return;
  // The values aren't even held in this case: PlayerPath() names the new user, so the former
  // player's values would end up in the wrong account. They stay in the local save.
  if (const Failure failure = CheckWhoseRecord()) {
    SaveManager::SaveGame();
    return onComplete(failure);
  }
  HeldWrites::Texts texts;
  // When a path comes twice, the later value wins.
  for (CloudValue& value : values) texts[PlayerPath() + value.path] = std::move(value.json);
  // Held before the checks below, which may turn the write away. What they refuse stays held until
  // UpdatePendingPlayerData sends it.
  const HeldWrites::Tickets tickets = HeldWrites::Hold(texts);
  if (!*IsInitialized || *IsDestroying) return;
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete(failure);
  // The cloud may have a newer record, and sending now could put older values over it.
  if (!AccountRecord::IsNewest()) return onComplete({{"The account's record is looked at first"}});
  // `force` lifts just this one check; the ones above hold for forced writes too.
  if (!force && IsDialogueRunning()) return onComplete({{"Save data pending because tutorial active"}});
  // Hands over the tickets of this call, not all that is held.
  Instance()->writes->Add(tickets, std::move(onComplete));
}

void BackendManager::UpdatePendingPlayerData(Callback<Failure> onComplete) {
  if (!*IsInitialized || *IsDestroying) return;
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete(failure);
  if (const Failure failure = CheckWhoseRecord()) return onComplete(failure);
  if (!AccountRecord::IsNewest()) return onComplete({{"The account's record is looked at first"}});
  // Comes after CheckWhoseRecord, so that writes without a user aren't given to the wrong account,
  // and before All(), which asks by the user's id and would otherwise pass them over.
  HeldWrites::GiveUser(User()->UserId);
  Instance()->writes->Add(HeldWrites::All(User()->UserId), std::move(onComplete));
  Claims::AskAgain();
}

void BackendManager::ClearPendingData() {
  HeldWrites::Clear();
  // What was already gathered for this frame has to go as well, or it would still be sent after
  // the held values are gone.
  if (*IsInitialized && !*IsDestroying) Instance()->writes->Clear();
}

// --- Reads

namespace {

struct AllParts {
  JsonText privatePart, publicPart, socialPart;
  void Describe(Fields& f) { f("private", privatePart)("public", publicPart)("social", socialPart); }
};

// A part that the answer lacks keeps its default and becomes an empty text.
std::string TextOf(const JsonText& part) { return part == JsonText() ? std::string() : part.json; }

void TellParts(const std::string& json, Failure failure, const Callback<PlayerParts, Failure>& onComplete) {
  AllParts parts;
  if (!failure && !json.empty() && json != "null")  // as for an account without a record
    if (const std::string error = Json::Read(json, parts); !error.empty()) failure = {{error}};
  // On a failure the parts are empty, even if some could be read. An account without a record also
  // gets three empty texts, but with no failure: callers have to look at the failure to tell the
  // two apart.
  if (failure) return onComplete({}, failure);
  onComplete({TextOf(parts.privatePart), TextOf(parts.publicPart), TextOf(parts.socialPart)}, {});
}

}  // namespace

// At once: between two reads another device may write.
void BackendManager::FetchPlayerDataFromServer(Callback<PlayerParts, Failure> onComplete) {
  // Before the client has started nobody is called back; later refusals come with empty parts.
  if (!*IsInitialized) return;
  if (const Failure failure = CheckIfCanUpdatedata()) return onComplete({}, failure);
  Instance()->DB->FetchDirectly(PlayerPath(), {Instance(), [onComplete](Snapshot record, Failure failure) {
                                                 TellParts(record.json, failure, onComplete);
                                               }});
}

void BackendManager::FetchPlayerData(const Admission& account, Callback<PlayerParts, Failure> onComplete) {
  const auto take = [onComplete](const HttpAnswer& answer) {
    TellParts(answer.body, answer.HasFailed() ? FailureOf(answer) : Failure(), onComplete);
  };
  // The DB's client speaks for whoever is signed in, so this read goes out by itself with the
  // token of the other account. It asks for the whole record, so that TellParts can take the
  // answer just like a snapshot.
  HttpClient::Instance()->Send({.address = Instance()->address + "/tree/users/" + account.user.UserId + ".json",
                                .token = account.token,
                                .timeOut = 10},
                               {Instance(), take});
}

void BackendManager::FetchForceLoadFromBackend(Callback<bool, Failure> onComplete) {
  // A node without a value gives false without a failure, since FetchData starts from an empty T.
  FetchData<bool>("users/$uid/private/cc", std::move(onComplete));
}

void BackendManager::FetchLastSavedDatePlayerData(Callback<DateTime, Failure> onComplete) {
  FetchDates({PlayerPath() + "private/ai"}, {Instance(), [onComplete](std::vector<DateTime> dates, Failure failure) {
                                               // dates[0] exists on a failure too: FetchDates then
                                               // gives the Epoch for each path.
                                               onComplete(dates[0], failure);
                                             }});
}

// --- The daily copy, in seven files that take turns

void BackendManager::BackupToStorage() {
  // PlayerData of another account would be stored in the signed-in user's folder, so no copy is
  // made then.
  if (CheckIfCanUpdatedata() || CheckWhoseRecord()) return;
  const int index = SaveManager::privateData().backupIndexToSave;
  const std::string file = "playerdata/" + User()->UserId + "/backup/" + std::to_string(index) + ".json";
  Instance()->Auth->Client()->WithToken(
      {Instance(), [file, index](std::string token, Failure) {
         // The record is written out when the token has come, so the copy shows its state at that
         // moment. The index was taken earlier and is carried along, so that the file, the log and
         // the next number fit together.
         HttpClient::Instance()->Send({.address = Endpoint("GS_ADDRESS") + file,
                                       .method = "PUT",
                                       .body = Json::Write(SaveManager::playerData()),
                                       .token = token,
                                       .timeOut = 30},
                                      {Instance(), [index](const HttpAnswer& answer) {
                                         if (answer.HasFailed())
                                           return Log::Warning("BackUp SaveData " + std::to_string(index) + " failed");
                                         Log::Debug("BackUp SaveData " + std::to_string(index) + " Complete");
                                         int& next = SaveManager::privateData().backupIndexToSave;
                                         // The number moves on only after a success, so a failed
                                         // copy is tried again in the same file. After 5 comes 6,
                                         // and after 6 comes 0, which overwrites the first file.
                                         next = index >= 6 ? 0 : index + 1;
                                         // Without this save the next run could write to the same
                                         // file again.
                                         SaveManager::SaveGame();
                                       }});
       }});
}

// --- Mails

void BackendManager::SendConnectingSocialGift() {
  const PlayerData& player = SaveManager::playerData();
  // The socialId is sent in any case, with or without the mail.
  CloudValues values{&player.publicData.socialId};
  if (!player.socialData.userMails.contains("facebook_gift")) {
    // A fresh id makes a node of its own, so no other mail is overwritten. UpdatePlayerData puts
    // the user's path in front.
    const std::string mail = "social/g/" + Vault::RandomId() + "/";
    // Only the value 1 gives 100 gems. The default of 0 and other values give 40.
    const bool isLarge = ABTests().GetValue(Constants::AB_CONNECT_SOCIAL_GIFT, 0) == 1;
    // Translated here and stored as plain text, so the mail keeps the language in use when it was
    // sent.
    const auto text = [](const char* key) { return Json::Quote(outside->translate(key, "")); };
    values.emplace_back(mail + "c", text("admin"));
    values.emplace_back(mail + "h", timestamp);
    values.emplace_back(mail + "d", isLarge ? R"(["100 gem"])" : R"(["40 gem"])");
    values.emplace_back(mail + "f", text("fb_login_gift"));
    values.emplace_back(mail + "g", text("fb_login_gift_desc"));
    values.emplace_back(mail + "e", std::to_string(static_cast<int>(MailType::GIFT)));
  }
  // Forced, so that it goes out even while a dialogue is running.
  UpdatePlayerData(std::move(values), {}, true);
}

void BackendManager::SendAskLives(const std::vector<std::string>& receivers, const Mail& mail,
                                  Callback<Failure> onComplete) {
  // Read once, so all receivers' mails and their boxes bear the same time.
  const std::string now = std::to_string(outside->now().UnixMilliseconds());
  CloudValues values;
  for (const std::string& receiver : receivers) {
    // These are other players' records, so the paths are whole ones and go through UpdateData, not
    // through the player's own held writes.
    const std::string box = "users/" + receiver + "/social/", node = box + "g/" + Vault::RandomId() + "/";
    const auto add = [&](const char* key, const std::string& text) {
      // An empty text is left out, so the mail lacks that node instead of holding "".
      if (!text.empty()) values.emplace_back(node + key, Json::Quote(text));
    };
    // FetchLastUpdateMails reads this node, so the receiver's game can see from it that something
    // new has come.
    values.emplace_back(box + "a", now);
    add("a", mail.senderID);
    add("b", mail.socialID);
    add("c", mail.sender);
    // Each item becomes a numbered child. An empty one leaves a gap: of three items with the
    // second one empty, d/0 and d/2 are written.
    for (std::size_t i = 0; i < mail.items.size(); ++i) add(("d/" + std::to_string(i)).c_str(), mail.items[i]);
    add("f", mail.title);
    add("g", mail.message);
    values.emplace_back(node + "h", now);
    values.emplace_back(node + "e", std::to_string(static_cast<int>(mail.type)));
  }
  UpdateData(std::move(values), std::move(onComplete));
}
