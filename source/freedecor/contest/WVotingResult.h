#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "freedecor/contest/VotingData.h"
#include "shell/windows/WindowBase.h"

class Button;
class Image;
class StarRating;
class Text;
class Texture;
struct Sprite;

struct WVotingResultData {
  std::string votingId;
  std::optional<VotingUserData> design;  // the player's own
  bool hasClaimed = false;
};

// What became of a contest: the player's stars and prizes, and the ten best designs, whose rooms can be visited.
class WVotingResult final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;
  // The player handed in a design for this contest, and hasn't taken yet what it earned.
  static bool HasPrize(const std::string& votingId);
  // For players who handed in a design and come back when its contest is over. False if that can't even be noted now.
  static bool ClaimLate();
  // A card with its picture and the stars that it takes.
  static void ShowPrize(SceneObject& card, const VotingReward& reward);

  Ref<Text> votingTitleText;
  Ref<SceneObject> myDesign;
  Ref<StarRating> stars;
  Ref<SceneObject> rating;  // with its plate
  Ref<Text> mainPrizeText;
  Ref<SceneObject> notParticipateVotingText;
  Ref<SceneObject> rewardCard;
  Ref<Button> claimButton;
  Ref<SceneObject> topDesignTemplate;

 private:
  std::vector<std::string> EarnedPrizes() const;
  void ShowPrizes();
  void ShowClaim();
  void ShowOwnPicture();
  void ShowTopDesigns(const std::vector<VotingUserData>& designs);
  void AwaitPicture(SceneObject& frame) const;
  const Sprite* PictureOf(const std::map<std::string, const Sprite*>& rooms) const;
  static void ShowPicture(SceneObject& frame, const Sprite* picture, bool isAwaited = false);
  void Claim();

  VotingSetting votingSetting;
  WVotingResultData result;
  std::shared_ptr<const Texture> ownPicture;
};
