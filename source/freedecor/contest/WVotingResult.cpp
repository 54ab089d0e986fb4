/*
 * Shows how a contest ended for the player, with stars, prizes, the player's design and the best
 * ones, and hands out what was earned. Two ways lead to the prizes, Claim from the button and
 * ClaimLate without the window, and both go through the one Claims object, whose function pays.
 * claiming tells that function whether a window waits to announce the prizes or whether home has
 * to. The saved flag hasSubmitFreeDecorVoting stands for a prize that is still open, and NoteTaken
 * clears it.
 */
#include "freedecor/contest/WVotingResult.h"

#include <utility>

#include "backend/cloud/BackendManager.h"
#include "backend/cloud/Claims.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Json.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "engine/Texture.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorVisit.h"
#include "freedecor/contest/ContestRoom.h"
#include "freedecor/contest/StarRating.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingRewards.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/widgets/PlayerView.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WVotingResult>;

void WVotingResult::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("votingTitleText", votingTitleText)("myDesign", myDesign)("stars", stars)("rating", rating)("mainPrizeText",
                                                                                                mainPrizeText);
  f("notParticipateVotingText", notParticipateVotingText)("rewardCard", rewardCard)("claimButton", claimButton);
  f("topDesignTemplate", topDesignTemplate);
}

// --- What waits

bool WVotingResult::HasPrize(const std::string& votingId) {
  // The flag doesn't say which contest it's for, so it counts together with currentVotingId. Stars
  // aren't looked at: true means that a design was handed in, not that it earned a prize.
  const PlayerData& player = SaveManager::playerData();
  return player.publicData.hasSubmitFreeDecorVoting && player.privateData.currentVotingId == votingId;
}

namespace {

void NoteTaken(const std::string& votingId) {
  // An answer can come after the player has moved on: if it's for contest A while currentVotingId
  // is B, the flag belongs to B and stays.
  if (!WVotingResult::HasPrize(votingId)) return;
  SaveManager::publicData().hasSubmitFreeDecorVoting = false;
  SaveManager::SaveGame();
}

}  // namespace

void WVotingResult::InitWithData(const std::any& data) {
  result = std::any_cast<const WVotingResultData&>(data);
  if (result.hasClaimed) NoteTaken(result.votingId);  // perhaps on another device
  // The service has to know the contest here, since the pointer is read at once. The copy keeps
  // the window independent of a later read, which clears the service's dictionary.
  votingSetting = *VotingService::Instance()->Find(result.votingId);
  votingTitleText->SetText(votingSetting.ShownName());
  const bool takesPart = result.design.has_value();
  rating->SetActive(takesPart);
  stars->Show(0);
  notParticipateVotingText->SetActive(!takesPart);
  mainPrizeText->SetText(takesPart ? outside->translate("your_rewards", "Your Rewards")
                                   : outside->translate("main_prize", "Main Prize"));
  ShowPrizes();
  ShowClaim();
  ShowOwnPicture();
  topDesignTemplate->SetActive(false);
  constexpr int best = 10;
  VotingService::Instance()->FetchVotingUserDataTopDesigns(
      result.votingId, best, {this, [this](std::vector<VotingUserData> designs) { ShowTopDesigns(designs); }});
}

void WVotingResult::OnWindowOpen() {
  if (!EarnedPrizes().empty()) AudioManager::PlayEffect("win_prize");
  if (result.design) stars->CountUp(result.design->Stars());
}

// --- Prizes

std::vector<std::string> WVotingResult::EarnedPrizes() const {
  std::vector<std::string> earned;
  // Each reward is tested by itself, so one design can earn several. Without a design the list is
  // empty, and then the claim button stays hidden and no sound is played.
  for (const VotingReward& reward : votingSetting.votingRewards)
    if (result.design && reward.IsEarnedWith(result.design->Stars())) earned.push_back(reward.prizes);
  return earned;
}

