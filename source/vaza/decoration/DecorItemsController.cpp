/*
 * Draws one category of furniture as pictures below its object, in layers for outline, shadow and
 * piece. SetData chooses the look and UpdateView draws it; when the table has no row for that
 * look, ShowLine may draw an outline instead. Show serves all layers through one table and reuses
 * the pictures. The animations run on these same pictures, so Show stops them before it sets a new
 * look. A touch is passed up to the DecorController above.
 */
#include "vaza/decoration/DecorItemsController.h"

#include <algorithm>
#include <cmath>

#include "engine/BoxCollider.h"
#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<DecorItemsController>;

// What lies over what, from the back.
struct DecorItemsController::Layer {
  const char* name;
  // Pointers to members, so that Show can pick the pictures, places and names of a layer without a
  // case for each.
  Pictures DecorItemsController::* pictures;
  std::vector<std::string> DecorDataRow::* places;
  std::string (DecorDataRow::*sprite)(int) const;
  bool takesTouches;
};
// Indexed by the enum below: the order of the entries must stay that of Line, Shadow, Piece.
const DecorItemsController::Layer DecorItemsController::layers[] = {
    {"line", &DecorItemsController::lineSpriteRenderers, &DecorDataRow::LinePosition, &DecorDataRow::LineSprite, true},
    {"shadow", &DecorItemsController::shadowSpriteRenderers, &DecorDataRow::ShadowPosition, &DecorDataRow::ShadowSprite,
     false},
    {"piece", &DecorItemsController::decorSpriteRenderers, &DecorDataRow::Position, &DecorDataRow::PieceSprite, true},
};

namespace {

// LayerCount is also the step between two sorting orders, which leaves room for each layer within
// one order.
enum { Line, Shadow, Piece, LayerCount };

}  // namespace

void DecorItemsController::Describe(Fields& f) {
  f("category", category)("variant", variant)("lineSpriteRenderers", lineSpriteRenderers);
  f("shadowSpriteRenderers", shadowSpriteRenderers)("decorSpriteRenderers", decorSpriteRenderers);
}

void DecorItemsController::OnClick(const PointerEvent&) {
  object->GetAbove<DecorController>()->OnDecorItemTouch(category);
}

const Sprite* DecorItemsController::GetDecorSprite(std::string_view name) {
  // The home screen's atlas comes first; without a home screen, or for a name it lacks, the
  // general lookup decides.
  if (const auto* home = DecorSceneController::Find())
    if (const auto found = home->decorSceneAtlas.find(name); found != home->decorSceneAtlas.end()) return found->second;
  return Sprite::Find(name);
}

void DecorItemsController::SetData(int newCategory, int newVariant) {
  category = newCategory;
  variant = newVariant;
}

// Null when no row has this variant, as for a piece that is hidden or not yet bought. It is looked
// up anew each time, because the rows may be replaced.
const DecorDataRow* DecorItemsController::Look() const {
  return DecorData::Instance().Find(CurrentRoom(), category, variant);
}

// --- Pictures

void DecorItemsController::UpdateView() {
  HideLine();
  if (const DecorDataRow* row = Look()) {
    Show(*row, Shadow);
    Show(*row, Piece);
  } else {
    ShowLine();
  }
}

// They are made once and serve every later look.
void DecorItemsController::Show(const DecorDataRow& row, int layer) {
  const Layer& its = layers[layer];
  Pictures& pictures = this->*its.pictures;
  const std::vector<std::string>& places = row.*its.places;
  // The list only grows. If a look has three places and the next has two, the third picture is
  // switched off below and waits for a later look.
  while (pictures.size() < places.size())
    pictures.push_back(AddPicture(row.Prefix() + "_" + its.name + "_" + std::to_string(pictures.size())));
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    SpriteRenderer& picture = *pictures[i];
    picture.object->SetActive(i < places.size());
    if (i >= places.size()) continue;
    // UpdateView may call HideLine and then ShowLine at once; the fade just begun must not go on
    // to switch off an outline that is wanted again. It also ends a fall or bounce of the former
    // look.
    Tweens::Kill(picture.object);
    picture.object->SetLocalScale(1);  // it may just have given way
    picture.color = {};
    picture.sprite = GetDecorSprite((row.*its.sprite)(static_cast<int>(i)));
    // With order 4 the outline gets 12, the shadow 13 and the piece 14, all below order 5, which
    // starts at 15. A picture without an order of its own counts as 0.
    picture.sortingOrder = (i < row.SortingOrder.size() ? row.SortingOrder[i] : 0) * LayerCount + layer;
    picture.object->SetLocalPosition(Utilities::ToVector2(places[i]));
    if (!its.takesTouches) continue;
    // Reused pictures keep their collider, so its size and shape are set again for each new
    // sprite.
    auto* area = picture.object->GetOrAdd<BoxCollider>();
    area->size = picture.Bounds().Size();
    area->shape = picture.sprite;
  }
}

SpriteRenderer* DecorItemsController::AddPicture(const std::string& name) {
  return SceneObject::Make(name, object)->Add<SpriteRenderer>();
}

void DecorItemsController::HideDecors() {
  // Forgets the look as well, so that Look does not go on reporting a piece that is no longer
  // shown. All children are switched off, not just the pictures listed here.
  variant = -1;
  for (SceneObject* picture : object->Children()) picture->SetActive(false);
}

