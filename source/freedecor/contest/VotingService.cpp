/*
 * Reads the design contests from the cloud, keeps those meant for this player, and moves designs,
 * pictures and votes between the cloud and the windows. PrepareRoom takes the longest path:
 * settings first, then the pictures of the contest that Visible picks, then its row in the list of
 * rooms. Find, Own and Visible answer from votingDataDict alone, so they find nothing until a read
 * has filled it. Their pointers lead into that dictionary and last until the next successful read,
 * so code that waits for an answer has to copy what it needs or look it up again.
 */
#include "freedecor/contest/VotingService.h"

#include <algorithm>

#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/StoredBundle.h"
#include "backend/cloud/BackendManager.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Classes.h"
#include "engine/JsonRecords.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Texture.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "shell/Settings.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<VotingService>;

namespace {

// The node above a contest's submissions and claimedPlayers. MarkOf in WVotingResult.cpp spells
// the same path out by itself, so the two have to change together.
std::string NodeOf(const std::string& votingId) { return "freeDecor/votingGP/" + votingId; }

}  // namespace

VotingService::VotingService() = default;
VotingService::~VotingService() = default;

// --- Contests

// One lost answer leads nobody out of a contest's room.
void VotingService::FetchAllVotingSettingsData(Callback<> onDone, int triesLeft) {
  // While a contest is on show, the last read still serves. Once Visible finds none, the next call
  // reads again.
  if (Visible() || !BackendManager::IsAuthLoggedIn()) return onDone();
  BackendManager::FetchDataFromRoot("freeDecor/votingGP/settings",
                                    {this, [this, onDone, triesLeft](Snapshot snapshot, Failure failure) {
                                       // triesLeft counts this attempt too: with the default 2,
                                       // the first failure asks once more with 1, and a second one
                                       // gives up. onDone still runs then, with the old contests
                                       // in place.
                                       if (failure && triesLeft > 1)
                                         return FetchAllVotingSettingsData(onDone, triesLeft - 1);
                                       if (failure)
                                         Log::Warning("[VotingService] The contests can't be read");
                                       else
                                         TakeSettings(snapshot.json);
                                       onDone();
                                     }});
}

void VotingService::TakeSettings(const std::string& json) {
  std::map<std::string, VotingSetting> read;
  // An empty or "null" answer is a successful read without contests: it empties the dictionary and
  // sets isInitialized. Unreadable text returns before either is touched.
  if (!json.empty() && json != "null")
    if (const std::string error = Json::Read(json, read); !error.empty())
      return Log::Error("[VotingService] The contests can't be read: " + error);
  std::vector<VotingSetting> contests;
  for (auto& [id, setting] : read) {
    setting.votingId = id;
    // The two flags have to be equal: with cheatActivate on, the contests for internalTesting are
    // kept, and with it off, the others.
    if (setting.internalTesting == Settings::Get().cheatActivate) contests.push_back(std::move(setting));
  }
  std::ranges::stable_sort(contests, {}, &VotingSetting::startDate);
  votingDataDict.clear();
  for (VotingSetting& setting : contests) votingDataDict[setting.votingId] = setting;
  isInitialized = true;
}

const VotingSetting* VotingService::Find(const std::string& votingId) const {
  const auto contest = votingDataDict.find(votingId);
  return contest == votingDataDict.end() ? nullptr : &contest->second;
}

const VotingSetting* VotingService::Own() const { return Find(SaveManager::privateData().currentVotingId); }

const VotingSetting* VotingService::Visible() const {
  const VotingSetting* next = nullptr;
  // With ClaimEnd on the 10th and on the 20th, the first is taken on the 5th and the second on the
  // 12th. A ClaimEnd equal to now is over, and of two equal ones the earlier in the dictionary
  // stays.
  for (const auto& [id, contest] : votingDataDict)
    if (contest.ClaimEnd() > outside->now() && (!next || contest.ClaimEnd() < next->ClaimEnd())) next = &contest;
  return next;
}

namespace {

// "15-5 free_decor"
std::vector<std::string> PiecesToWin(const VotingSetting& contest) {
  std::vector<std::string> pieces;
  for (const VotingReward& reward : contest.votingRewards)
    if (reward.prizes.ends_with(" free_decor")) pieces.push_back(reward.prizes.substr(0, reward.prizes.find(' ')));
  return pieces;
}

}  // namespace

