#pragma once

#include <vector>

#include "engine/Callback.h"
#include "engine/RunState.h"
#include "foundation/RegularData.h"
#include "shell/windows/WindowBase.h"

class PrizeBox;

struct WOpenTournamentPrizeData {
  std::vector<RegularData> rewardList;
  int rank = -1;  // 0 is the first place; the first three have boxes of gold, silver and bronze
};

// A box with a tournament's prize, which opens and gives it. In the game the page of the result shows prizes, and their
// claim pays them (TournamentPrizes.h).
class WOpenTournamentPrize final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& shown) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

  static RunState<Callback<>> OnCloseAction;  // once, when it closes

 private:
  WOpenTournamentPrizeData data;
  Ref<PrizeBox> box;
  Ref<SceneObject> chest;
};
