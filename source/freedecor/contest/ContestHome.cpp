// What the home screen has of design contests: two buttons, and news of each phase.

#include <algorithm>
#include <optional>
#include <set>
#include <string>

#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/contest/ContestEntry.h"
#include "freedecor/contest/ContestRoom.h"
#include "freedecor/contest/VotingRequirementController.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WDesignContestOffer.h"
#include "freedecor/contest/WVotingInfo.h"
#include "freedecor/contest/WVotingResult.h"
#include "freedecor/contest/WVotingRewards.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// Both are needed: the number of the free room alone doesn't tell that the player is in a free
// room now, and number 0 is not a contest's room.
bool IsInContestRoom() {
  return SaveManager::privateData().isFreeDecorRoom && SaveManager::publicData().currentRoomFreeDecor > 0;
}

void CountSentDesign() {
  // The gift is paid and saved here, and only the window that shows it is queued. Leaving the game
  // before it opens costs the player nothing.
  const std::string gift = ContestEntry::CountDesign();
  DecorSceneController::popUpActionList->emplace_back(Core::Instance(), [gift] {
    Windows().ShowWindow("Decor/WVotingRewards", WVotingRewardsData{VotingStage::SUBMIT_REWARD, {gift}});
  });
}

// What the last contest owes is claimed. ContestEntry::TakePart does so, too, for whoever enters the next one sooner.
void PrepareContest() {
  VotingService* service = VotingService::Instance();
  // A design whose answer was lost is counted first, so that ClaimLate finds it marked as handed
  // in. The room is prepared either way.
  ContestEntry::FindSent({service, [service](bool isFound) {
                            if (isFound) CountSentDesign();
                            service->PrepareRoom({service, &WVotingResult::ClaimLate});
                          }});
}
const Feature contestFeature("contest", {.onHomeOnline = &PrepareContest});

// --- The contest's one button

int VotesLeft(const VotingSetting& contest) {
  // Never below zero, even if more votes were cast than the contest now allows: 22 of 20 leaves 0.
  return std::max(0, contest.voteCountPerDay - SaveManager::privateData().voteCountToday);
}

// The room of a contest may be the first that a player furnishes freely.
bool Knows(const VotingSetting& contest) {
  // True for players who have seen the furnishing tutorial, or whose own contest is the one shown.
  return SaveManager::privateData().hasSeenFreeDecorTutorial || &contest == VotingService::Instance()->Own();
}

bool CanFurnish() {
  const ClientRoomDataRow* room = ClientRoomData::Instance().FindFreeDecor(1);
  // A room that isn't in the data counts as one that can't be furnished.
  return room && room->IsRequirementMet();
}

// Who has never heard of contests can take part and vote, but isn't told of results.
bool IsContestWanted() {
  constexpr int levelToVote = 10;
  const VotingSetting* contest = VotingService::Instance()->Visible();
  if (!contest) return false;
  const PrivateData& player = SaveManager::privateData();
  // In the submission phase the button is a way into the room, so it goes away for those who are
  // there. Voting asks for a level instead of a room. Results are for those who know free
  // furnishing or whose last vote was in this contest.
  switch (contest->PhaseNow()) {
    case Phase::SUBMISSION: return !IsInContestRoom() && CanFurnish();
    case Phase::VOTING: return SaveManager::publicData().currentLevelPlayed >= levelToVote;
    case Phase::CLAIM: return Knows(*contest) || player.lastVotedContestId == contest->votingId;
    default: return false;
  }
}

HomeButton::Label ContestLabel() {
  // Counts on a visible contest, without which IsContestWanted turns the button down. PrizeBadge
  // and ShowIcon do the same.
  const VotingSetting& contest = *VotingService::Instance()->Visible();
  if (contest.PhaseNow() != Phase::VOTING) return HomeButton::TimeLeft(contest.NextPhase() - outside->now());
  // After 5 of 20 votes this reads "15 / 20". With none left the button stays but loses its ready
  // tone, and a tap explains why.
  const int left = VotesLeft(contest);
  return {std::to_string(left) + " / " + std::to_string(contest.voteCountPerDay),
          left > 0 ? HomeButton::Tone::Ready : HomeButton::Tone::Plain};
}

