/*
 * Lets the record of this device meet the cloud's copy of the account in many states, and checks
 * which one goes on and that nothing is lost on the way. For each row, Prepare builds both sides
 * from one common record, writes the cloud's side through the database and hands the other to
 * SaveManager; Settle then reads the cloud and decides. The first test covers levels, coins and
 * money spent, the second purchases that are still owed. Each row must set up both sides again,
 * because settling changes them.
 */
#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/HeldWrites.h"
#include "cloud/Store.h"
#include "cloud/Tree.h"
#include "economy/offers/IAPChest.h"
#include "economy/offers/MonthlyPassOffer.h"
#include "economy/shop/ShopData.h"
#include "engine/Clock.h"
#include "engine/Copier.h"
#include "engine/Scenes.h"
#include "foundation/Outside.h"
#include "pilot/Pilot.h"
#include "shell/account/AccountRecord.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"

namespace {

// The record of this device and the cloud's copy of the signed-in account before they meet, and who wins.
// This device has 500 coins, the cloud 100.
struct Meeting {
  std::string what;
  // "$uid" stands for the id of the signed-in user, which Prepare fills in; an empty owner means
  // that the record has never belonged to anyone.
  std::string owner = "$uid";  // of this device's record
  bool wasOwn = false;         // before that owner it was the account's
  int levels = 10;
  int challengeLevels = 0;
  bool hasBought = false;
  bool isWaiting = false;  // its coins weren't sent yet
  bool prefersCloud = false;

  int cloudLevels = 10;
  bool hasCloudBought = false;
  bool isCloudLater = false;
  bool hasOtherWritten = false;  // nothing of it a deed
  // Set in the cloud's copy as forceLoadFromBackend; the cloud's record then wins even over newer
  // levels of this device.
  bool isOrdered = false;
  bool hasPrivate = true;
  bool hasPublic = true;
  // A path below the user's node, where Prepare puts a text in place of the value. Empty means no
  // damage.
  const char* damage = "";  // a member that can't be read

