/*
 * Fills the prize cards of the help pages from the contest on show, and lends the pages the saved
 * flag that tells whether they were seen.
 */
#include "freedecor/contest/WDesignContestHelp.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/SceneObject.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingResult.h"

template struct Registered<WDesignContestHelp>;

// The least prize stands first.
void WDesignContestHelp::OnFirstFrame() {
  HelpPages::OnFirstFrame();
  const VotingSetting* contest = VotingService::Instance()->Visible();
  if (!contest) return;
  const auto& cards = pictures->Find("Prizes")->Children();
  // With five cards and three rewards, card 0 gets reward 2 and card 2 gets reward 0; the other
  // cards stay as they are.
  const std::size_t count = std::min(cards.size(), contest->votingRewards.size());
  for (std::size_t i = 0; i < count; ++i) {
    cards[i]->SetActive(true);
    WVotingResult::ShowPrize(*cards[i], contest->votingRewards[count - 1 - i]);
  }
}

bool& WDesignContestHelp::Seen() const { return SaveManager::privateData().hasSeenDesignContestHelp; }