void OpenContest() {
  const VotingSetting* contest = VotingService::Instance()->Visible();
  if (!contest) return;  // it ended under the finger
  if (contest->PhaseNow() == Phase::SUBMISSION) {
    WrapperClass::LogEvent("Shortcut to Contest");
    return ContestEntry::GoToRoom();
  }
  if (contest->PhaseNow() == Phase::CLAIM) return ContestEntry::ShowResult();
  // Submission and claim have returned above, so what is left is handled as voting.
  if (VotesLeft(*contest) > 0) return ContestEntry::Vote();
  DecorSceneController::Find()->ExplainButton(
      "Contest", "", outside->translate("used_all_votes_today", "You have voted enough for today!"));
}

std::string PrizeBadge() {
  const VotingSetting& contest = *VotingService::Instance()->Visible();
  // The phase is checked first, so prizes are looked up only once results are out.
  const bool hasPrize = contest.PhaseNow() == Phase::CLAIM && WVotingResult::HasPrize(contest.votingId);
  return hasPrize ? "!" : "";
}

void ShowIcon(SceneObject& button) {
  const bool isOver = VotingService::Instance()->Visible()->PhaseNow() == Phase::CLAIM;
  button.FindBelow("Icon")->Get<Image>()->sprite = Sprite::Find(isOver ? "gold_medal" : "vote_heart");
}

const HomeButton contestButton({.name = "Contest",
                                .place = HomeButton::Right,
                                .order = 60,
                                .icon = "vote_heart",
                                .isWanted = &IsContestWanted,
                                .tap = &OpenContest,
                                .label = &ContestLabel,
                                .badge = &PrizeBadge,
                                .refresh = &ShowIcon});

// --- Showing the room to others

FreeDecorSceneController& Editor() { return *DecorSceneController::Find()->freeDecorSceneController; }

// One design a day: the first one handed in today makes this false.
bool IsDesignDue() { return IsInContestRoom() && SaveManager::privateData().submissionCountToday <= 0; }

bool CanEdit() { return SaveManager::privateData().isFreeDecorRoom && Editor().CanEdit(); }

HomeButton::Label SubmitLabel() {
  const double pause = Editor().SecondsUntilSubmit();
  // Only the text of the countdown is taken, so a button that has to wait doesn't get the tone
  // that TimeLeft may set. The pause comes before the other checks and hides whether a design is
  // due.
  if (pause > 0) return HomeButton::TimeLeft(pause).text;
  const bool isReady = IsDesignDue() && VotingRequirementController::IsAllRequirementComplete();
  return {outside->translate(IsInContestRoom() ? "submit" : "submit_own_room", "Submit"),
          isReady ? HomeButton::Tone::Ready : HomeButton::Tone::Plain};
}

void Submit() {
  // The daily limit holds for the contest's room alone. The player's own room goes straight to the
  // editor, as does a contest design that is still due.
  if (!IsInContestRoom() || IsDesignDue()) return Editor().SubmitVisitFreeDecor();
  DecorSceneController::Find()->ExplainButton(
      "Submit", "", outside->translate("submission_chance_used", "You can hand in one design a day."));
}

const HomeButton submitButton({.name = "Submit",
                               .place = HomeButton::BesidePlay,
                               .order = 20,
                               .icon = "inbox",
                               .isWanted = &CanEdit,
                               .tap = &Submit,
                               .label = &SubmitLabel,
                               .promo = []() -> std::string {
                                 const VotingSetting* contest = VotingService::Instance()->Own();
                                 // The gems are promised only until the first design is counted,
                                 // as later ones earn nothing. The check for a contest also guards
                                 // the use of its reward below.
                                 const bool isFirst = IsInContestRoom() && contest &&
                                                      !SaveManager::publicData().hasSubmitFreeDecorVoting;
                                 return isFirst
                                            ? Utilities::GetIcon("gem") + "+" + std::to_string(contest->submitGemReward)
                                            : "";
                               }});

// --- News