  // Device and Cloud name the side whose coins remain. Both stands for rows where the cloud has
  // its public part alone, and this device's coins join it. Nobody and Open end in a failure: in
  // the first the copy can't be read, in the second each side has something of its own that can't
  // be dropped unasked.
  enum { Device, Cloud, Nobody, Both, Open } winner = Device;
};

// A row names what differs from the defaults, under which both sides are at level 10, the device's
// own record is in order and this device wins.
const std::vector<Meeting> meetings = {
    // --- The account's own record
    {.what = "nothing has happened"},
    {.what = "this device is ahead", .levels = 12},
    {.what = "this device is ahead, and in doubt", .levels = 12, .prefersCloud = true},
    {.what = "something was bought here", .hasBought = true, .prefersCloud = true, .winner = Meeting::Cloud},
    {.what = "what changed here waits", .isWaiting = true},
    {.what = "what changed here waits, and is in doubt", .isWaiting = true, .prefersCloud = true},
    {.what = "a record in doubt", .prefersCloud = true, .winner = Meeting::Cloud},
    {.what = "another device played on", .cloudLevels = 12, .winner = Meeting::Cloud},
    {.what = "another device played on, and something waits",
     .isWaiting = true,
     .cloudLevels = 12,
     .winner = Meeting::Cloud},
    {.what = "another device furnished a room", .isCloudLater = true, .winner = Meeting::Cloud},
    {.what = "another device bought something", .hasCloudBought = true, .winner = Meeting::Cloud},
    {.what = "another device did what makes no record newer", .hasOtherWritten = true, .winner = Meeting::Cloud},
    {.what = "and this one, too", .isWaiting = true, .hasOtherWritten = true, .winner = Meeting::Cloud},
    {.what = "and its copy is damaged", .hasOtherWritten = true, .damage = "private/y"},
    {.what = "bought there, won here", .levels = 12, .hasCloudBought = true},
    {.what = "won there, bought here", .hasBought = true, .cloudLevels = 12, .winner = Meeting::Cloud},
    {.what = "after the last level, challenge levels count", .challengeLevels = 2},
    {.what = "both were played on", .levels = 12, .cloudLevels = 11, .winner = Meeting::Open},
    {.what = "both, where it shows in no level", .challengeLevels = 2, .isCloudLater = true, .winner = Meeting::Open},
    {.what = "both, and the record is in doubt",
     .levels = 12,
     .prefersCloud = true,
     .cloudLevels = 11,
     .winner = Meeting::Open},
    {.what = "both, but the operators put the account right",
     .levels = 12,
     .cloudLevels = 11,
     .isOrdered = true,
     .winner = Meeting::Cloud},
    {.what = "the operators put the account right", .isOrdered = true, .winner = Meeting::Cloud},
    {.what = "they took levels away", .levels = 12, .isWaiting = true, .isOrdered = true, .winner = Meeting::Cloud},

    // --- Parts that are missing or can't be read
    {.what = "the cloud has lost all", .prefersCloud = true, .hasPrivate = false, .hasPublic = false},
    {.what = "the cloud has lost the levels", .prefersCloud = true, .hasPublic = false},
    {.what = "the cloud has lost the coins", .prefersCloud = true, .hasPrivate = false, .winner = Meeting::Both},
    {.what = "a damaged copy is replaced", .damage = "private/y"},
    {.what = "a damaged copy that is ahead stays", .cloudLevels = 12, .damage = "private/y", .winner = Meeting::Nobody},
    {.what = "a damaged copy in its place", .prefersCloud = true, .damage = "public/c", .winner = Meeting::Nobody},
    {.what = "what the operators did can't be read",
     .isOrdered = true,
     .damage = "private/y",
     .winner = Meeting::Nobody},

    // --- Somebody else's record
    {.what = "a guest signs in", .owner = "guest", .prefersCloud = true, .winner = Meeting::Cloud},
    {.what = "a guest plays on after a read that failed", .owner = "guest", .winner = Meeting::Cloud},
    {.what = "a guest who is ahead", .owner = "guest", .levels = 99, .hasBought = true, .winner = Meeting::Cloud},
    {.what = "a guest with writes of his own", .owner = "guest", .isWaiting = true, .winner = Meeting::Cloud},
    {.what = "a guest, and an account that is empty", .owner = "guest", .hasPrivate = false, .hasPublic = false},
    {.what = "a guest, and an account without coins", .owner = "guest", .hasPrivate = false, .winner = Meeting::Both},
    {.what = "a guest, and an account without levels", .owner = "guest", .hasPublic = false, .winner = Meeting::Cloud},
    {.what = "a guest, and a private part that can't be read",
     .owner = "guest",
     .damage = "private/y",
     .winner = Meeting::Nobody},
    {.what = "a guest, and a public part that can't be read",
     .owner = "guest",
     .damage = "public/c",
     .winner = Meeting::Nobody},

    // --- The session was lost, and the player went on as a guest
    {.what = "it was played on", .owner = "guest", .wasOwn = true, .levels = 12, .prefersCloud = true},
    {.what = "and something was bought, here and there",
     .owner = "guest",
     .wasOwn = true,
     .levels = 12,
     .hasBought = true,
     .prefersCloud = true,
     .hasCloudBought = true},
    {.what = "another device is further",
     .owner = "guest",
     .wasOwn = true,
     .hasBought = true,
     .prefersCloud = true,
     .cloudLevels = 12,
     .winner = Meeting::Cloud},
    {.what = "both were played on as a guest and with the account",
     .owner = "guest",
     .wasOwn = true,
     .levels = 12,
     .prefersCloud = true,
     .cloudLevels = 14,
     .winner = Meeting::Open},

    // --- The save was lost
    {.what = "a new record", .owner = "", .levels = 0, .winner = Meeting::Cloud},
    {.what = "a new record that was played on", .owner = "", .levels = 30, .winner = Meeting::Open},
};

// Sets the money spent and doesn't add to it, which is enough as a record buys once at most here.
// The product has to be in ShopData, as its price is taken from there.
void Buy(PrivateData& player, const char* product) {
  player.purchasedIAPs.push_back({product, DateTime(2026, 3, 1)});
  player.moneySpent = ShopData::Find(product)->Price;
}

// Something that nobody gives up unasked.
void Note(PlayerData& player, const char* device) {
  DateTime& last = player.privateData.lastSavedDate;
  // The later of the last save and the present, plus a minute, so the deed is newer than the save
  // before it. Saved at 12:00 and noted at 12:05, it gets 12:06.
  last = std::max(last, Clock::UtcNow()).AddSeconds(60);
  player.works[device] = last.UnixMilliseconds();
}

// Puts both sides into the state of the row.
void Prepare(const Meeting& row, const PlayerData& first) {
  const std::string id = BackendManager::User()->UserId, node = "users/" + id + "/";
  // Starting from the same record as the device's side, the copy shares its earlier deeds, so what
  // differs comes from the row.
  PlayerData there = CopyRecord(first);
  there.privateData.totalCoins = 100;
  if (row.hasCloudBought) Buy(there.privateData, "s_gems");
  there.privateData.forceLoadFromBackend = row.isOrdered;
  there.publicData.currentLevelPlayed = row.cloudLevels;
  // Levels that the cloud is ahead by were played somewhere, so they count as a deed of the other
  // device.
  if (row.isCloudLater || row.cloudLevels > first.publicData.currentLevelPlayed) Note(there, "there");
  // Whose write was the last: this device's, or another's.
  KnownWrites writes;
  // The mark of the cloud's last write. The device gets the same writes below, and so takes that
  // write for its own unless the row says otherwise.
  const KnownWrites::Write last = writes.Next(there.privateData.lastSavedDate, there.works);
  there.privateData.lastWrite = {};
  BackendDbManager& database = *BackendManager::Instance()->DB;
  database.Set(node + "private", row.hasPrivate ? Json::Write(there.privateData) : "null", {});
  // Follows the private part, and is left out without one, since it would bring a part back that
  // has to be missing.
  if (row.hasPrivate) database.Set(node + "private/gj", Json::Write(last), {});
  database.Set(node + "public", row.hasPublic ? Json::Write(there.publicData) : "null", {});
  // Comes last, or the parts written above would replace the damage.
  if (*row.damage) database.Set(node + row.damage, "\"many\"", {});

  PlayerData here = CopyRecord(first);
  here.privateData.totalCoins = 500;
  here.knownWrites = writes;
  // With another write remembered as the last, the mark in the cloud is a stranger's.
  if (row.hasOtherWritten || row.hasCloudBought) here.knownWrites.SetLast("an older one");
  here.privateData.currentChallengingLevel = row.challengeLevels;
  // A guest's or a new record shares no deeds with the account. One that was the account's before
  // keeps them, so it can be told what happened since.
  if (row.owner != "$uid" && !row.wasOwn) here.works.clear();
  if (row.levels == 0) here.privateData.lastSavedDate = {};
  // Has to follow the two lines above, which would otherwise clear the new deed or its date.
  if (row.challengeLevels > 0 || row.levels > first.publicData.currentLevelPlayed) Note(here, "here");
  if (row.hasBought) Buy(here.privateData, "xs_gems_2");
  here.publicData.currentLevelPlayed = row.levels;
  here.lastBackendId = row.owner == "$uid" ? id : row.owner;
  if (row.wasOwn) here.formerBackendIds = {id};
  // The record is moved away here, so the line below asks SaveManager for the owner.
  SaveManager::Init(std::move(here));
  // The 500 coins that the cloud, with its 100, hasn't heard of. The path is that of the record's
  // owner, so a guest's write waits under the guest's id.
  if (row.isWaiting) HeldWrites::Hold({{"users/" + SaveManager::playerData().lastBackendId + "/private/e", "500"}});
  Game::Frames(0.05f);
}

// Reads the account's parts and, if that worked, lets CloudGame::Settle decide; an empty failure
// means success. The callback captures nothing, hence the static result. It keeps its former value
// until the callback runs, so the answer has to come within the frames below.
Failure Settle(bool prefersCloud) {
  static RunState<Failure> result;
  *SaveManager::forceLoadServerData = prefersCloud;
  BackendManager::FetchPlayerDataFromServer({[](PlayerParts parts, Failure failure) {
    *result = failure ? failure : CloudGame::Settle(parts, *SaveManager::forceLoadServerData);
  }});
  Game::Frames(0.1f);
  return *result;
}

}  // namespace

