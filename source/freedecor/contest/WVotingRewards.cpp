/*
 * Pays out what a contest earned and shows it as cards that turn over one after another. The two
 * halves are separate: Pay adds the rewards to the player's account, and the window only displays
 * the reward strings it is handed. What joins them is the coin and gem counters, which Pay holds
 * back and OnWindowClosed releases, so a payment made with isShown needs this window after it.
 * Decor pieces are told apart by PieceOf in both halves, as they are stored and pictured
 * differently from other rewards.
 */
#include "freedecor/contest/WVotingRewards.h"

#include "economy/currencies/GlobalPanelBase.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "foundation/GlobalPanelType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/widgets/RewardView.h"

template struct Registered<WVotingRewards>;

void WVotingRewards::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("title", title)("rewardCard", rewardCard);
}

namespace {

// Pay holds these counters back and OnWindowClosed releases them, so both loops have to walk the
// same list.
constexpr std::pair<RegularType, GlobalPanelType> currencies[]{{RegularType::Money, GlobalPanelType::Money},
                                                               {RegularType::Gem, GlobalPanelType::Gem}};

// "15-5". A contest names its piece, so it can also be given where the catalogue isn't.
std::optional<FreeDecorDataRow> PieceOf(const RegularData& reward) {
  if (reward.type != RegularType::FreeDecor) return {};
  const FreeDecorData::FreeDecorReward piece = FreeDecorData::ParseFreeDecorReward({reward.name}).at(0);
  // A name without a category counts as no piece: Pay then gives it to AddRegular, and the window
  // leaves its icon alone.
  if (piece.categoryIdx < 0) return {};
  return FreeDecorDataRow{.CategoryIdx = piece.categoryIdx, .VariantIdx = piece.variantIdx};
}

}  // namespace

void WVotingRewards::Pay(const std::vector<std::string>& rewards, const std::string& actionType, bool isShown) {
  for (const RegularData& reward : Utilities::ParseRegular(rewards)) {
    // The counter is told before the amount is added below, or it would show the new sum too
    // early.
    for (const auto& [type, panel] : currencies)
      if (isShown && reward.type == type) GlobalPanelBase::Of(panel)->KeepBack(reward.amount);
    if (const auto piece = PieceOf(reward)) {
      FreeDecorData::CreateNewDecor(*piece);
      // Runs once for each piece, so a list with two pieces saves twice.
      SaveManager::SaveGame();
    } else {
      Utilities::AddRegular(std::vector{reward}, false, {}, {.actionType = actionType});
    }
  }
}

void WVotingRewards::InitWithData(const std::any& data) {
  const auto& shown = std::any_cast<const WVotingRewardsData&>(data);
  if (shown.votingStage != VotingStage::MAIN_PRIZE) WrapperClass::LogEvent("Claim Voting Reward");
  // The enumerator's own name makes the translation key, so renaming a VotingStage changes the
  // title.
  const std::string key = Utilities::TitleCaseToSnakeCase(EnumName(shown.votingStage));
  title->SetText(outside->translate(key, Utilities::ToTitleCaseWithSpaces(key)));
  FillRows(*rewardCard, Utilities::ParseRegular(shown.rewardList), [](SceneObject& row, const RegularData& reward) {
    RewardView::Fill(row, reward);
    // Hidden until FlipCards reaches the row.
    row.FindBelow("Face")->SetActive(false);
    const auto piece = PieceOf(reward);
    if (!piece) return;
    if (const Sprite* picture = FreeDecorData::Instance()->Picture(piece->Id() + "_preview"))
      row.FindBelow("Icon")->Get<Image>()->sprite = picture;
  });
}

void WVotingRewards::OnWindowOpen() { StartRoutine(FlipCards()); }

Routine<> WVotingRewards::FlipCards() {
  constexpr float pause = 0.25f;
  // The routine sleeps between cards, so it walks a copy of the list, which stays the same if rows
  // are added or removed meanwhile.
  for (SceneObject* row : std::vector(rewardCard->Parent()->Children())) {
    if (!row->IsActive()) continue;
    SceneObject* face = row->FindBelow("Face");
    face->SetActive(true);
    face->Get<ClipPlayer>()->Play("TurnCard");
    AudioManager::PlayEffect("win_prize");
    // Three cards start to turn at 0, 0.25 and 0.5 seconds.
    co_await RealSeconds(pause);
  }
}

// Now the counters may tell.
void WVotingRewards::OnWindowClosed() {
  for (const auto& [type, panel] : currencies) GlobalPanelBase::Of(panel)->LetArrive({});
}
