/*
 * Flattens the tree of active objects into a list sorted from back to front. The constructor runs
 * one Gatherer, whose Visit hands down what lies above to each child, and turns drawables into
 * items and masks into entries that items point at. A sorting group is closed once its children
 * are done: its sprite masks cut its items, these are sorted among themselves and then take one
 * common place, so that the outer sort moves them as a block. Covers tests a point against an item
 * and its chain of masks.
 */
#include "engine/DrawOrder.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/Graphic.h"
#include "engine/Image.h"
#include "engine/Mask.h"
#include "engine/Rectangle.h"
#include "engine/SortingGroup.h"
#include "engine/Sprite.h"
#include "engine/SpriteMask.h"
#include "engine/SpriteRenderer.h"
#include "engine/World.h"

namespace {

constexpr Matrix screenView{Camera::canvasUnits, 0, 0, Camera::canvasUnits, 0, 0};

std::uint64_t Place(SortingLayer layer, int order) {
  // The layer fills the upper half and so outweighs the order. Flipping the top bit lets signed
  // orders compare as unsigned: -1 becomes 0x7FFFFFFF and 0 becomes 0x80000000.
  return static_cast<std::uint64_t>(layer) << 32 | (static_cast<std::uint32_t>(order) ^ 0x80000000u);
}

Matrix ViewOf(const Camera* camera) {
  if (!camera) return screenView;
  // Two points are enough: the origin gives the shift, and the step to (1, 0) gives the scale,
  // used for both axes.
  const Vector2 origin = camera->ToScreen({0, 0}), right = camera->ToScreen({1, 0}) - origin;
  return {right.x, 0, 0, right.x, origin.x, origin.y};
}

}  // namespace

// Walks the world once, parents before children, and knows at each object what lies above it.
class DrawOrder::Gatherer {
 public:
  explicit Gatherer(DrawOrder& order) : items(order.items), masks(order.masks) {}

  void Run() {
    for (const SceneObject* root : World::Roots())
      if (root->IsActive() && !root->IsDoomed()) Visit(*root, {});
    // What lies in no sorting group is closed as one outermost group, with the sprite masks that
    // no inner group has taken.
    CloseGroup(0, 0);
  }

 private:
  struct Above {
    Matrix world;
    Matrix view;
    const Canvas* canvas = nullptr;
    std::uint64_t place = 0;  // of the canvas
    float alpha = 1;
    float grey = 0;
    const Mask* mask = nullptr;
    bool takesTouches = true;
    bool isTiny = false;
  };
  struct CuttingMask {
    const SpriteMask* mask;
    const Mask* shape;
  };

  // `above` is a copy, so what this object changes in it reaches its children but not its
  // siblings.
  void Visit(const SceneObject& object, Above above) {
    above.world = above.world * object.LocalMatrix();
    // Until a canvas is met, each object is seen through the camera of its own layer; below a
    // canvas the view is inherited.
    if (!above.canvas) above.view = ViewFor(object);
    constexpr float tiny = 0.3f;
    above.isTiny = above.isTiny || (above.canvas && std::abs(object.LocalScale().y) < tiny);

    const std::size_t firstItem = items.size(), firstMask = spriteMasks.size();
    const SortingGroup* group = nullptr;
    const ::Mask* mask = nullptr;
    // This loop comes before the one over the drawables, so that a canvas or canvas group counts
    // for those on the same object, whatever the order of its components.
    for (Component* component : object.Components()) {
      if (!component->IsActiveAndEnabled()) continue;
      if (const auto* canvas = dynamic_cast<const Canvas*>(component))
        Enter(*canvas, above);
      else if (const auto* canvasGroup = dynamic_cast<const CanvasGroup*>(component))
        Enter(*canvasGroup, above);
      else if (const auto* found = dynamic_cast<const SortingGroup*>(component))
        group = found;
      else if (const auto* found = dynamic_cast<const ::Mask*>(component))
        mask = found;
      else if (const auto* found = dynamic_cast<const SpriteMask*>(component))
        Add(*found, above);
    }
    // Children take the strongest grey of this object's drawables, while each drawable takes only
    // its own and what came from above.
    const float outerGrey = above.grey;
    for (Component* component : object.Components())
      if (auto* drawable = dynamic_cast<Drawable*>(component); drawable && drawable->IsActiveAndEnabled()) {
        above.grey = std::max(above.grey, drawable->grey);
        Add(*drawable, above, std::max(outerGrey, drawable->grey));
      }
    // Set after the object's own drawables were added, so the mask cuts its children and not
    // itself.
    if (mask && object.Rect()) above.mask = Make(*mask, above);

    for (const SceneObject* child : object.Children())
      if (child->IsActive() && !child->IsDoomed()) Visit(*child, above);

    if (!group) return;
    // The items from firstItem on are this object and all below it. They must be cut and sorted
    // before the next lines give them the group's place, which wipes out their own.
    CloseGroup(firstItem, firstMask);
    const std::uint64_t place = above.canvas ? above.place : Place(group->sortingLayer, group->sortingOrder);
    for (std::size_t i = firstItem; i < items.size(); ++i) items[i].place = place;
  }