TEST_CASE("Whichever records meet, no account loses levels, coins or purchases") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // The level that Meeting has as its default for both sides.
  SaveManager::publicData().currentLevelPlayed = 10;
  // A deed both sides know of. It also gives the record a date of its last save, which a new one
  // lacks.
  Note(SaveManager::playerData(), "first");
  const PlayerData first = CopyRecord(SaveManager::playerData());
  for (const Meeting& row : meetings) {
    CAPTURE(row.what);
    Prepare(row, first);
    const nlohmann::json before = CloudGame::Remote();
    const Failure failure = Settle(row.prefersCloud);
    const PlayerData& player = SaveManager::playerData();
    // The coins tell whose private part is in use: 100 are the cloud's, 500 this device's, which
    // also stay after a failure.
    CHECK(player.privateData.totalCoins == (row.winner == Meeting::Cloud ? 100 : 500));
    CHECK(static_cast<bool>(failure) == (row.winner == Meeting::Nobody || row.winner == Meeting::Open));
    if (failure) {
      // A failure must leave the cloud and the wish to prefer it untouched, so that the next
      // attempt starts from the same state.
      CHECK(CloudGame::Remote() == before);
      CHECK(*SaveManager::forceLoadServerData == row.prefersCloud);
      continue;
    }
    // After a success the record belongs to the user, nothing waits to be sent, the preference is
    // used up and both sides are equal.
    CHECK(AccountRecord::IsOfUser());
    CHECK(HeldWrites::IsEmpty());
    CHECK_FALSE(*SaveManager::forceLoadServerData);
    CHECK(CloudGame::Remote() == CloudGame::Local());

    // Whether this device's levels and purchases have to survive. Those of a guest who never had
    // the account don't, nor do those that the operators overrule.
    const bool isOwn = (row.owner != "guest" || row.wasOwn) && !row.isOrdered;
    CHECK(player.publicData.currentLevelPlayed >= (row.hasPublic ? row.cloudLevels : 0));
    CHECK(player.publicData.currentLevelPlayed >= (isOwn ? row.levels : 0));
    // Purchases of both sides add up, whoever wins. In "won there, bought here" the cloud's record
    // goes on with its 12 levels, and the price of xs_gems_2 is still counted.
    const float spent = (row.hasCloudBought ? ShopData::Find("s_gems")->Price : 0) +
                        (row.hasBought && isOwn ? ShopData::Find("xs_gems_2")->Price : 0);
    CHECK(player.privateData.moneySpent == doctest::Approx(spent));
  }
}

