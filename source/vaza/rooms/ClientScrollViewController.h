#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Pointer.h"
#include "engine/Tween.h"

class ClientScrollViewCell;
struct ClientRoomDataRow;

// Lays room cards side by side. A card's place in the list sets its size, its shade and what it covers:
// the one in the middle is whole, and a tap brings any other one there.
class ClientScrollViewController final : public Component, public IDragHandler {
 public:
  void Describe(Fields& f) override;
  void OnDragBegin(const PointerEvent&) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent&) override;

  void UpdateData(const std::vector<ClientRoomDataRow>& rows);
  // None when there is no such card.
  ClientScrollViewCell* GetCellByIndex(int index) const;
  void OnPressedCell(const ClientScrollViewCell& cell);

  // --- Which card is in the middle; beyond the ends it is the last one
  float Position() const { return position; }
  void JumpTo(float newPosition);
  void ScrollTo(int index, float seconds);
  // 0 holds the list still under the finger.
  float dragSensitivity = 1;

 private:
  float Within(float newPosition) const;

  Ref<SceneObject> cellTemplate;
  std::vector<Ref<ClientScrollViewCell>> cells;
  Tween motion;
  float position = 0;
  float dragSpeed = 0;
};
