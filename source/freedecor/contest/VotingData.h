#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/DateTime.h"

class Fields;
struct FreeDecorDataRow;

// A contest runs from one to the next. An instant at a border belongs to the later phase.
enum class Phase { NOT_AVAILABLE, SUBMISSION, VOTING, CLAIM, ENDED };

// What designs earn from so many stars on.
struct VotingReward {
  std::string prizes;
  std::string star;
  bool IsEarnedWith(float stars) const;
  void Describe(Fields& f);
};

// One wish for a contest's room. "any" and nothing fit everything.
struct VotingRequirement {
  std::string category, color, style, type, material;
  int count = 0;

  bool IsMetBy(const FreeDecorDataRow& piece) const;
  void Describe(Fields& f);
};

// A design contest, as the cloud tells it.
struct VotingSetting {
  std::string votingId;
  std::string votingName;     // of its room
  std::string characterName;  // the client's picture
  std::string androidVersion;
  DateTime startDate;
  DateTime nextStartDate;  // of the contest after this one: in winter they rest for weeks
  std::int64_t submitDuration = 0, votingDuration = 0, claimDuration = 0;  // milliseconds
  bool internalTesting = false;
  std::string voteReward;  // for each run of votes
  int voteCountPerDay = 0;
  int submitGemReward = 0;  // for the first design
  std::vector<VotingReward> votingRewards;
  std::vector<VotingRequirement> requirements;
  std::string bgName;  // the package with the room's pictures

  DateTime SubmitEnd() const { return startDate.AddSeconds(static_cast<double>(submitDuration) / 1000); }
  DateTime VotingEnd() const { return SubmitEnd().AddSeconds(static_cast<double>(votingDuration) / 1000); }
  DateTime ClaimEnd() const { return VotingEnd().AddSeconds(static_cast<double>(claimDuration) / 1000); }
  // By the server's time; none is available while that isn't known.
  Phase PhaseNow() const;
  DateTime NextPhase() const;
  // "Ends in 2d"
  std::string TimeLeft() const;
  // For designs.
  bool IsLastDay() const;
  std::string ShownName() const;
  // What a run of votes brings, with its icon.
  std::string ShownVoteReward() const;

  void Describe(Fields& f);
};

// A design that players vote on.
struct VotingUserData {
  std::string playerId, playerName, facebookId, profileFaceName;
  float starRate = 0;  // negative: the best come first
  std::int64_t totalViews = 0, voteCount = 0;

  float Stars() const { return -starRate; }
  void Describe(Fields& f);
};