// Gives both sides purchase lists that overlap in part and checks what the surviving record still
// owes the player: purchases that it didn't know before, each of them once.
TEST_CASE("What was paid for on two devices is owed once to whoever goes on") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const PlayerData first = CopyRecord(SaveManager::playerData());
  const std::string id = BackendManager::User()->UserId;
  // Both sides have old. The same product was bought here and there on different dates, so these
  // are two purchases, and unknown is in the cloud's list alone.
  const IAPPurchaseData old{"xs_gems_2", DateTime(2026, 1, 1)}, here{"s_gems", Clock::UtcNow()},
      there{"s_gems", DateTime(2026, 1, 2)}, unknown{"sold no more", DateTime(2026, 1, 3)};
  struct Case {
    const char* what;
    int levels;  // of this device; the other has 10
    std::string owner = {};
    bool isOrdered = false;
    std::vector<std::string> owed = {};
    // The guest's purchase is also listed as unconsumed, which lets it move to the account.
    bool isGuestOwed = false;
    // An id on the guest's record ties it to another account, and then the purchase must not move.
    std::string socialId = {};
  };
  const std::vector<Case> cases{{"this device goes on", 12, id, false, {"s_gems", "sold no more"}},
                                {"the other goes on", 8, id, false, {"s_gems"}},
                                {"the operators put the account right", 12, id, true},
                                {"a guest's belong to the guest", 12, "guest"},
                                {"but for what the guest hasn't got yet", 12, "guest", false, {"s_gems"}, true},
                                {"what another account is owed stays with it", 12, "guest", false, {}, true, "Bo"}};
  for (const Case& row : cases) {
    CAPTURE(row.what);
    PlayerData record = CopyRecord(first);
    // The record plays both sides in turn: it is sent as the cloud's copy first and changed into
    // this device's afterwards.
    record.lastBackendId = row.owner;
    record.publicData.currentLevelPlayed = 10;
    record.privateData.purchasedIAPs = {old, there, unknown};
    record.privateData.forceLoadFromBackend = row.isOrdered;
    record.privateData.lastWrite = {};
    BackendManager::Instance()->DB->UpdateDirectly({{"users/" + id + "/private", Json::Write(record.privateData)},
                                                    {"users/" + id + "/public", Json::Write(record.publicData)}},
                                                   {});
    record.publicData.currentLevelPlayed = row.levels;
    if (row.levels > 10) Note(record, "here");
    record.privateData.purchasedIAPs = {old, here};
    if (row.isGuestOwed) record.privateData.unconsumedIAP = {here.id};
    record.publicData.socialId = row.socialId;
    record.privateData.forceLoadFromBackend = false;
    SaveManager::Init(std::move(record));
    const PrivateData& player = SaveManager::privateData();
    // The second meeting finds equal sides and must not owe anything again.
    for (int meetings = 0; meetings < 2; ++meetings) {
      CHECK(!Settle(false));
      CHECK(player.unconsumedIAP == row.owed);
      // The account's list has 3 entries. Joined with the 2 of this device it has 4, because old
      // is in both.
      CHECK(player.purchasedIAPs.size() == (row.owed.empty() ? 3 : 4));
      CHECK(CloudGame::Remote() == CloudGame::Local());
    }
    // Just s_gems brings points, 15 of them; the product that is sold no more adds none.
    CHECK(player.totalPoints == first.privateData.totalPoints + (row.owed.empty() ? 0 : 15));
  }
}