void DecorItemsController::ShowLine() {
  const DecorManager& rules = FurnitureRules();
  // An outline marks a gap that can be filled now: no look is shown, the category has no default,
  // nothing in it is owned, and it is unlocked.
  const bool isWanted = !Look() && !rules.IsDecorHasDefault(CurrentRoom(), category) &&
                        !rules.IsOwned(CurrentRoom(), category) && rules.IsCategoryUnlocked(CurrentRoom(), category);
  // No look is chosen yet, so the outline's places come from the category's first row.
  if (isWanted) Show(*DecorData::Instance().First(CurrentRoom(), category), Line);
}

void DecorItemsController::HideLine() {
  // Stays active while it fades, and is switched off only at the end.
  for (SpriteRenderer* line : lineSpriteRenderers)
    TweenAlpha(line->object, 0, 0.1f).OnDone(this, [line = Ref(line)] { line->object->SetActive(false); });
}

// --- Motion

void DecorItemsController::Fade(float from, float to, float seconds, Ease ease) {
  for (const Pictures* pictures : {&decorSpriteRenderers, &shadowSpriteRenderers})
    for (SpriteRenderer* picture : *pictures) {
      // An earlier tween would go on changing the picture against the new fade. This also stops
      // motion, so a caller must start any movement after Fade.
      Tweens::Kill(picture->object);
      picture->color = {1, 1, 1, from};
      TweenAlpha(picture->object, to, seconds).Ease(ease);
    }
}

// It drops out of the air, and is there before it lands.
void DecorItemsController::TweenFadeAnimation() {
  // Must come before Land: Fade kills the tweens of each picture and would stop the fall.
  Fade(0, 1, 1.2f, Ease::OutExpo);
  for (SpriteRenderer* picture : decorSpriteRenderers) Land(*picture);
}

// It gives way on its feet and swings back.
void DecorItemsController::Land(SpriteRenderer& picture) {
  constexpr float height = 1.1f, duration = 0.9f, squash = 0.14f;
  const float half = picture.Bounds().Size().y / 2;
  // The tween runs linearly, as the curve is worked out from the time itself. Until timeToLand the
  // square makes the fall speed up: halfway through that time the piece is still 0.825 of its 1.1
  // above its place.
  Tweens::Make(picture.object, duration,
               [object = picture.object, place = picture.object->LocalPosition(), half](float part) {
                 const float time = part * duration, landed = time - timeToLand,
                             fallen = std::min(time / timeToLand, 1.f);
                 // A swing that dies away after landing. It peaks about 0.06 seconds later at
                 // roughly 0.086, which makes the piece some 9 percent shorter and 4 percent
                 // wider.
                 const float swing = landed < 0 ? 0 : squash * std::exp(-7 * landed) * std::sin(20 * landed);
                 object->SetLocalScale({1 + swing / 2, 1 - swing});
                 // Scaling works around the picture's middle, so it is lowered by what its lower
                 // half loses. With half = 1 and a swing of 0.08 the middle sinks 0.08 and the
                 // feet stay at -1.
                 object->SetLocalPosition(place + Vector2{0, height * (1 - fallen * fallen) - half * swing});
               })
      .Ease(Ease::Linear);
}

// Raises the pictures by three whole sorting orders, so a piece at 14 goes to 23, and makes them
// invisible until a fade brings them in. Each call adds the step again; the next Show sets the
// order afresh.
void DecorItemsController::PutInFront() {
  constexpr int higher = 3 * LayerCount;
  for (const Pictures* pictures : {&decorSpriteRenderers, &shadowSpriteRenderers})
    for (SpriteRenderer* picture : *pictures) {
      picture->color.a = 0;
      picture->sortingOrder += higher;
    }
}

void DecorItemsController::TweenScaleAnimation() {
  for (SpriteRenderer* picture : decorSpriteRenderers) {
    // Ends a bounce still under way, so that a quick change of looks starts again from 0.9 of the
    // height.
    Tweens::Kill(picture->object);
    picture->object->SetLocalScale({1, 0.9f});
    TweenScale(picture->object, 1, 0.5f).Ease(Ease::OutBounce);
  }
}

// --- Questions

Vector2 DecorItemsController::GetSpritePosition() const {
  // Without pictures, the object's own position stands in; with several, the first speaks for the
  // whole piece.
  return decorSpriteRenderers.empty() ? object->Position() : decorSpriteRenderers.front()->object->Position();
}

Vector2 DecorItemsController::Feet() const {
  const Vector2 place = GetSpritePosition();
  if (decorSpriteRenderers.empty()) return place;
  // The lower edge counts from the picture's place: a place at 0.5 with an edge at -2 gives feet
  // at -1.5.
  return {place.x, place.y + decorSpriteRenderers.front()->Bounds().min.y};
}

int DecorItemsController::OrderWithin() const {
  // One above the first picture, so that the fire, which takes this order, is drawn over the
  // fireplace: 15 for a piece at 14.
  return decorSpriteRenderers.empty() ? 0 : decorSpriteRenderers.front()->sortingOrder + 1;
}

Box DecorItemsController::OnScreen() const {
  return decorSpriteRenderers.empty() ? Box{} : Camera::OnScreen(*decorSpriteRenderers.front()->object);
}

bool DecorItemsController::IsWallOrFloor() const {
  // Asks the category's first row rather than Look, so the answer holds even while no look is
  // chosen.
  const DecorDataRow* row = DecorData::Instance().First(CurrentRoom(), category);
  return row && row->IsWallOrFloor();
}
