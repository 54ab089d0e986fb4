#pragma once

#include "engine/Component.h"
#include "engine/SceneObject.h"

// Marks a copy of a row, so that the next list can take its place.
class RowCopy final : public Component {
 public:
  Ref<SceneObject> row;
};

// A new copy of the row behind its siblings, hidden until it is filled; the row itself is hidden too.
SceneObject* CopyRow(SceneObject& row);
// Removes all copies of the row.
void ClearRows(SceneObject& row);

// Shows a list: one copy of the template's row for each item, in order, in place of those shown before.
//   FillRows(*rewardRow, rewards, [](SceneObject& row, const RegularData& reward) {
//     row.FindBelow("Amount")->Get<Text>()->SetText(reward.amountString);
//   });
template <class Items, class Fill>
void FillRows(SceneObject& row, const Items& items, const Fill& fill) {
  ClearRows(row);
  row.SetActive(false);
  for (const auto& item : items) {
    SceneObject* copy = CopyRow(row);
    fill(*copy, item);
    copy->SetActive(true);
  }
}
