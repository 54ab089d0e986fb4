#include "shell/account/AccountRecord.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "backend/auth/BackendProviderManager.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "economy/shop/IAPManager.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Scenes.h"
#include "engine/Vault.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "session/LevelKind.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/SceneID.h"
#include "shell/account/Entries.h"
#include "shell/account/RecordChoice.h"
#include "shell/account/TwoGames.h"
#include "vaza/home/HomePopUp.h"

namespace {

using Part = RecordChoice::Part;
using Winner = RecordChoice::Winner;
using Parts = PlayerParts;

// The few values of the cloud's copy that decide whose record counts. They can be read from one that is damaged
// elsewhere.
struct PrivateGlimpse {
  int challengeLevels = 0;
  std::int64_t saved = 0;
  bool isOrdered = false;
  JsonText lastWrite;
  void Describe(Fields& f) { f("ap", challengeLevels)("ai", saved)("cc", isOrdered)("gj", lastWrite); }
};
struct PublicGlimpse {
  int levels = 0;
  void Describe(Fields& f) { f("b", levels); }
};

KnownWrites::Write LastWriteOf(const Parts& copy) {
  PrivateGlimpse values;
  Json::Read(copy.privateJson, values);
  return KnownWrites::Write::From(values.lastWrite);
}

template <class Data>
Part Look(const std::string& json) {
  if (json.empty()) return Part::Missing;
  Data data;
  return Json::Read(json, data).empty() ? Part::Read : Part::Damaged;
}

RecordChoice::Owner OwnerOf(const PlayerData& player, const std::string& account) {
  if (player.lastBackendId == account) return RecordChoice::Owner::Account;
  const bool isOurs = player.lastBackendId.empty() || std::ranges::count(player.formerBackendIds, account) > 0;
  return isOurs ? RecordChoice::Owner::Nobody : RecordChoice::Owner::Another;
}

// When the player last did something in this record, as the cloud has it: 0 for a date that was never set.
std::int64_t LastDeed() {
  return std::max<std::int64_t>(SaveManager::privateData().lastSavedDate.UnixMilliseconds(), 0);
}

// Whether the cloud's copy has nothing that this record hasn't. A game from before writes had names leaves one without,
// but another date than this record's once its player did something.
bool IsKnown(const PrivateGlimpse& copy) {
  const auto last = KnownWrites::Write::From(copy.lastWrite);
  return SaveManager::playerData().knownWrites.Has(last.name) &&
         copy.saved == (last.name.empty() ? LastDeed() : last.saved);
}

// The last work (Works.h) of this device that it has sent, as far as this record knows. If the cloud's copy has a later
// one, that was done before an old save came back here, or in a copy of the game's folder.
std::int64_t LastSent() {
  return LastOf(KnownWrites::Write::From(SaveManager::privateData().lastWrite).works, SaveManager::playerData().device);
}

// Whether this record follows the cloud's copy, or the copy follows it. A copy that an older game has written tells no
// works, and counts as equal.
std::partial_ordering CompareWorks(const PrivateGlimpse& copy) {
  const PlayerData& player = SaveManager::playerData();
  const auto last = KnownWrites::Write::From(copy.lastWrite);
  if (player.works.empty() || last.works.empty() || copy.saved != last.saved) return std::partial_ordering::equivalent;
  const std::int64_t here = LastOf(player.works, player.device), there = LastOf(last.works, player.device);
  if (here != there && std::min(here, there) > LastSent()) return std::partial_ordering::unordered;
  // The copy had all of this device's works until an older game wrote over them.
  const bool beganAnew = LastOf(last.works, olderGames) > LastOf(player.works, olderGames);
  if (beganAnew && there == 0 && here <= LastSent()) return std::partial_ordering::equivalent;
  return Compare(player.works, last.works);
}

// Whether the operators want the cloud's copy to go on, and this device hasn't obeyed yet. The mark stays in the copy
// until the next write.
bool IsOrdered(const PrivateGlimpse& copy) {
  const std::string last = KnownWrites::Write::From(copy.lastWrite).name;
  return copy.isOrdered && (last.empty() || last != SaveManager::playerData().obeyedWrite);
}

// Nothing of another player's record may stay beside what the account has. The cloud keeps no empty part,
// so an account without a social one has no friends and mails yet.
void BeginAnew(PlayerData& player, const Parts& copy) {
  if (!copy.privateJson.empty()) player.privateData = {};
  if (!copy.publicJson.empty()) player.publicData = {};
  player.socialData = {};
  player.works.clear();
  player.lastBackendId.clear();
  player.formerBackendIds.clear();
}

void Take(PlayerData& player, const Parts& copy, const RecordChoice& choice) {
  if (choice.owner != RecordChoice::Owner::Account) BeginAnew(player, copy);
  player.hasBegunLevel = false;
  *SaveManager::shouldSyncData = false;  // like the line above, it told of the record that was here
  SaveManager::PopulateSaveData(copy.privateJson, copy.publicJson, copy.socialJson);
  *SaveManager::shouldSyncData |= SaveManager::ModifyLoadedVariables(player);
  // A copy that an older game has written tells no works, so this record's stay. They also stay known when the
  // operators have put an older state back: else the player would be asked about what they took away.
  const Works works = LastWriteOf(copy).works;
  player.works = works.empty() || choice.isOrdered ? Join(player.works, works) : works;
  *SaveManager::playerDataFetched = true;
}

struct PaidThings {
  std::vector<IAPPurchaseData> all;
  void Describe(Fields& f) { f("o", all); }
};

// What a guest has paid for and not got yet goes along to the account. Another account's stays with that one.
std::vector<IAPPurchaseData> OwedToGuest(const PlayerData& player, const RecordChoice& choice) {
  std::vector<IAPPurchaseData> owed;
  if (choice.owner != RecordChoice::Owner::Another || !player.publicData.socialId.empty()) return owed;
  std::vector<std::string> left = player.privateData.unconsumedIAP;
  for (const IAPPurchaseData& purchase : player.privateData.purchasedIAPs | std::views::reverse)
    if (const auto found = std::ranges::find(left, purchase.id); found != left.end()) {
      owed.push_back(purchase);
      left.erase(found);
    }
  return owed;
}

// Who bought something on one device and goes on with another's game keeps both.
std::vector<IAPPurchaseData> PurchasesToKeep(const PlayerData& player, const Parts& copy, const RecordChoice& choice) {
  if (choice.owner == RecordChoice::Owner::Another || choice.isOrdered) return OwedToGuest(player, choice);
  PaidThings purchases;
  Json::Read(copy.privateJson, purchases);
  const auto& here = player.privateData.purchasedIAPs;
  purchases.all.insert(purchases.all.end(), here.begin(), here.end());
  return purchases.all;
}

// The name and the id that the player has at the provider of the account.
void FillFromProvider() {
  PublicData& player = SaveManager::publicData();
  const std::string socialId = BackendManager::Instance()->providerManager->SocialId();
  const std::string& name = BackendManager::User()->DisplayName;
  const auto fill = [](std::string& member, const std::string& value) {
    if (std::exchange(member, value) != value) *SaveManager::shouldSyncData = true;
  };
  if (!socialId.empty()) fill(player.socialId, socialId);
  if (player.playerName.empty()) fill(player.playerName, name);
}

// Sends the record as it is: that is no deed which would make it newer than another device's.
void SendWhole(PlayerData& player, bool withSocial, Callback<Failure> onSent = {}) {
  CloudValues values{&player.privateData, &player.publicData};
  if (withSocial) values.push_back(&player.socialData);
  BackendManager::UpdatePlayerData(std::move(values), std::move(onSent));
  RecordMirror::Begin(player);
}

// Other players write into the social part, so what the cloud has of it stays.
void SendWhatLacks(const Parts& copy, Winner winner) {
  const bool isLacking = std::exchange(*SaveManager::shouldSyncData, false);
  if (winner == Winner::Cloud && !isLacking) return;
  SendWhole(SaveManager::playerData(), copy.socialJson.empty());
}

// --- Other devices of the account

RunState<std::string> newestOf;  // the account whose copy this record was compared with
RunState<bool> isComparing;      // or another device's copy waits to be taken over
RunState<bool> isBehind;         // another device was found to be ahead
RunState<bool> wasInterrupted;   // by that, at home or in a level
RunState<Parts> other;           // the copy, while the player has to choose between two games

// Each device writes the date of its last deed. A later one than this record's tells of another device.
void OnStamped(Snapshot stamp) {
  std::int64_t saved = 0;
  if (types::ReadNumber(stamp.json, saved) && saved > LastDeed()) AccountRecord::LookAgain();
}

void ListenForOthers(const BackendUser& user) {
  static RunState<std::pair<std::string, int>> listener;
  if (user.IsAnonymous() || listener->first == user.UserId) return;
  BackendDbManager& database = *BackendManager::Instance()->DB;
  database.Forget(listener->second);
  *listener = {user.UserId,
               database.Listen("users/" + user.UserId + "/private/ai", {BackendManager::Instance(), &OnStamped})};
}

void BelongToUser() {
  const BackendUser& user = *BackendManager::User();
  PlayerData& player = SaveManager::playerData();
  if (!player.lastBackendId.empty()) player.formerBackendIds.push_back(player.lastBackendId);
  std::erase(player.formerBackendIds, user.UserId);
  player.lastBackendId = *newestOf = user.UserId;
  *isComparing = *isBehind = false;
  *other = {};
  ListenForOthers(user);
}

bool IsAtTitle() {
  const int scene = Scenes::ActiveIndex();
  return scene == SceneID::InitScene || scene == SceneID::TitleScene;
}

// This device's next write may follow the one that has made the cloud's copy.
void Follow(const Parts& copy) { SaveManager::playerData().knownWrites.SetLast(LastWriteOf(copy).name); }

// A copy of the game's folder goes by this device's name, too. The works that were sent stay with the old name, and
// those that the cloud hasn't got yet go over to the new one.
void RenameDevice(PlayerData& player) {
  const std::int64_t work = LastOf(player.works, player.device), sent = LastSent();
  const std::string old = std::exchange(player.device, Vault::RandomId());
  if (work <= sent) return;
  player.works[old] = sent;
  player.works[player.device] = work;
}

// Brings this record and the cloud's copy together, as was decided.
void Unite(const Parts& copy, const RecordChoice& choice) {
  PlayerData& player = SaveManager::playerData();
  const SaveManager::Together together;
  const Winner winner = choice.Decide();
  const std::vector<IAPPurchaseData> purchases = PurchasesToKeep(player, copy, choice);
  const KnownWrites::Write last = LastWriteOf(copy);
  if (choice.owner == RecordChoice::Owner::Account && LastOf(last.works, player.device) > LastSent())
    RenameDevice(player);
  const Entries entries = winner == Winner::Cloud ? Entries::Of(player) : Entries::Of(copy);
  if (winner == Winner::Cloud || choice.owner != RecordChoice::Owner::Account) BackendManager::ClearPendingData();
  if (winner == Winner::Cloud) Take(player, copy, choice);
  if (choice.owner != RecordChoice::Owner::Another && !choice.isOrdered) entries.AddTo(player);
  if (winner == Winner::Device) player.works = Join(player.works, last.works);
  if (last.works.empty() && choice.there.levels > 0) player.works[olderGames] = choice.there.saved;
  BelongToUser();
  Follow(copy);
  if (choice.isOrdered) player.obeyedWrite = last.name;
  *SaveManager::forceLoadServerData = false;
  player.privateData.forceLoadFromBackend = false;
  Purchases().TakeOver(purchases);
  FillFromProvider();
  SaveManager::SaveGame();
  if (winner == Winner::Cloud) Feature::Tell(&Feature::Moments::onRecordReplaced);
  if (choice.owner != RecordChoice::Owner::Account) Core::Instance()->ReAddAllInternetRequiredManagers();
  SendWhatLacks(copy, winner);
  BackendManager::UpdatePendingPlayerData();
}

// A device that is behind goes on from the title, where Play takes the cloud's copy over.
void LeaveToTitle() {
  *wasInterrupted = !IsAtTitle();
  LevelKind::End();  // else home would tell that it was left, and is lost
  Core::Instance()->ReturnToTitle();
}

void OnCopyRead(Parts copy, Failure failure) {
  if (failure || !AccountRecord::IsOfUser()) return void(*isComparing = false);
  RecordChoice choice = AccountRecord::Compare(copy, BackendManager::User()->UserId, false);
  choice.isPlaying = !IsAtTitle();
  const Winner winner = choice.Decide();
  if (winner == Winner::Open) return void(*other = std::move(copy));
  *isBehind = winner != Winner::Device && choice.there != choice.here;
  if (winner == Winner::Nobody) return void(*isComparing = false);  // the next change looks again
  if (winner == Winner::Cloud) return LeaveToTitle();
  // What waits are single values. Between those of another device they would make a record that nobody has played.
  if (!choice.isKnown) return Unite(copy, choice);
  BelongToUser();
  Follow(copy);
  BackendManager::UpdatePendingPlayerData();
}

void ReadCopy() {
  newestOf->clear();
  if (!std::exchange(*isComparing, true))
    BackendManager::FetchPlayerDataFromServer({BackendManager::Instance(), &OnCopyRead});
}

// Which of the two games goes on is asked at home: nobody is thrown out of a level for a question.
void AskAtHome() {
  if (other->privateJson.empty() || !AccountRecord::IsOfUser()) return;
  const auto settle = [copy = *other](const RecordChoice& choice) {
    AccountRecord::Settle(copy, choice);
    if (choice.Decide() == Winner::Cloud) Core::Instance()->ReturnToTitle();
  };
  TwoGames::Ask(AccountRecord::Compare(*other, BackendManager::User()->UserId, false), *other,
                {BackendManager::Instance(), settle});
}
const HomePopUp question("two games", &AskAtHome);

}  // namespace

