#pragma once

#include <string>
#include <vector>

#include "foundation/RegularData.h"
#include "shell/windows/WindowBase.h"

// What a gift link brought, as the cloud tells it.
struct WClaimGiftData {
  std::vector<std::string> items;
  std::string description;
  std::vector<RegularData> rewards;  // that were paid: some of the items may be drawn by chance

  void Describe(Fields& f);
};

// Shows what came by a gift link. It is the player's already.
class WClaimGift final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;

  Ref<SceneObject> gridItem;  // the card that is copied for each reward
  Ref<Text> description;
};
