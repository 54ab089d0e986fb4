/*
 * Leads from a tap to the contest windows, fetching from the cloud what they show, and keeps the
 * player's standing in the contest. Vote and ShowResult start routines on the voting service that
 * show a loading window, wait for answers and open either the next window or an error. TakePart
 * moves the save data to a new contest once the last one is settled. For a design, NoteSending
 * comes before the upload, and CountDesign pays once it has arrived; FindSent finds one whose
 * answer got lost.
 */
#include "freedecor/contest/ContestEntry.h"

#include "engine/Patience.h"
#include "engine/Reply.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingDecision.h"
#include "freedecor/contest/WVotingResult.h"
#include "freedecor/contest/WVotingRewards.h"
#include "services/WrapperClass.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/WChangeRoom.h"

namespace {

constexpr double patience = 30;

void TellFailure(const char* title, const char* message) {
  Windows().ShowInfo({.title = outside->translate(title, ""), .message = outside->translate(message, "")});
}

// --- Voting

std::string WhatVotesEarn(const std::string& votingId) {
  const VotingSetting* contest = VotingService::Instance()->Find(votingId);
  // An empty text is a valid answer: the caller appends it to the loading message, which then
  // stays as it is.
  if (!contest || contest->voteReward.empty()) return "";
  const std::string text = outside->translate("votes_earn_5_gems", "For every 5 votes you earn {0}!");
  return "\n" + Utilities::Replace(text, "{0}", contest->ShownVoteReward());
}

// The id is taken by value, since the routine goes on after its caller has returned.
Routine<> VoteOn(std::string votingId) {
  VotingService* service = VotingService::Instance();
  const Ref<WLoading> loading =
      Windows().ShowLoading(outside->translate("vote_load_design", "Fetching designs...") + WhatVotesEarn(votingId));
  const Reply<std::vector<VotingUserData>> designs;
  service->FetchVotingUserData(votingId, designs.To(service));
  const bool haveCome = co_await CameWithin(patience, designs);
  // The window may have gone while the routine waited.
  if (loading) loading->CloseWindow();
  // While people vote there are designs: none at all is an answer that didn't come.
  if (!haveCome || designs->empty()) co_return TellFailure("error", "failed_retrieving_data");
  // One alone can't be compared.
  if (designs->size() < 2) co_return TellFailure("error", "vote_fail_design");
  WrapperClass::LogEvent("Start Voting");
  Windows().ShowWindow("Decor/WVotingDecision", WVotingDecisionData{votingId, *designs});
}

// --- The result

Routine<> ShowResultOf(std::string votingId) {
  VotingService* service = VotingService::Instance();
  const Ref<WLoading> loading = Windows().ShowLoading(outside->translate("loading_txt", "LOADING..."));
  const Reply<bool, std::optional<VotingUserData>> design;  // whether the cloud has answered, and the design
  const Reply<bool> hasClaimed;
  // Both requests are sent before the wait, so the player waits for the slower one and not for one
  // after the other.
  service->FetchOwnDesign(votingId, design.To(service));
  service->FetchPlayerHasClaimedReward(votingId, hasClaimed.To(service));
  const bool haveCome = co_await CameWithin(patience, [&] { return design() && hasClaimed(); });
  if (loading) loading->CloseWindow();
  // The first value tells whether the cloud answered. An answer without a design is no failure:
  // the result window gets the empty optional.
  if (!haveCome || !std::get<0>(*design)) co_return TellFailure("dependency_failed", "dependency_failed_info");
  Windows().ShowWindow("Decor/WVotingResult", WVotingResultData{votingId, std::get<1>(*design), *hasClaimed});
}

}  // namespace

void ContestEntry::Vote() {
  VotingService* service = VotingService::Instance();
  // The service runs the routine, so it doesn't depend on the window or button that was tapped.
  if (const VotingSetting* contest = service->Visible()) service->StartRoutine(VoteOn(contest->votingId));
}

