/*
 * A bomb that sends rays out from its slot after its own animation. Explode only hits the slot;
 * the blast itself is in Destroying, which counts the bomb, starts sound and clip, waits for the
 * animation and then runs the rays.
 */
#include "board/CrossGrayBomb.h"

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SortingGroup.h"
#include "engine/SpriteMask.h"
#include "engine/SpriteRenderer.h"
#include "session/GameStatus.h"
#include "session/MatchClickRule.h"

static const Registered<CrossGrayBomb> registered;

void CrossGrayBomb::Describe(Fields& f) {
  IChip::Describe(f);
  BlastLines::Describe(f);
  f("randomizeChip", randomizeChip)("additionalObjects", additionalObjects)("animating", animating);
}

void CrossGrayBomb::OnCreate() { alternativeBomb = randomizeChip; }
void CrossGrayBomb::OnFirstFrame() {}
void CrossGrayBomb::OnCreateDestroyingEffect(IEffect*) {}
void CrossGrayBomb::OnLand() { SetSorting(); }
void CrossGrayBomb::SetSorting() { ISlotContent::SetSorting(); }

void CrossGrayBomb::Explode() { slot->HitAndScore(); }

Routine<> CrossGrayBomb::Destroying() {
  Blast::CountBomb();
  for (SceneObject* additional : additionalObjects) additional->SetActive(false);
  if (sound) sound->Play("Destroying");
  if (animator) animator->Play("Destroying");
  // The flag is only read here, so the rays wait until it is cleared from outside.
  co_await Until([this] { return !animating; });
  co_await RunRays(slot->position, *this, 1, 3, 13, Blast(Blast::Floors::OnRay));
}

// A null rule fails the cast too and counts as incompatible.
bool CrossGrayBomb::IsCompatibleWith(const LevelRule* rule) const {
  return dynamic_cast<const MatchClickRule*>(rule) != nullptr;
}
