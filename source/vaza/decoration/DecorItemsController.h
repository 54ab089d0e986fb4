#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Box.h"
#include "engine/Component.h"
#include "engine/Pointer.h"
#include "engine/Tween.h"
#include "engine/Vector2.h"

class SpriteRenderer;
struct DecorDataRow;
struct Sprite;

// One kind of furniture in the room: its pieces in one look, with their shadows, or an outline where
// the player could have it. A tap on any of them offers its looks.
class DecorItemsController final : public Component, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnClick(const PointerEvent&) override;

  // A variant of -1 shows nothing.
  void SetData(int newCategory, int newVariant);
  void UpdateView();
  void HideDecors();
  // The outline stands where nothing else does, once the category can be bought.
  void ShowLine();
  void HideLine();

  // --- How a bought piece appears, and how a chosen look lands
  void TweenFadeAnimation();
  void TweenScaleAnimation();
  void Fade(float from, float to, float seconds, Ease ease = Ease::OutQuad);
  static constexpr float timeToLand = 0.25f;
  // Unseen, over a copy of the room.
  void PutInFront();

  // Where its first piece stands in the world, and with what it touches the floor.
  Vector2 GetSpritePosition() const;
  Vector2 Feet() const;
  // For what burns or shines in it, behind all that stands before it.
  int OrderWithin() const;
  // Its first piece, in canvas units.
  Box OnScreen() const;
  bool IsWallOrFloor() const;
  // Of a downloaded room, or one that the game came with.
  static const Sprite* GetDecorSprite(std::string_view name);

  int category = 0;

 private:
  struct Layer;
  static const Layer layers[];
  using Pictures = std::vector<Ref<SpriteRenderer>>;

  const DecorDataRow* Look() const;
  void Show(const DecorDataRow& row, int layer);
  static void Land(SpriteRenderer& picture);
  SpriteRenderer* AddPicture(const std::string& name);

  int variant = -1;
  Pictures lineSpriteRenderers, shadowSpriteRenderers, decorSpriteRenderers;
};
