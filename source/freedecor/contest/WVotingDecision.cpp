/*
 * Shows designs in pairs, gathers a like or none for each, and sends them together when the last
 * pair is done. InitWithData fills the state and starts Vote, a routine that waits in turn for
 * both pictures, for the player's choice and for the stars. OnButtonClick hands it the choice
 * through isChoosing and choice. At the end SendRun works on its own copy of the run, as the
 * window closes while the votes are under way.
 */
#include "freedecor/contest/WVotingDecision.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Texture.h"
#include "engine/Tween.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/StarRating.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingRewards.h"
#include "services/WrapperClass.h"
#include "shell/widgets/PlayerView.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WVotingDecision>;

void WVotingDecision::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("currentVoteProgress", currentVoteProgress)("left", left)("right", right);
  f("buttons", buttons)("afterLeft", afterLeft)("afterRight", afterRight);
}

void WVotingDecision::InitWithData(const std::any& data) {
  const auto& run = std::any_cast<const WVotingDecisionData&>(data);
  votingId = run.votingId;
  // Taken when the run opens, not when it's sent: PayRun compares it with the day on which the
  // votes arrive.
  begin = outside->now();
  userDataList = run.designs;
  for (const VotingUserData& design : userDataList) votingResultDict[design.playerId] = false;
  sides = {Side{left, afterLeft}, Side{right, afterRight}};
  if (const VotingSetting* contest = VotingService::Instance()->Find(votingId))
    titleText->SetText(contest->ShownName());
  StartRoutine(Vote());
}

void WVotingDecision::OnButtonClick(std::string_view name) {
  if (name == "close") return CloseWindow();
  // A tap counts while Vote waits for one; those during loading or during the stars change
  // nothing.
  if (isChoosing) choice = name;
}

// --- One pair after the other

Routine<> WVotingDecision::Vote() {
  constexpr std::size_t mostVotes = 5;
  // Seven designs make 7 / 2 = 3 pairs, and twelve are cut to 5. The third pair, with vote at 2,
  // is designs 4 and 5.
  const std::size_t votes = std::min(mostVotes, userDataList.size() / 2);
  for (std::size_t vote = 0; vote < votes; ++vote) {
    currentVoteProgress->SetText(outside->translate("votes", "Votes") + "\n" + std::to_string(vote + 1) + "/" +
                                 std::to_string(votes));
    for (std::size_t side : {0, 1}) Show(sides[side], userDataList[2 * vote + side]);
    // isLoaded means that the answer has come, with or without a picture, so this wait ends either
    // way.
    co_await Until([this] { return sides[0].isLoaded && sides[1].isLoaded; });
    for (SceneObject* button : buttons->Children()) button->Get<Button>()->SetInteractable(true);
    choice.clear();
    isChoosing = true;
    co_await Until([this] { return !choice.empty(); });
    isChoosing = false;
    // Asked after the first choice alone: a run that got past it goes on to its end, even if the
    // phase changes meanwhile.
    if (vote == 0 && IsTooLate()) co_return TellEnd();
    // "left" gives true and false, "right" gives false and true, and "equal" gives true for both.
    const bool likesLeft = choice != "right", likesRight = choice != "left";
    votingResultDict[sides[0].design.playerId] = likesLeft;
    votingResultDict[sides[1].design.playerId] = likesRight;
    co_await ShowStars(likesLeft, likesRight);
  }
  Send();
}

// One whose picture can't be had is voted on all the same.
void WVotingDecision::Show(Side& side, const VotingUserData& design) {
  side.design = design;
  side.isLoaded = false;
  auto* picture = side.frame->Find("Design")->Get<Image>();
  picture->object->SetActive(false);
  side.frame->Find("Loading")->SetActive(true);
  side.frame->Find("Chosen")->SetActive(false);
  side.after->SetActive(false);
  buttons->SetActive(true);
  for (SceneObject* button : buttons->Children()) button->Get<Button>()->SetInteractable(false);
  side.frame->GetBelow<PlayerView>(true)->Show(design.playerName, design.profileFaceName, design.facebookId);
  // side is an element of the window's own array, so the reference holds while the window lives.
  // side.picture has to keep the texture, as the image gets no more than a pointer to its sprite.
  VotingService::Instance()->FetchPicture(votingId, design.playerId,
                                          {this, [&side, picture](std::shared_ptr<const Texture> found) {
                                             side.picture = found;
                                             picture->sprite = found ? &found->AsSprite() : nullptr;
                                             picture->object->SetActive(found != nullptr);
                                             side.frame->Find("Loading")->SetActive(false);
                                             side.isLoaded = true;
                                           }});
}