  void Enter(const Canvas& canvas, Above& above) {
    if (canvas.CoversScreen()) above.view = screenView;
    // A canvas below another one stays in the outer place unless it overrides the sorting.
    if (!above.canvas || canvas.overrideSorting) above.place = Place(canvas.sortingLayer, canvas.sortingOrder);
    above.canvas = &canvas;
    above.takesTouches = canvas.takesTouches;
  }

  void Enter(const CanvasGroup& group, Above& above) {
    above.alpha *= group.alpha;
    above.takesTouches = above.takesTouches && group.blocksTouches;
  }

  void Add(Drawable& drawable, const Above& above, float grey) {
    const auto* graphic = dynamic_cast<const Graphic*>(&drawable);
    const bool takesTouches = graphic && graphic->takesTouches && above.takesTouches && above.canvas;
    const std::uint64_t place = above.canvas ? above.place : Place(drawable.sortingLayer, drawable.sortingOrder);
    items.push_back(
        {&drawable, above.view * above.world, above.alpha, grey, above.mask, takesTouches, above.isTiny, place});
  }

  const Mask* Make(const ::Mask& mask, const Above& above) {
    const auto* image = mask.byShape ? mask.object->Get<Image>() : nullptr;
    masks.push_back({above.view * above.world, mask.object->Rect()->LocalBox(), image ? image->sprite : nullptr, false,
                     above.mask});
    return &masks.back();
  }

  void Add(const SpriteMask& mask, const Above& above) {
    const Vector2 size = mask.sprite ? mask.sprite->size / Camera::canvasUnits : mask.size;
    // The pivot is a share of the size: 4 by 2 with a pivot in the middle gives a box from (-2,
    // -1) to (2, 1).
    const Vector2 low = -(size * (mask.sprite ? mask.sprite->pivot : Vector2{0.5f, 0.5f}));
    masks.push_back({above.view * above.world, {low, low + size}, mask.sprite});
    spriteMasks.push_back({&mask, &masks.back()});
  }

  // Sorts what lies in a group, and lets the group's sprite masks cut it.
  void CloseGroup(std::size_t firstItem, std::size_t firstMask) {
    for (std::size_t i = firstItem; i < items.size(); ++i)
      if (const auto* sprite = dynamic_cast<const SpriteRenderer*>(items[i].drawable))
        if (sprite->masking != SpriteRenderer::Masking::None) Cut(items[i], *sprite, firstMask);
    // Masks of a closed group are forgotten here, so they cut nothing outside of it. Their shapes
    // stay in `masks`.
    spriteMasks.resize(firstMask);
    std::stable_sort(items.begin() + static_cast<std::ptrdiff_t>(firstItem), items.end(),
                     [](const Item& a, const Item& b) { return a.place < b.place; });
  }

  void Cut(Item& item, const SpriteRenderer& sprite, std::size_t firstMask) {
    const bool hidesInside = sprite.masking == SpriteRenderer::Masking::OutsideMask;
    const auto reaches = [&](const CuttingMask& cutting) {
      return item.place >= Place(cutting.mask->sortingLayer, cutting.mask->lowestOrder) &&
             item.place <= Place(cutting.mask->sortingLayer, cutting.mask->highestOrder);
    };
    // The first sprite mask in the group whose range of layer and order holds the item's place is
    // the one that cuts it.
    const auto found =
        std::find_if(spriteMasks.begin() + static_cast<std::ptrdiff_t>(firstMask), spriteMasks.end(), reaches);
    // A sprite that shows outside of masks stays whole when none reaches it.
    if (found == spriteMasks.end() && sprite.masking != SpriteRenderer::Masking::InsideMask) return;
    // Without a mask nothing is inside of one.
    Mask mask = found == spriteMasks.end() ? Mask{} : *found->shape;
    mask.hidesInside = hidesInside;
    // The shape was copied because each sprite needs its own side and its own link to the mask
    // that already held it.
    mask.outer = item.mask;
    masks.push_back(mask);
    item.mask = &masks.back();
  }

  const Matrix& ViewFor(const SceneObject& object) {
    for (const auto& [layer, view] : views)
      if (layer == object.layer) return view;
    return views.emplace_back(object.layer, ViewOf(Camera::For(object))).second;
  }

  std::vector<Item>& items;
  std::deque<Mask>& masks;
  std::vector<CuttingMask> spriteMasks;
  // One view for each layer met so far, so the camera is looked up once per layer.
  std::deque<std::pair<std::string, Matrix>> views;
};

DrawOrder::DrawOrder() { Gatherer(*this).Run(); }

bool DrawOrder::Covers(const Item& item, Vector2 point) {
  const Matrix& way = item.toScreen;
  if (way.a * way.d == way.b * way.c) return false;  // it has shrunk to nothing
  if (!item.drawable->Bounds().Contains(item.toScreen.Inverse() * point)) return false;
  // Every mask in the chain must let the point through. Only the boxes are asked, not the shapes
  // of their sprites.
  for (const Mask* mask = item.mask; mask; mask = mask->outer)
    if (mask->box.Contains(mask->toScreen.Inverse() * point) == mask->hidesInside) return false;
  return true;
}
