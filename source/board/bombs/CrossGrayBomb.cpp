/*
 * Runs a rocket without a colour from its idle clip to its blast, and keeps its layers in order
 * within the cell. SetSorting runs at setup and after each landing, since the orders depend on the
 * slot. Destroying hides the extra objects, waits for the clip to clear the flag and then sends
 * the rays.
 */
#include "board/bombs/CrossGrayBomb.h"

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SortingGroup.h"
#include "engine/SpriteMask.h"
#include "engine/SpriteRenderer.h"
#include "session/rules/MatchClickRule.h"

template struct Registered<CrossGrayBomb>;

void CrossGrayBomb::Describe(Fields& f) {
  IChip::Describe(f);
  BlastLines::Describe(f);
  f("randomizeChip", randomizeChip)("startSorting", startSorting)("maskSpriteAnim", maskSpriteAnim);
  f("lowSorting", lowSorting)("midAnimSortingGroup", midAnimSortingGroup)("topSorting", topSorting);
  f("additionalObjects", additionalObjects)("animating", animating);
}

// NodeBomb reads alternativeBomb when it mixes, to choose between the two forms for each target.
void CrossGrayBomb::OnCreate() { alternativeBomb = randomizeChip; }
void CrossGrayBomb::OnFirstFrame() { StartRoutine(SetIdleAnim()); }
void CrossGrayBomb::OnCreateDestroyingEffect(IEffect* effect) { ShowRays(*effect); }

Routine<> CrossGrayBomb::SetIdleAnim() {
  // Without an animator the wait ends at once and nothing is played.
  co_await While([this] { return animator && animator->IsPlaying("Awake"); });
  if (animator) animator->Play("Idle");
}

void CrossGrayBomb::OnLand() {
  if (animator) animator->Play("Idle");
  SetSorting();
}

void CrossGrayBomb::SetSorting() {
  ISlotContent::SetSorting();
  // The mask's range ends one below the next cell's first order, so it spans just ordersOfCell
  // orders.
  if (maskSpriteAnim) maskSpriteAnim->SetOrders(slot->SortingOrder(), slot->SortingOrder() + Slot::ordersOfCell - 1);
  // With a start of 20 the low sprite gets 21, the middle group 22 and the top sprites 23.
  const int start = startSorting ? startSorting->sortingOrder : slot->SortingOrder();
  if (lowSorting) lowSorting->sortingOrder = start + 1;
  if (midAnimSortingGroup) midAnimSortingGroup->sortingOrder = start + 2;
  for (SpriteRenderer* top : topSorting) top->sortingOrder = start + 3;
}

void CrossGrayBomb::Explode() { slot->HitAndScore(); }

Routine<> CrossGrayBomb::Destroying() {
  Blast::CountBomb();
  for (SceneObject* additional : additionalObjects) additional->SetActive(false);
  PlayCue("Destroying");
  co_await Until([this] { return !animating; });
  co_await RunRays(slot->position, *this, 1, 3, 13, Blast(Blast::Floors::OnRay));
}

bool CrossGrayBomb::IsCompatibleWith(const LevelRule* rule) const {
  // A null rule gives false too, as the cast of null is null.
  return dynamic_cast<const MatchClickRule*>(rule) != nullptr;
}