void VotingService::PrepareRoom(Callback<> onDone) {
  FetchAllVotingSettingsData({this, [this, onDone] {
                                // Runs at the end of each way, also without a contest, since
                                // ListRoom has to remove the row of one that is over.
                                const auto finish = [this, onDone] {
                                  ListRoom();
                                  onDone();
                                };
                                const VotingSetting* contest = Visible();
                                if (!contest) return finish();
                                FreeDecorData::Instance()->FetchPreviews(PiecesToWin(*contest));
                                LoadRoom(*contest, {this, finish});
                              }});
}

// It opens with the player's own room, and looks like it in the list.
void VotingService::ListRoom() const {
  ClientRoomData& list = ClientRoomData::Instance();
  std::vector<ClientRoomDataRow>& rooms = list.FreeDecorRows;
  // Rows above index 0 are dropped first, so repeated calls don't add the contest twice. The first
  // row that remains is the model for the new one.
  std::erase_if(rooms, [](const ClientRoomDataRow& row) { return row.RoomIdx > 0; });
  const VotingSetting* contest = Visible();
  const auto& pictures = FreeDecorData::Instance()->clientBGSpriteDict;
  if (!contest || rooms.empty() || !pictures.contains(contest->bgName)) return;
  ClientRoomDataRow row = rooms[0];
  row.RoomIdx = 1;
  row.Room = contest->votingName;
  row.ClientSprite = contest->characterName;
  row.ClientName = "Contest";
  row.Desc = "";
  row.RequirementVersion = row.RequirementVersionHuawei = contest->androidVersion;
  list.ClientSprites["free_decor_client_bg_1"] = pictures.at(contest->bgName);
  rooms.push_back(row);
}

void VotingService::LoadRoom(const VotingSetting& contest, Callback<> onDone) {
  const std::string name = contest.bgName;
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  if (catalogue.decorBGSpriteDict.contains(name)) return onDone();
  const auto take = [name, onDone](float progress, const AssetBundle* bundle) {
    // The callback also reports progress on the way; going on before 1 would call onDone too
    // early.
    if (progress < 1) return;
    FreeDecorData& catalogue = *FreeDecorData::Instance();
    // Both dictionaries have bgName as their key: for "loft", the sprite "loft_decor" goes to
    // decorBGSpriteDict and one with another ending to clientBGSpriteDict. Without a bundle onDone
    // still runs, and ListRoom then adds no row unless the picture was there before.
    if (bundle)
      for (const Sprite* sprite : bundle->sprites)
        (sprite->name.ends_with("_decor") ? catalogue.decorBGSpriteDict : catalogue.clientBGSpriteDict)[name] = sprite;
    onDone();
  };
  const auto fetch = [this, name, take](bool) { StoredBundle{name, name + "_hash"}.Fetch(name, {this, take}); };
  AssetBundleManager& packages = *AssetBundleManager::Instance();
  if (!packages.Manifest.empty()) return fetch(true);
  packages.Init(AssetBundleManager::AddressOf(AssetBundleManager::GetPlatformName()), {this, fetch});
}

// --- Designs

void VotingService::FetchVotingUserData(const std::string& votingId, OnDesigns onDone) {
  constexpr int wanted = 10;
  using Rows = OrderedMap<std::string, VotingUserData>;
  WebRequestManager::GetVotingData<Rows>(
      votingId, wanted,
      {this, [this, onDone](std::optional<WebRequestError> error, std::optional<WebRequestResponse<Rows>> answer) {
         if (error) {
           Log::Warning("Get Voting Data Failed!");
           return onDone({});
         }
         std::vector<VotingUserData> designs;
         for (auto& [player, design] : answer->data) {
           design.playerId = player;
           designs.push_back(design);
         }
         // WVotingDecision pairs neighbours, so the shuffle decides who meets whom. Ten designs
         // are enough for its five pairs.
         Random::Shuffle(designs);
         AddPlayers(std::move(designs), onDone);
       }});
}

