#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "engine/OrderedMap.h"
#include "freedecor/contest/VotingData.h"
#include "shell/windows/WindowBase.h"

class StarRating;
class Text;
class Texture;

struct WVotingDecisionData {
  std::string votingId;
  std::vector<VotingUserData> designs;
};

// A run of votes: two designs at a time, of which the player likes one or both. All choices are sent at the end; who
// leaves before sends none. A run that was begun in time brings its gems, though midnight may close the contest before
// its end.
class WVotingDecision final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> titleText;
  Ref<Text> currentVoteProgress;
  Ref<SceneObject> left, right;  // the two frames
  Ref<SceneObject> buttons;
  Ref<SceneObject> afterLeft, afterRight;  // the stars that take the buttons' places

 private:
  // What one frame shows.
  struct Side {
    Ref<SceneObject> frame, after;
    VotingUserData design = {};
    std::shared_ptr<const Texture> picture = {};
    bool isLoaded = false;
  };
  Routine<> Vote();
  void Show(Side& side, const VotingUserData& design);
  Routine<> ShowStars(bool likesLeft, bool likesRight);
  bool IsTooLate() const;
  void TellEnd();
  void Send();

  std::string votingId;
  DateTime begin;
  std::vector<VotingUserData> userDataList;
  OrderedMap<std::string, bool> votingResultDict;
  std::array<Side, 2> sides;
  std::string choice;  // of this vote: "left", "right" or "equal"
  bool isChoosing = false;
};