Routine<> WVotingDecision::ShowStars(bool likesLeft, bool likesRight) {
  buttons->SetActive(false);
  // Both sides get their stars, liked or not, but the mark is for the liked ones. Stars and mark
  // start from zero, since the same frames serve each pair.
  for (const auto& [side, isLiked] : {std::pair(&sides[0], likesLeft), std::pair(&sides[1], likesRight)}) {
    side->after->SetActive(true);
    side->after->GetBelow<StarRating>(true)->Show(0);
    SceneObject* mark = side->frame->Find("Chosen");
    mark->SetActive(isLiked);
    mark->SetLocalScale(0);
    TweenScale(mark, 1, 0.3f).Ease(Ease::OutBack).RealTime();
  }
  co_await RealSeconds(0.6f);
  for (const Side& side : sides) side.after->GetBelow<StarRating>(true)->CountUp(side.design.Stars());
  co_await RealSeconds(1.75f);
}

// --- The end

bool WVotingDecision::IsTooLate() const {
  const VotingSetting* contest = VotingService::Instance()->Find(votingId);
  // A contest that the service no longer knows counts as over.
  return !contest || contest->PhaseNow() != Phase::VOTING;
}

void WVotingDecision::TellEnd() {
  CloseWindow();
  Windows().ShowInfo(
      {.title = outside->translate("design_contest", "Design contest"),
       .message = outside->translate("voting_ended_for_others", "All votes are counted.\nSee the best designs!")});
}

namespace {

struct VotingRun {
  std::string votingId;
  std::string reward;
  DateTime begin;
  OrderedMap<std::string, bool> votes;
};

// Paid in the save that counts the run. One that was begun before midnight costs none of the new day's.
void PayRun(const VotingRun& run) {
  const SaveManager::Together together;
  // A run begun at 23:58 whose votes arrive at 00:01 is paid without raising voteCountToday.
  if (!Days::IsNewSince(run.begin)) ++SaveManager::privateData().voteCountToday;
  WVotingRewards::Pay({run.reward}, "voting_reward_vote");
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Complete Voting");
  Windows().ShowWindow("Decor/WVotingRewards", WVotingRewardsData{VotingStage::VOTING_REWARD, {run.reward}});
}

void SendRun(const VotingRun& run) {
  VotingService* service = VotingService::Instance();
  const Ref<WLoading> loading = Windows().ShowLoading(outside->translate("vote_send_choice", "Sending your votes..."));
  // The callback belongs to the service and copies run, since Send closes the window without
  // waiting for the answer. A retry starts SendRun afresh with the same votes, and nothing is paid
  // until an attempt arrives.
  const auto onSent = [=](bool hasArrived) {
    if (loading) loading->CloseWindow();
    if (hasArrived) return PayRun(run);
    Windows().ShowInfo(
        {.title = outside->translate("error", "Error"),
         .message = outside->translate("vote_fail_choice", "Your votes didn't arrive. Please try again."),
         .posButtonText = outside->translate("retry", "Retry"),
         .negButtonText = outside->translate("close", "Close"),
         .posAction = {service, [run] { SendRun(run); }}});
  };
  service->SendVoteResultToDatabase(run.votingId, run.votes, {service, onSent});
}

}  // namespace

void WVotingDecision::Send() {
  // Saved before the votes go out, so it holds even if they never arrive. A contest that can't be
  // found any more ends the run here, unsent and unpaid.
  SaveManager::privateData().lastVotedContestId = votingId;
  SaveManager::SaveGame();
  if (const VotingSetting* contest = VotingService::Instance()->Find(votingId))
    SendRun({votingId, contest->voteReward, begin, votingResultDict});
  CloseWindow();
}