void VotingService::FetchVotingUserDataTopDesigns(const std::string& votingId, int count, OnDesigns onDone) {
  WebRequestManager::FetchFromDatabase<JsonText>(
      NodeOf(votingId) + "/submissions", {"orderBy=\"starRate\"", "limitToFirst=" + std::to_string(count)},
      WebRequestManager::functionTimeOut,
      {this, [this, onDone](std::optional<WebRequestError> error, std::optional<WebRequestResponse<JsonText>> answer) {
         if (error) return onDone({});
         OrderedMap<std::string, VotingUserData> rows;
         Json::ReadEach(answer->data.json, rows);
         std::vector<VotingUserData> designs;
         for (auto& [player, design] : rows) {
           design.playerId = player;
           designs.push_back(design);
         }
         // The answer is a JSON object, which doesn't carry the order of the query, so the rows
         // are sorted again here. limitToFirst picks the lowest starRate values, and the ascending
         // sort puts the lowest in front.
         std::ranges::stable_sort(designs, {}, &VotingUserData::starRate);
         AddPlayers(std::move(designs), onDone);
       }});
}

// One whose name can't be read stays without it.
void VotingService::AddPlayers(std::vector<VotingUserData> designs, OnDesigns onDone) {
  // With no designs there would be no request either, and onDone would never run.
  if (designs.empty()) return onDone({});
  const auto all = std::make_shared<std::vector<VotingUserData>>(std::move(designs));
  // All answers share this counter. It's set in full before the first request, so an answer that
  // comes at once can't end the run early. Three designs take it from 3 to 0, in whichever order
  // they answer, and the last answer hands over the list.
  const auto left = std::make_shared<std::size_t>(all->size());
  for (std::size_t i = 0; i < all->size(); ++i)
    BackendManager::FetchData<VotingUserData>("freeDecor/players/" + (*all)[i].playerId,
                                              {this, [all, left, i, onDone](VotingUserData player, Failure) {
                                                 VotingUserData& design = (*all)[i];
                                                 // Three fields are copied one by one, as assigning
                                                 // the whole record would overwrite the design's own
                                                 // id and rating.
                                                 design.playerName = player.playerName;
                                                 design.facebookId = player.facebookId;
                                                 design.profileFaceName = player.profileFaceName;
                                                 if (--*left == 0) onDone(*all);
                                               }});
}

void VotingService::FetchOwnDesign(const std::string& votingId, Callback<bool, std::optional<VotingUserData>> onDone) {
  const std::string player = BackendManager::TryGetBackendUserId();
  BackendManager::FetchTeamData(NodeOf(votingId) + "/submissions/" + player,
                                {this, [player, onDone](Snapshot snapshot, Failure failure) {
                                   if (failure) return onDone(false, {});
                                   VotingUserData design;
                                   if (!snapshot || !Json::Read(snapshot.json, design).empty()) return onDone(true, {});
                                   design.playerId = player;
                                   onDone(true, design);
                                 }});
}

void VotingService::FetchPlayerHasClaimedReward(const std::string& votingId, Callback<bool> onDone) {
  BackendManager::FetchData<bool>(NodeOf(votingId) + "/claimedPlayers/$uid",
                                  {this, [onDone](bool hasClaimed, Failure) { onDone(hasClaimed); }});
}

void VotingService::FetchPicture(const std::string& votingId, const std::string& playerId,
                                 Callback<std::shared_ptr<const Texture>> onDone) {
  WebRequestManager::GetVotingSubmissionImage(
      playerId, votingId, {this, [onDone](std::optional<WebRequestError> error, std::shared_ptr<Texture> picture) {
                             onDone(error ? nullptr : picture);
                           }});
}

void VotingService::SendVoteResultToDatabase(const std::string& votingId, const OrderedMap<std::string, bool>& votes,
                                             Callback<bool> onDone) {
  constexpr int nobodyVotes = 403;
  WebRequestManager::SendVotingData<VotingUserData>(
      votingId, votes,
      {this, [onDone](std::optional<WebRequestError> error, std::optional<WebRequestResponse<VotingUserData>>) {
         // 403 counts as arrived, so WVotingDecision also pays a run whose votes the cloud no
         // longer takes. Other errors give false, which leads to its retry question.
         onDone(!error || error->errorCode == nobodyVotes);
       }});
}
