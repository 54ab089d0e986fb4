/*
 * Shows one owned piece in the room and turns touches into moves. Init comes first: it ties the id
 * to the saved record, the catalogue row and the sprites that the other methods work with. A drag
 * moves the object directly, and letting go makes ConstrainColliders work out a resting place and
 * slide there. WriteTo copies the present state into a record and UpdateFromPlayerData restores
 * the saved one, so changes that were not written can be dropped.
 */
#include "freedecor/FreeDecorItemsController.h"

#include <algorithm>
#include <cmath>

#include "engine/BoxCollider.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/SpriteRenderer.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/Snapping.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"

template struct Registered<FreeDecorItemsController>;

void FreeDecorItemsController::Describe(Fields& f) {
  f("decorSpriteRenderer", decorSpriteRenderer)("decorReflectionSpriteRenderer", decorReflectionSpriteRenderer);
  f("edge", edge);
}

// --- What it shows

void FreeDecorItemsController::Init(FreeDecorSceneController& editor, const std::string& id) {
  freeDecorSceneController = &editor;
  uniqueId = id;
  const FreeDecorSaveData* record = FreeDecorData::FindOwned(id);
  const FreeDecorData& catalogue = *FreeDecorData::Instance();
  const std::string key = Utilities::Split(id, "_")[0];
  // The id "3-2_0" leads to the row "3-2". A piece that the player doesn't own gets no row, even
  // if the catalogue has one.
  decorData = record ? catalogue.Find(key) : nullptr;
  if (!decorData) return Log::Error("[FreeDecorItemsController] Free Decor Save Data or Decor Data null!!!");
  object->name = decorData->DecorName;
  decorSpriteRenderer->sprite = catalogue.Picture(key + "_image");
  decorReflectionSpriteRenderer->sprite = catalogue.Picture(key + "_reflection");
  decorReflectionSpriteRenderer->object->SetLocalPosition(Utilities::ToVector2(decorData->ReflectionPosition));
  edge->sprite = catalogue.Picture(key + "_edge");
  AdditionalProperties();
  if (!IsShown()) return Log::Warning("[FreeDecorItemsController] There is no picture of " + key);
  // The touch area takes size and shape from the sprite, so it can only be set once there is a
  // picture.
  auto* area = decorSpriteRenderer->object->Get<BoxCollider>();
  area->size = decorSpriteRenderer->Bounds().Size();
  area->shape = decorSpriteRenderer->sprite;
  UpdateFromPlayerData();
}

bool FreeDecorItemsController::IsShown() const { return decorData && decorSpriteRenderer->sprite; }

// "sprite_alpha:0.5" lets the room shine through.
void FreeDecorItemsController::AdditionalProperties() {
  for (const std::string& text : decorData->Additional) {
    const std::vector<std::string> pair = Utilities::Split(text, ":");
    double alpha = 1;
    if (pair.size() == 2 && Utilities::ToLower(pair[0]) == "sprite_alpha" && types::ReadNumber(pair[1], alpha))
      decorSpriteRenderer->color.a = static_cast<float>(alpha);
  }
}

void FreeDecorItemsController::UpdateFromPlayerData() {
  const FreeDecorSaveData* record = FreeDecorData::FindOwned(uniqueId);
  if (!record || !IsShown()) return;
  // A slide still running would pull the piece away from its saved place.
  Tweens::Kill(object);
  object->SetPosition(Utilities::ToVector2(record->position));
  object->SetLocalScale(Utilities::ToVector2(record->scale));
  SetLayer(record->sortingOder);
}

void FreeDecorItemsController::WriteTo(FreeDecorSaveData& record) const {
  // It may still slide there.
  const Vector2 place = Tweens::IsRunning(object) ? rest : object->Position(), scale = object->LocalScale();
  // Places are kept to thousandths: 1.23456 becomes 1.235.
  const auto rounded = [](float value) { return std::nearbyint(value * 1000) / 1000; };
  record.position = Utilities::Vector2ToString({rounded(place.x), rounded(place.y)});
  record.scale = Utilities::Vector2ToString(scale);
  // The side is held by the sign of the horizontal scale; flip only repeats it.
  record.flip = scale.x < 0;
  record.sortingOder = layer;
}

void FreeDecorItemsController::SetLayer(int newLayer) {
  layer = newLayer;
  // Each layer takes three orders, so that pieces never interleave: layer 2 puts the reflection at
  // 6, the edge at 7 and the picture at 8.
  int order = layer * 3;
  for (SpriteRenderer* picture : {decorReflectionSpriteRenderer.Get(), edge.Get(), decorSpriteRenderer.Get()})
    picture->sortingOrder = order++;
}

// --- Touches

