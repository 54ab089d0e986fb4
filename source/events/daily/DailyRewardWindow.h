#pragma once

#include <string_view>

#include "engine/Component.h"

struct DailyRewardItem;

// The page with a row for each daily reward that runs.
class DailyRewardWindow final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show();
  void OnButtonClicked(std::string_view name);

  Ref<SceneObject> rewardItemTemplate;
  Ref<SceneObject> claimBtn;
  Ref<SceneObject> list;

 private:
  void FillRow(SceneObject& row, const DailyRewardItem& reward);
};