void WVotingResult::ShowPrize(SceneObject& card, const VotingReward& reward) {
  const auto prizes = Utilities::ParseRegular(reward.prizes);
  // The card has room for the first prize of the reward; at throws if the text holds none.
  RewardView::Fill(card, prizes.at(0));
  if (const auto piece = FreeDecorData::ParseFreeDecorReward({prizes[0].name}); !piece.empty()) {
    // Category 15 and variant 5 make "15-5_preview". PrepareRoom asks for these pictures ahead;
    // where one is missing, the icon from RewardView::Fill stays.
    const std::string id = std::to_string(piece[0].categoryIdx) + "-" + std::to_string(piece[0].variantIdx);
    if (const Sprite* picture = FreeDecorData::Instance()->Picture(id + "_preview"))
      card.FindBelow("Icon")->Get<Image>()->sprite = picture;
    card.FindBelow("Amount")->Get<Text>()->SetText("");
  }
  card.FindBelow("Star")->GetBelow<Text>()->SetText(Utilities::GetIcon("star") + " " + reward.star);
}

// The least one stands first, as the stars count up to it.
void WVotingResult::ShowPrizes() {
  std::vector<VotingReward> rewards(votingSetting.votingRewards.rbegin(), votingSetting.votingRewards.rend());
  FillRows(*rewardCard, rewards, [this](SceneObject& card, const VotingReward& reward) {
    ShowPrize(card, reward);
    const bool isEarned = result.design && reward.IsEarnedWith(result.design->Stars());
    // A card has three looks: glowing when earned, darkened when missed, and neither when the
    // player handed in no design.
    card.Find("Glow")->SetActive(isEarned);
    card.Find("Black Layer")->SetActive(result.design && !isEarned);
  });
}

void WVotingResult::ShowClaim() {
  claimButton->object->SetActive(!EarnedPrizes().empty());
  PriceButton::SetLook(*claimButton, result.hasClaimed ? "RedButton" : "GreenButton");
  // OnButtonClick tests this flag, so a prize that was claimed can't be asked for again with the
  // button.
  claimButton->answers = !result.hasClaimed;
  claimButton->object->GetBelow<Text>(true)->SetText(result.hasClaimed ? outside->translate("claimed", "Claimed")
                                                                       : outside->translate("claim", "Claim"));
}

// The mark in the cloud and the prizes come together: noted first, paid once the cloud has answered.
void WVotingResult::OnButtonClick(std::string_view) {
  if (!claimButton->answers || EarnedPrizes().empty()) return;
  ShowWaiting(*claimButton, true);
  Claim();
}

namespace {

RunState<Ref<WVotingResult>> claiming;  // tells of the prizes once they're paid

// The cloud's answer names the prizes. It may come when that window has long gone.
const Claims prizes("contest", [](const std::string& votingId, const std::string& answer) {
  NoteTaken(votingId);
  std::vector<std::string> earned;
  if (!Json::Read(answer, earned).empty()) return;
  // Reads and empties claiming in one step, so a payment is announced either by the window or by
  // home, not by both. The emptied value also tells onPaid in Claim that the payment happened just
  // now.
  const bool isShown = std::exchange(*claiming, nullptr) != nullptr;
  WVotingRewards::Pay(earned, "voting_reward_contest", isShown);
  if (isShown) return;
  // No window waits, so the news is queued for home, with its own copy of the list.
  DecorSceneController::popUpActionList->emplace_back(Core::Instance(), [earned] {
    Windows().ShowWindow("Decor/WVotingRewards", WVotingRewardsData{VotingStage::MAIN_PRIZE, earned});
  });
});

std::string MarkOf(const std::string& votingId) {
  return "freeDecor/votingGP/" + votingId + "/claimedPlayers/" + BackendManager::TryGetBackendUserId();
}

}  // namespace

void WVotingResult::Claim() {
  *claiming = this;
  // The prizes are listed now, as the window closes before they're shown. onPaid counts on the
  // paying function above having run first: an empty claiming means that it has paid, and one
  // still set means that it hasn't.
  const auto onPaid = [this, earned = EarnedPrizes()](Failure failure) {
    if (!failure) {
      WrapperClass::LogEvent("Claim Contest Reward");
      CloseWindow();
      if (*claiming) return;  // nothing was paid now: the prizes had come by themselves, and home tells of them
      return void(Windows().ShowWindow("Decor/WVotingRewards", WVotingRewardsData{VotingStage::MAIN_PRIZE, earned}));
    }
    *claiming = nullptr;
    // With claiming emptied, a payment that arrives later is announced by home instead of this
    // window.
    ShowWaiting(*claimButton, false);
    Windows().ShowInfo({.title = outside->translate("dependency_failed", "Connection Fail"),
                        .message = outside->translate("dependency_failed_info", "Failed connecting to our server")});
  };
  prizes.Take({.mark = MarkOf(result.votingId), .details = result.votingId}, {this, onPaid});
}