// Each contest begins with all of them.
void BeginAnew(const std::string& contest) {
  constexpr const char* key = "contest_told_of";
  // The preference holds the id of the contest told of last, so the marks are reset once when a
  // new id turns up and are left alone on later visits.
  if (Preferences::GetText(key) == contest) return;
  Preferences::SetText(key, contest);
  PlayerData& player = SaveManager::playerData();
  player.hasShowSubmissionStarted = player.hasShowSubmissionReminder = false;
  player.hasShowStartVoting = player.hasShowStartClaimResult = false;
}

void OpenNews(const char* key, const char* button, Callback<> action, const std::string& more = "") {
  // An empty button stays empty instead of being looked up. Otherwise the button's key is also its
  // fallback text.
  HomePopUp::Open("Decor/WVotingInfo", WVotingInfoData{outside->translate(key, "") + more,
                                                       *button ? outside->translate(button, button) : "", action});
}

void NoteTold(bool& isTold) {
  isTold = true;
  SaveManager::SaveGame();
}

void Tell(bool& isTold, const char* key, const char* button, Callback<> action) {
  // Saved before the window opens, so leaving the game with the news still open doesn't bring it
  // back.
  NoteTold(isTold);
  OpenNews(key, button, action);
}

// Who likes to furnish is told how long there will be nothing to do.
std::string RestAfter(const VotingSetting& contest) {
  constexpr double usual = 24 * 3600;
  // Compares seconds from the end of claiming to the next start. A pause of 12 hours gives no
  // text; one of 3 days does. A next start that lies before the end gives a negative pause and so
  // no text either.
  if (contest.nextStartDate - contest.ClaimEnd() < usual) return "";
  const std::string text = outside->translate("contest_rests", "The next contest begins in {0}.");
  // The time shown runs from now, not from the end of claiming, so it is longer than the pause
  // while prizes can still be claimed.
  return "\n" + Utilities::Replace(
                    text, "{0}", CooldownManager::GetCooldownTextFromTimeLeft(contest.nextStartDate - outside->now()));
}

// The room was furnished, but nobody will see it.
bool HasMissed(const VotingSetting& contest) {
  // Placed furniture tells those who worked on the room from those who only entered it. The latter
  // get the usual news that submission has ended.
  return SaveManager::privateData().currentVotingId == contest.votingId &&
         !SaveManager::publicData().hasSubmitFreeDecorVoting && FreeDecorData::CountPlaced(1) > 0;
}

// One at most in each phase; the reminder comes on the last day to those who heard of the contest before. True when the
// result is to follow, however the news are closed.
bool ShowNews(const VotingSetting& contest) {
  // The service owns this callback, so it doesn't hang on a window of the home screen.
  const Callback<> go{VotingService::Instance(), &ContestEntry::GoToRoom};
  // Someone already in the contest's room has nowhere to go, so the news has no such button.
  const char* goButton = IsInContestRoom() ? "" : "go";
  PlayerData& player = SaveManager::playerData();
  const Phase phase = contest.PhaseNow();
  if (phase == Phase::SUBMISSION) {
    const bool isLastDay = contest.IsLastDay();
    const bool isThere = player.privateData.currentVotingId == contest.votingId;
    // Whoever has joined needs no news of the start. It is marked as told without a window, which
    // leaves the reminder for a later call on the last day.
    if (!player.hasShowSubmissionStarted && isThere) {
      player.hasShowSubmissionStarted = true;
    } else if (!player.hasShowSubmissionStarted) {
      // News of the start that comes on the last day also counts as the reminder, so the two don't
      // follow each other. This is set before Tell because Tell saves the game, and both marks go
      // into the same save.
      player.hasShowSubmissionReminder = isLastDay;
      Tell(player.hasShowSubmissionStarted, "submission_start_info", goButton, go);
    } else if (isLastDay && !player.hasShowSubmissionReminder) {
      Tell(player.hasShowSubmissionReminder, "submission_end_reminder", goButton, go);
    }
  }
  if (phase == Phase::VOTING && !player.hasShowStartVoting)
    Tell(player.hasShowStartVoting, HasMissed(contest) ? "submission_too_late" : "submission_ended_info",
         "voting_title", {VotingService::Instance(), &ContestEntry::Vote});
  // The result is announced only to those who took part, and once. The mark isn't set here:
  // ShowContest does so after the news was read.
  if (phase != Phase::CLAIM || player.hasShowStartClaimResult || player.privateData.currentVotingId != contest.votingId)
    return false;
  OpenNews(player.publicData.hasSubmitFreeDecorVoting ? "voting_session_ended_info" : "voting_ended_for_others", "ok",
           {}, RestAfter(contest));
  return true;
}