bool FreeDecorItemsController::CanBeTouched() const {
  const Core& core = *Core::Instance();
  return !core.BlockInput() && !core.isLoadingScene && freeDecorSceneController->CanEdit();
}

void FreeDecorItemsController::OnPointerDown(const PointerEvent& event) {
  if (!CanBeTouched()) return;
  // The finger takes hold of the piece where it is now, even in the middle of a slide. With its
  // middle at (5, 2) and the finger at (4, 2), the grip is (1, 0) and stays so during the drag.
  Tweens::Kill(object);
  grip = object->Position() - event.worldPosition;
  SelectItem();
}

void FreeDecorItemsController::OnDragBegin(const PointerEvent&) {
  if (CanBeTouched()) freeDecorSceneController->ShowArea(*this, true);
}

void FreeDecorItemsController::OnDrag(const PointerEvent& event) {
  if (CanBeTouched() && freeDecorSceneController->DecorItemSelected() == this)
    object->SetPosition(event.worldPosition + grip);
}

// There is no check for CanBeTouched: the area must disappear even if editing was blocked during
// the drag.
void FreeDecorItemsController::OnDragEnd(const PointerEvent&) { freeDecorSceneController->ShowArea(*this, false); }

void FreeDecorItemsController::OnPointerUp(const PointerEvent&) { ConstrainColliders(); }

Box FreeDecorItemsController::Bounds() const {
  const Vector2 scale = object->LocalScale();
  // A flipped piece has a negative horizontal scale, which would make its width negative.
  return Box::Around(object->Position(),
                     decorSpriteRenderer->Bounds().Size() * Vector2{std::abs(scale.x), std::abs(scale.y)});
}

void FreeDecorItemsController::ConstrainColliders(Callback<> onComplete) {
  if (!IsShown()) return onComplete();
  // The place is worked out in rest, step by step, while the object stays put. Each step starts
  // from the result of the one before, so the tool row has the last word, after the corner buttons
  // and the areas.
  rest = object->Position();
  // Areas and directions belong together by index; whatever has no partner is left out.
  const std::size_t rules = std::min(decorData->Colliders.size(), decorData->ColliderDirection.size());
  for (std::size_t i = 0; i < rules; ++i) {
    const Box* area = freeDecorSceneController->FindArea(decorData->Colliders[i]);
    if (area) rest = Snapping::Settle(decorData->ColliderDirection[i], *area, Box::Around(rest, Bounds().Size()));
  }
  for (const Box& button : freeDecorSceneController->CornerButtons())
    rest = Snapping::Clear(button, Box::Around(rest, Bounds().Size()));
  rest = Snapping::LookOut(freeDecorSceneController->ToolRow(), Box::Around(rest, Bounds().Size()));
  // Already in place: no slide, but the caller is still answered.
  if (rest == object->Position()) return onComplete();
  constexpr float seconds = 0.08f;
  TweenWorldPosition(object, rest, seconds).Ease(Ease::OutSine).OnDone(std::move(onComplete));
}

// --- Being chosen

void FreeDecorItemsController::SelectItem() {
  // Touching the chosen piece again must not repeat sound and bounce.
  if (freeDecorSceneController->DecorItemSelected() == this) return;
  freeDecorSceneController->SelectDecorItem(this);
  AudioManager::PlayEffect("choose_decor");
  TweenScaleAnimation();
}

void FreeDecorItemsController::ShowSelected(bool isSelected) { edge->object->SetActive(isSelected); }

// It gives way, as if it were picked up.
void FreeDecorItemsController::TweenScaleAnimation() {
  for (SpriteRenderer* picture : {decorSpriteRenderer.Get(), edge.Get()}) {
    // Quick touches would otherwise leave two bounces working on the same picture.
    Tweens::Kill(picture->object);
    picture->object->SetLocalScale({1, 0.9f});
    TweenScale(picture->object, 1, 0.5f).Ease(Ease::OutBounce);
  }
}

// --- Size and side

float FreeDecorItemsController::Scale() const { return std::abs(object->LocalScale().x); }

void FreeDecorItemsController::SetScale(float scale) {
  scale = std::clamp(scale, MIN_SCALE, MAX_SCALE);
  const float feet = Bounds().min.y;
  // The new size keeps the side that the piece faces.
  object->SetLocalScale({std::copysign(scale, object->LocalScale().x), scale});
  // Scaling works from the middle, so the piece is moved by as much as its lower edge shifted.
  // With a height of 2 and the middle at 0, going from 1 to 1.2 takes the feet from -1 to -1.2,
  // and the piece goes up by 0.2.
  object->SetPosition(object->Position() + Vector2{0, feet - Bounds().min.y});
}

void FreeDecorItemsController::FlipHorizontal() { object->SetLocalScale(object->LocalScale() * Vector2{-1, 1}); }