void ContestEntry::ShowResult() {
  VotingService* service = VotingService::Instance();
  if (const VotingSetting* contest = service->Visible()) service->StartRoutine(ShowResultOf(contest->votingId));
}

// --- The room

bool ContestEntry::TakePart() {
  PlayerData& player = SaveManager::playerData();
  const VotingSetting* contest = VotingService::Instance()->Visible();
  // There is nothing to change without a contest, or when the player is already in this one. Going
  // on would wipe what was done for it.
  if (!contest || player.privateData.currentVotingId == contest->votingId) return true;
  // The last contest is forgotten here, so its prizes are claimed before. A design whose answer was lost may have
  // arrived.
  if (!player.privateData.awaitedDesignGift.empty()) player.publicData.hasSubmitFreeDecorVoting = true;
  // Leaves before the room and the contest's id are touched, so a later try can still claim for
  // the old contest.
  if (!WVotingResult::ClaimLate()) return false;
  const SaveManager::Together together;
  FreeDecorData::StoreAllContestDecorItem();
  // The new id and the cleared marks belong together: a mark left from the last contest would
  // count as a design handed in for this one, and its first reward would not be noted.
  player.privateData.currentVotingId = contest->votingId;
  player.publicData.hasSubmitFreeDecorVoting = player.privateData.hasSeenDesignContestHelp = false;
  player.privateData.awaitedDesignGift.clear();
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Enter Contest Room");
  return true;
}

void ContestEntry::GoToRoom() {
  const VotingSetting* contest = VotingService::Instance()->Visible();
  // Someone who isn't in the shown contest yet gets the list of rooms, opened at the free
  // furnishing tab.
  if (!contest || contest != VotingService::Instance()->Own()) {
    const SceneObject* rooms = Windows().ShowWindow("Decor/WChangeRoom");
    return rooms->Get<WChangeRoom>()->OnDecorRoomTabButtonClick(RoomType::FREE_DECOR, 1);
  }
  // The player may take part on another device with a newer game.
  const ClientRoomDataRow* room = ClientRoomData::Instance().FindFreeDecor(1);
  if (room && !room->CheckGameVersion()) return;
  FreeDecorData::Instance()->CheckFreeDecorClientData(1, [](bool) { FreeDecorData::EnterRoom(1); });
}

// --- The player's design

void ContestEntry::NoteSending() {
  const VotingSetting* contest = VotingService::Instance()->Own();
  // Only the first design earns gems, so later ones leave no note. A reward of 50 is noted as "50
  // gem", the form that CountDesign hands to Pay.
  if (!contest || SaveManager::publicData().hasSubmitFreeDecorVoting) return;
  SaveManager::privateData().awaitedDesignGift = std::to_string(contest->submitGemReward) + " gem";
}

void ContestEntry::FindSent(Callback<bool> onDone) {
  // Asked before the request and again when the answer comes: CountDesign may have paid in
  // between, and the gift would be counted twice.
  const auto isAwaited = [] { return !SaveManager::privateData().awaitedDesignGift.empty(); };
  if (!isAwaited()) return onDone(false);
  VotingService* service = VotingService::Instance();
  service->FetchOwnDesign(
      SaveManager::privateData().currentVotingId,
      {service, [isAwaited, onDone](bool, std::optional<VotingUserData> design) { onDone(design && isAwaited()); }});
}

std::string ContestEntry::CountDesign() {
  const SaveManager::Together together;
  // Reading the gift also empties it, so a second call pays nothing and returns an empty text.
  const std::string gift = std::exchange(SaveManager::privateData().awaitedDesignGift, "");
  SaveManager::publicData().hasSubmitFreeDecorVoting = true;
  if (!gift.empty()) WVotingRewards::Pay({gift}, "voting_reward_submit");
  SaveManager::SaveGame();
  return gift;
}