void TellEnd() {
  Windows().ShowInfo(
      {.title = outside->translate("design_contest_ended", "Contest over"),
       .message = outside->translate("design_contest_ended_info",
                                     "This design contest is over.\nYour furniture waits in your inventory.")});
}

Routine<> ShowContest() {
  // Reading the mark also clears it, so the end is told once.
  if (std::exchange(*ContestRoom::wasLeft, false)) TellEnd();
  // The contest is looked up only after earlier windows were read, since the shown one may change
  // while they are open.
  co_await HomePopUp::Read();
  const VotingSetting* contest = VotingService::Instance()->Visible();
  if (!contest || !Knows(*contest)) co_return;
  // Must come before ShowNews, which would otherwise go by the marks of the last contest and keep
  // quiet.
  BeginAnew(contest->votingId);
  const bool hasResult = ShowNews(*contest);
  co_await HomePopUp::Read();
  if (hasResult) {
    // Whoever leaves the game before is told again.
    NoteTold(SaveManager::playerData().hasShowStartClaimResult);
    ContestEntry::ShowResult();
    co_await HomePopUp::Read();
  }
  // The phase is asked again, because it may have moved on while the news was open. Help and
  // offers make sense only while designs can still be handed in.
  if (!IsInContestRoom() || contest->PhaseNow() != Phase::SUBMISSION) co_return;
  if (!SaveManager::privateData().hasSeenDesignContestHelp)
    HomePopUp::Open("Decor/WDesignContestHelp");
  else if (*DecorSceneController::decorSessionCount > 0)  // the player comes back to furnish
    WDesignContestOffer::Offer();
}
const HomePopUp news("contest", &ShowContest);

// --- Hints, each once a run, when all else was said

struct Hint {
  // The button is the name of the home button to point at. The key finds the translation and also
  // marks the hint as given; the text is used when there is no translation, and the gain goes in
  // place of {0}.
  const char* button;
  const char* key;
  const char* text;
  std::string gain;
};

std::optional<Hint> FindHint() {
  const PlayerData& player = SaveManager::playerData();
  const VotingSetting *contest = VotingService::Instance()->Visible(), *own = VotingService::Instance()->Own();
  // The first case that holds wins: a first design for the contest, then uploading the player's
  // own furnished room, then voting. The player's own contest must still take designs, or the hint
  // would point at a button that earns nothing.
  if (IsInContestRoom() && !player.publicData.hasSubmitFreeDecorVoting && own && own->PhaseNow() == Phase::SUBMISSION)
    return Hint{"Submit", "submit_design_earn_info", "Earn {0} for your first contest submission!",
                std::to_string(own->submitGemReward) + " " + Utilities::GetIcon("gem")};
  if (player.privateData.isFreeDecorRoom && !IsInContestRoom() && Editor().IsFurnished())
    return Hint{"Submit", "upload_submit_tooltip", "Tap here to upload your room and let others see it", ""};
  // IsContestWanted comes first for a reason: it is false without a visible contest, so the
  // pointer is used only when there is one. It also brings in the level needed to vote.
  if (!IsContestWanted() || contest->PhaseNow() != Phase::VOTING || VotesLeft(*contest) == 0) return {};
  return Hint{"Contest", "vote_design_earn_info", "Vote the best design to earn {0} for free!",
              contest->ShownVoteReward()};
}

void ShowHint() {
  static RunState<std::set<std::string>> told;
  const std::optional<Hint> hint = FindHint();
  // The insert reports false for a key that is already in the set, so one line both checks and
  // marks. One hint is shown per call at most; if the one found was already given, no other is
  // tried.
  if (!hint || !told->insert(hint->key).second) return;
  const std::string text = outside->translate(hint->key, hint->text);
  DecorSceneController::Find()->ExplainButton(hint->button, "", Utilities::Replace(text, "{0}", hint->gain));
}
const HomePopUp hints("contest hints", &ShowHint);

}  // namespace