bool WVotingResult::ClaimLate() {
  const std::string votingId = SaveManager::privateData().currentVotingId;
  // With nothing to claim the answer is true at once. Below, claiming isn't set, so without a
  // waiting window the paying function leaves the news to home.
  if (!ContestRoom::IsOver() || !HasPrize(votingId)) return true;
  prizes.Take({.mark = MarkOf(votingId), .details = votingId},
              {Core::Instance(), [votingId](Failure failure) {
                 // Otherwise the next visit asks again, also if the contest still runs: a clock may be behind.
                 constexpr int notYet = 403;
                 // Success clears the flag, and so does a final failure other than 403: a final
                 // 404 ends the matter, while a 403 or a failure that isn't final leaves the flag
                 // for another try.
                 if (!failure || (failure.isFinal && failure.errorCode != notYet)) NoteTaken(votingId);
               }});
  return Claims::IsNoted(MarkOf(votingId));
}

// --- Designs

void WVotingResult::ShowPicture(SceneObject& frame, const Sprite* picture, bool isAwaited) {
  frame.FindBelow("Design")->Get<Image>()->sprite = picture;
  frame.FindBelow("Design")->SetActive(picture != nullptr);
  frame.FindBelow("Loading")->SetActive(isAwaited);
}

// The empty room stands there until the design's picture comes, and stays where none does.
void WVotingResult::AwaitPicture(SceneObject& frame) const {
  ShowPicture(frame, PictureOf(FreeDecorData::Instance()->decorBGSpriteDict), true);
}

// LoadRoom files both looks of the room under bgName, so one lookup serves either dictionary. It
// gives null when the room wasn't loaded, and ShowPicture then hides the image.
const Sprite* WVotingResult::PictureOf(const std::map<std::string, const Sprite*>& rooms) const {
  const auto room = rooms.find(votingSetting.bgName);
  return room == rooms.end() ? nullptr : room->second;
}

// Who handed in nothing sees the room as lists show it.
void WVotingResult::ShowOwnPicture() {
  if (!result.design) return ShowPicture(*myDesign, PictureOf(FreeDecorData::Instance()->clientBGSpriteDict));
  AwaitPicture(*myDesign);
  VotingService::Instance()->FetchPicture(result.votingId, result.design->playerId,
                                          {this, [this](std::shared_ptr<const Texture> picture) {
                                             // The image has no more than a pointer into the
                                             // texture, so ownPicture has to keep it while the
                                             // window shows it.
                                             ownPicture = picture;
                                             if (picture) ShowPicture(*myDesign, &picture->AsSprite());
                                           }});
}

void WVotingResult::ShowTopDesigns(const std::vector<VotingUserData>& designs) {
  FillRows(*topDesignTemplate, designs, [this](SceneObject& card, const VotingUserData& design) {
    card.FindBelow("Rate")->GetBelow<Text>()->SetText(Utilities::GetIcon("star") + " " +
                                                      StarRating::Format(design.Stars()));
    AwaitPicture(card);
    card.GetBelow<PlayerView>(true)->Show("", design.profileFaceName, design.facebookId);
    // The card may be gone when its picture arrives, so a Ref is held and tested instead of the
    // bare reference.
    const Ref<SceneObject> shown = &card;
    VotingService::Instance()->FetchPicture(result.votingId, design.playerId,
                                            {this, [this, shown, design](std::shared_ptr<const Texture> picture) {
                                               if (!shown || !picture) return;
                                               ShowPicture(*shown, &picture->AsSprite());
                                               // The click handler also keeps the texture alive:
                                               // without picture in its capture, nothing here would
                                               // hold what the card's image points to. A card whose
                                               // picture never came gets no handler, and so opens
                                               // no visit.
                                               shown->Get<Button>()->clicked.Add(this, [this, design, picture] {
                                                 DecorSceneController* home = DecorSceneController::Find();
                                                 CloseWindow();
                                                 if (home)
                                                   home->visit->Show({.userId = design.playerId,
                                                                      .playerName = design.playerName,
                                                                      .profileFaceName = design.profileFaceName,
                                                                      .socialId = design.facebookId,
                                                                      .starRate = design.Stars()},
                                                                     picture);
                                               });
                                             }});
  });
}
