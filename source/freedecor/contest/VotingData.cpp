/*
 * Answers questions about a contest from its plain data: which phase it is in, what a design
 * earns, whether a piece of furniture fits a wish, and how names and rewards read on screen.
 * Phases are not stored but worked out from the start date, the three durations and the server's
 * time at each call, so NextPhase, TimeLeft and IsLastDay all rest on PhaseNow.
 */
#include "freedecor/contest/VotingData.h"

#include <algorithm>

#include "engine/Fields.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorDataRow.h"

void VotingReward::Describe(Fields& f) { f("prizes", prizes)("star", star); }

// The threshold arrives as text. If it can't be read as a number, the reward isn't earned with any
// rating; a rating equal to it is enough.
bool VotingReward::IsEarnedWith(float stars) const {
  double least = 0;
  return types::ReadNumber(star, least) && stars >= static_cast<float>(least);
}

void VotingRequirement::Describe(Fields& f) {
  f("category", category)("color", color)("style", style)("type", type)("material", material)("count", count);
}

void VotingSetting::Describe(Fields& f) {
  f("votingId", votingId)("votingName", votingName)("characterName", characterName)("androidVersion", androidVersion);
  f("startDate", startDate)("nextStartDate", nextStartDate)("submitDuration", submitDuration);
  f("votingDuration", votingDuration)("claimDuration", claimDuration)("internalTesting", internalTesting);
  f("voteReward", voteReward)("voteCountPerDay", voteCountPerDay)("submitGemReward", submitGemReward);
  f("votingRewards", votingRewards)("requirements", requirements)("bgName", bgName);
}

void VotingUserData::Describe(Fields& f) {
  f("playerName", playerName)("facebookId", facebookId)("profileFaceName", profileFaceName);
  f("starRate", starRate)("totalViews", totalViews)("voteCount", voteCount);
}

// Tests a single piece; how many are needed is left to the caller. Category ignores case, but the
// other values must match the piece's attributes exactly, so "red" doesn't find "Red".
bool VotingRequirement::IsMetBy(const FreeDecorDataRow& piece) const {
  const auto isOpen = [](const std::string& wish) { return wish.empty() || Utilities::ToLower(wish) == "any"; };
  if (!isOpen(category) && Utilities::ToLower(category) != Utilities::ToLower(piece.Category)) return false;
  const std::pair<const char*, const std::string&> wishes[]{
      {"color", color}, {"material", material}, {"style", style}, {"type", type}};
  return std::ranges::all_of(wishes, [&](const auto& wish) {
    if (isOpen(wish.second)) return true;
    const auto values = piece.attributeDictionary.find(wish.first);
    // A piece that lacks the attribute altogether fails a wish for it.
    return values != piece.attributeDictionary.end() &&
           std::ranges::find(values->second, wish.second) != values->second.end();
  });
}

Phase VotingSetting::PhaseNow() const {
  const DateTime now = outside->now();
  if (!outside->isServerTimeKnown() || now < startDate) return Phase::NOT_AVAILABLE;
  // The ends lie in order, so the first one still ahead decides. With two days each to submit and
  // to vote, exactly 48 hours after the start is already VOTING.
  return now < SubmitEnd()   ? Phase::SUBMISSION
         : now < VotingEnd() ? Phase::VOTING
         : now < ClaimEnd()  ? Phase::CLAIM
                             : Phase::ENDED;
}

DateTime VotingSetting::NextPhase() const {
  switch (PhaseNow()) {
    case Phase::NOT_AVAILABLE: return startDate;
    case Phase::SUBMISSION: return SubmitEnd();
    case Phase::VOTING: return VotingEnd();
    // CLAIM and ENDED share this, so after the end the date returned lies in the past.
    default: return ClaimEnd();
  }
}

std::string VotingSetting::TimeLeft() const {
  return Utilities::Replace(outside->translate("seasonal_decor_announcement_3", "Ends in {0}"), "{0}",
                            CooldownManager::GetCooldownTextFromTimeLeft(NextPhase() - outside->now()));
}

bool VotingSetting::IsLastDay() const {
  // Exactly 24 hours before the end already counts.
  return PhaseNow() == Phase::SUBMISSION && SubmitEnd() - outside->now() <= 24 * 3600;
}

std::string VotingSetting::ShownName() const {
  return outside->translate(Utilities::Replace(Utilities::ToLower(votingName), " ", "_"),
                            Utilities::ToSentenceCase(votingName));
}

std::string VotingSetting::ShownVoteReward() const {
  // Only the first gain is shown, even if the text holds several.
  const RegularData gain = Utilities::ParseRegular(voteReward).at(0);
  return gain.amountString + " " + Utilities::GetIcon(gain.texture);
}
