#pragma once

#include <string>
#include <vector>

#include "foundation/RegularData.h"
#include "shell/windows/WindowBase.h"

// Rewards that were paid already. Items and description of a gift link come from the cloud.
struct WClaimGiftData {
  std::vector<std::string> items;
  std::string description;
  std::vector<RegularData> rewards;  // that were paid: some of the items may be drawn by chance
  std::string title;                 // "A present for you" without one

  void Describe(Fields& f);
};

// Shows what came by a gift link, or late. It is the player's already.
class WClaimGift final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;

  Ref<SceneObject> gridItem;  // the card that is copied for each reward
  Ref<Text> title, description;
};
