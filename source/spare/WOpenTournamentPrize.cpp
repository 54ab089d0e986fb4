/*
 * Opens a prize box dressed by rank, and gives its rewards when ok is pressed. InitWithData must
 * have stored the data before OnFirstFrame picks the pictures and fills the box.
 */
#include "spare/WOpenTournamentPrize.h"

#include <array>
#include <utility>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "shell/widgets/PrizeBox.h"
#include "shell/widgets/RewardView.h"

template struct Registered<WOpenTournamentPrize>;

RunState<Callback<>> WOpenTournamentPrize::OnCloseAction;

void WOpenTournamentPrize::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("box", box)("chest", chest);
}

void WOpenTournamentPrize::InitWithData(const std::any& shown) {
  data = std::any_cast<WOpenTournamentPrizeData>(shown);
}

void WOpenTournamentPrize::OnFirstFrame() {
  constexpr std::array skins{"gold", "silver", "bronze"};
  // Ranks 0 to 2 have a skin of their own; -1, 3 and beyond take the normal one. Rank 1 gives the
  // lid "silver_gift_top".
  const bool isBest = data.rank >= 0 && data.rank < static_cast<int>(skins.size());
  const std::string skin = isBest ? skins.at(static_cast<std::size_t>(data.rank)) : "normal";
  for (const auto& [part, layer] : {std::pair("Back", "_gift_bottom_back"), std::pair("Front", "_gift_bottom_front"),
                                    std::pair("Lid", "_gift_top")})
    chest->FindBelow(part)->Get<Image>()->sprite = Sprite::Find(skin + layer);
  box->Open(data.rewardList, RewardView::Fill);
}

void WOpenTournamentPrize::OnButtonClick(std::string_view name) {
  if (name != "ok") return;
  const SaveManager::Together together;
  // The list is emptied as it is handed over, so a second press finds no rewards left to add.
  Utilities::AddRegular(std::exchange(data.rewardList, {}), true);
  CloseWindow();
}

// Taken out of the shared state before it runs, so it cannot run again for the next window.
void WOpenTournamentPrize::OnWindowClosed() { std::exchange(*OnCloseAction, {})(); }