bool AccountRecord::IsOfUser() {
  const BackendUser* user = BackendManager::User();
  return user && user->UserId == SaveManager::playerData().lastBackendId;
}

bool AccountRecord::IsNewest() {
  const BackendUser* user = BackendManager::User();
  if (!*isComparing && (user->IsAnonymous() || *newestOf == user->UserId)) return true;
  ReadCopy();
  return false;
}

bool AccountRecord::IsBehind() { return *isBehind; }
bool AccountRecord::WasInterrupted() { return std::exchange(*wasInterrupted, false); }

void AccountRecord::Doubt() {
  newestOf->clear();
  *isComparing = false;
  *other = {};
}

void AccountRecord::LookAgain() {
  if (IsOfUser() && !BackendManager::User()->IsAnonymous()) ReadCopy();
}

void AccountRecord::OnRefused() {
  if (IsOfUser()) ReadCopy();
}

void AccountRecord::Adopt(Callback<Failure> onFilled) {
  PlayerData& player = SaveManager::playerData();
  if (!player.lastBackendId.empty()) RenameDevice(player);
  BelongToUser();
  player.knownWrites = {};
  BackendManager::ClearPendingData();
  SendWhole(player, true, std::move(onFilled));
}

RecordChoice AccountRecord::Compare(const Parts& copy, const std::string& account, bool prefersCloud) {
  const PlayerData& player = SaveManager::playerData();
  PrivateGlimpse privateValues;
  PublicGlimpse publicValues;
  Json::Read(copy.privateJson, privateValues);
  Json::Read(copy.publicJson, publicValues);
  return {.owner = OwnerOf(player, account),
          .here = {player.publicData.currentLevelPlayed, player.privateData.currentChallengingLevel, LastDeed()},
          .works = CompareWorks(privateValues),
          .isWaiting = !HeldWrites::IsEmpty(),
          .prefersCloud = prefersCloud,
          .privatePart = Look<PrivateData>(copy.privateJson),
          .publicPart = Look<PublicData>(copy.publicJson),
          .there = {publicValues.levels, privateValues.challengeLevels, privateValues.saved},
          .isKnown = IsKnown(privateValues),
          .isOrdered = IsOrdered(privateValues)};
}

Failure AccountRecord::Settle(const Parts& copy, const RecordChoice& choice) {
  if (choice.Decide() == Winner::Nobody) return {{"the account's record can't be read"}};
  Unite(copy, choice);
  return {};
}

void AccountRecord::OnLinked() {
  BelongToUser();
  FillFromProvider();
  SendWhole(SaveManager::playerData(), false);
}
