#include "freedecor/contest/ContestEntry.h"

#include "engine/Patience.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingDecision.h"
#include "freedecor/contest/WVotingResult.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/rooms/WChangeRoom.h"

namespace {

constexpr double patience = 30;

WindowManager& Windows() { return *Core::Instance()->windowManager; }

void Close(const Ref<WLoading>& loading) {
  if (loading) loading->object->Get<WindowController>()->CloseWindow();
}

void TellFailure(const char* title, const char* message) {
  Windows().ShowInfo({.title = outside->translate(title, ""), .message = outside->translate(message, "")});
}

// --- Voting

Routine<> VoteOn(std::string votingId) {
  VotingService* service = VotingService::Instance();
  const Ref<WLoading> loading = Windows().ShowLoading(outside->translate("vote_load_design", "Loading designs"));
  const auto designs = std::make_shared<std::optional<std::vector<VotingUserData>>>();
  service->FetchVotingUserData(
      votingId, {service, [designs](std::vector<VotingUserData> found) { *designs = std::move(found); }});
  co_await CameWithin(patience, [designs] { return designs->has_value(); });
  Close(loading);
  // One alone can't be compared.
  if (!*designs || (*designs)->size() < 2) co_return TellFailure("error", "vote_fail_design");
  WrapperClass::LogEvent("Start Voting");
  Windows().ShowWindow("Decor/WVotingDecision", WVotingDecisionData{votingId, **designs});
}

// --- The result

struct Answer {
  bool hasCome = false, isGood = false, hasClaimed = false;
  std::optional<VotingUserData> design;
};

Routine<> ShowResultOf(std::string votingId) {
  VotingService* service = VotingService::Instance();
  const Ref<WLoading> loading = Windows().ShowLoading(outside->translate("loading_txt", "LOADING..."));
  const auto answer = std::make_shared<Answer>();
  service->FetchOwnDesign(votingId, {service, [=](bool isGood, std::optional<VotingUserData> design) {
                                       answer->isGood = isGood;
                                       answer->design = std::move(design);
                                       service->FetchPlayerHasClaimedReward(votingId, {service, [answer](bool claimed) {
                                                                                         answer->hasClaimed = claimed;
                                                                                         answer->hasCome = true;
                                                                                       }});
                                     }});
  co_await CameWithin(patience, [answer] { return answer->hasCome; });
  Close(loading);
  if (!answer->isGood) co_return TellFailure("dependency_failed", "dependency_failed_info");
  Windows().ShowWindow("Decor/WVotingResult", WVotingResultData{votingId, answer->design, answer->hasClaimed});
}

}  // namespace

void ContestEntry::Vote() {
  VotingService* service = VotingService::Instance();
  if (const VotingSetting* contest = service->Visible()) service->StartRoutine(VoteOn(contest->votingId));
}

void ContestEntry::ShowResult() {
  VotingService* service = VotingService::Instance();
  if (const VotingSetting* contest = service->Visible()) service->StartRoutine(ShowResultOf(contest->votingId));
}

// --- The room

void ContestEntry::TakePart() {
  PlayerData& player = SaveManager::playerData();
  const VotingSetting* contest = VotingService::Instance()->Visible();
  if (!contest || player.privateData.currentVotingId == contest->votingId) return;
  const SaveManager::Together together;
  FreeDecorData::StoreAllContestDecorItem();
  player.privateData.currentVotingId = contest->votingId;
  player.publicData.hasSubmitFreeDecorVoting = player.privateData.hasSeenDesignContestHelp = false;
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Enter Contest Room");
}

void ContestEntry::GoToRoom() {
  const VotingSetting* contest = VotingService::Instance()->Visible();
  if (!contest || contest != VotingService::Instance()->Own()) {
    const SceneObject* rooms = Windows().ShowWindow("Decor/WChangeRoom");
    return rooms->Get<WChangeRoom>()->OnDecorRoomTabButtonClick(RoomType::FREE_DECOR, 1);
  }
  FreeDecorData::Instance()->CheckFreeDecorClientData(1, [](bool) { FreeDecorData::EnterRoom(1); });
}
