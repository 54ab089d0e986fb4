#pragma once

#include <string>

#include "engine/Box.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Pointer.h"

class FreeDecorSceneController;
class SpriteRenderer;
struct FreeDecorDataRow;
struct FreeDecorSaveData;

// One piece of free decoration that stands in the room. It follows the finger and, let go, slides back to where
// such a piece can be. What changes is only kept when the room is saved.
class FreeDecorItemsController final : public Component, public IPointerHandler, public IDragHandler {
 public:
  static constexpr float MIN_SCALE = 0.7f, MAX_SCALE = 1.3f;

  void Describe(Fields& f) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnDragBegin(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;

  // Shows the player's piece of that id. Without its picture or its row it stays empty, and is never saved.
  void Init(FreeDecorSceneController& editor, const std::string& id);
  bool IsShown() const;
  // As it was saved.
  void UpdateFromPlayerData();
  // How it stands now.
  void WriteTo(FreeDecorSaveData& record) const;

  // --- Being chosen
  void SelectItem();
  void ShowSelected(bool isSelected);

  // --- Its feet stay where they are
  void SetScale(float scale);
  void SetScaleUp() { SetScale(Scale() + 0.1f); }
  void SetScaleDown() { SetScale(Scale() - 0.1f); }
  float Scale() const;
  void FlipHorizontal();

  // --- In front of and behind others: higher ones cover lower ones
  int Layer() const { return layer; }
  void SetLayer(int newLayer);

  // Slides to where it can be, and calls back in every case.
  void ConstrainColliders(Callback<> onComplete = {});
  // In world units.
  Box Bounds() const;

  std::string uniqueId;
  const FreeDecorDataRow* decorData = nullptr;

 private:
  bool CanBeTouched() const;
  void TweenScaleAnimation();
  void AdditionalProperties();

  Ref<FreeDecorSceneController> freeDecorSceneController;
  Ref<SpriteRenderer> decorSpriteRenderer;
  Ref<SpriteRenderer> decorReflectionSpriteRenderer;  // its shadow, or the light of a lamp
  Ref<SpriteRenderer> edge;                           // seen while it is chosen
  Vector2 grip;                                       // from the finger to its middle
  Vector2 rest;                                       // where it slides to
  int layer = 0;
};
