/*
 * Moves a chip towards the middle of its slot, which is local position zero, and runs its landing,
 * jolts and glow. Each frame ChipPhysics calls FallInTurn, which lets the chips below go first and
 * then calls Fall; that splits the frame into short steps for MoveOn. The slot decides through
 * GravityReaction whether the chip goes on, and Land resets the state of the fall. A second
 * routine lets bombs glow beside other bombs.
 */
#include "board/IChip.h"

#include <algorithm>
#include <cmath>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/SpriteHelper.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Tween.h"

void IChip::Describe(Fields& f) {
  ISlotContent::Describe(f);
  f("chipGlow", chipGlow);
}

void IChip::Initialize() {
  ISlotContent::Initialize();
  StartRoutine(ChipPhysics());
  StartRoutine(CheckNearbyConditions());
}

// --- Falling

Routine<> IChip::ChipPhysics() {
  co_await EndOfFrame();
  if (slot) CheckSlotRendererBlocker(slot);
  for (;;) {
    co_await NextFrame();
    FallInTurn();
    // A chip that lost its slot is killed, unless its destruction is still running.
    if (!destroying && !slot) break;
  }
  Kill();
}

void IChip::FallInTurn() {
  const bool isPlaying = SessionInfo::current && SessionInfo::current->isPlaying;
  // A chip that is already falling may finish after play has stopped. The time stamp allows one
  // turn per frame, however many chips above ask for it.
  if (!slot || destroying || !(falling || isPlaying) || lastTurn == Clock::Time()) return;
  lastTurn = Clock::Time();
  // Those below move first, so that their slots can be free when this one asks to go on.
  for (const auto& [side, target] : slot->falling)
    if (target && target->chip && target->chip != this) target->chip->FallInTurn();
  Fall(Clock::FrameTime());
  if (slot) CheckSlotRendererBlocker(slot);
}

void IChip::Fall(float seconds) {
  // The reaction can change or clear the slot, hence the check after it.
  if (!falling) slot->GravityReaction();
  if (!slot) return;
  if (object->LocalPosition() == Vector2()) {
    if (falling) Land();  // something else brought it there
    return;
  }
  falling = true;

  // With long steps a chip could jump over the middle of its slot again and again.
  constexpr float longestStep = 1 / 120.f;
  // A frame of 1/60 second gives 2 steps, one of 1/50 gives 3. The 0.01 keeps a rounding error
  // from adding a step.
  const int steps = std::max(1, static_cast<int>(std::ceil(seconds / longestStep - 0.01f)));
  for (int i = 0; i < steps && falling && slot; ++i) MoveOn(seconds / static_cast<float>(steps));
}

void IChip::MoveOn(float seconds) {
  const Project& project = *Project::main;
  if (!landing) {
    if (velocity == 0) velocity = project.chip_start_velosity;
    // The test below compares a squared distance with the time of the step: at 1/120 second, near
    // means within about 0.09 units.
    velocity = std::min(velocity + project.chip_acceleration * seconds, project.chip_max_velocity);
    // Close to the middle it goes on to the next slot without a stop, or lands.
    if (object->LocalPosition().SquaredLength() < seconds) landing = !slot->GravityReaction();
    if (!slot) return;
  }

  const Vector2 place = object->LocalPosition();
  if (landing) {
    object->SetLocalPosition(MoveTowards(place, {}, velocity * seconds));
    if (object->LocalPosition() == Vector2()) Land();
    return;
  }
  // Straight or slanted from afar, and right to the middle when it is near.
  const auto heading = [](float way) { return std::abs(way) > 0.1f ? -std::copysign(1.f, way) : -way; };
  // A chip at (1, 1) moves diagonally; at (0.02, 1) it goes almost straight down and corrects the
  // small offset on the way.
  object->SetLocalPosition(place + Vector2{heading(place.x), heading(place.y)}.Normalized() * velocity * seconds);
}

void IChip::Land() {
  falling = false;
  landing = false;
  velocity = 0;
  // The flag is cleared as it is read, so OnLand runs once for each time it was set.
  if (std::exchange(toLand, false)) OnLand();
}

void IChip::OnLand() {
  if (animator) animator->Play("Landing");
  if (sound && IsActiveContent()) sound->Play("Landing");
}

void IChip::CheckSlotRendererBlocker(Slot* over) {
  const auto isCovered = [](const Slot* part) { return part && part->block; };
  if (over->block && over->block->As<ISlotRendererBlocker>()) {
    // A chip that covers several slots is hidden only when a block lies on each of them; a place
    // without a slot counts as uncovered.
    bool hidden = true;
    if (auto* multiSlot = As<IMultiSlot>())
      for (const Slot* part : multiSlot->GetFilledSlot()) hidden &= isCovered(part);
    object->SetLocalScale(hidden ? 0.f : 1.f);
  } else if (object->LocalScale() == Vector2()) {
    object->SetLocalScale(1);
  }
}

void IChip::ParentRemove() {
  if (slot) slot->SetChip(nullptr);
}

// --- Blasts

void IChip::Explode(Vector2 center, float radius, float force) {
  for (const Slot* slot : *Slot::allActive) {
    if (slot->block || !slot->chip) continue;
    const Vector2 way = slot->chip->object->Position() - center;
    // The push fades with the square of this share, but also grows with the distance: with radius
    // 4 and distance 2 it is 2 * 0.25 = 0.5 times the force and the multiplier.
    const float share = 1 - way.Length() / radius;
    if (share > 0) slot->chip->AddImpuls(way * force * Project::main->explosion_multiplier * share * share);
  }
}

// Only its picture gives way, so that falling never depends on it.
void IChip::AddImpuls(Vector2 push) {
  constexpr float strongest = 2.5f, seconds = 0.3f, squash = 0.12f;
  // Pushes during a running jolt are ignored, so scales don't add up.
  if (Clock::Time() < joltEnd) return;
  const SpriteHelper* picture = object->GetBelow<SpriteHelper>();
  // A picture on the chip's own object is left out, because that object's scale is used for hiding
  // the chip.
  if (!picture || picture->object == object) return;
  joltEnd = Clock::Time() + seconds;
  const float strength = std::min(push.Length() / strongest, 1.f) * squash;
  const bool isUpright = std::abs(push.y) > std::abs(push.x);
  // An upright push of 1.25 has half strength, 0.06: the picture gets 6% wider and 6% flatter.
  const Vector2 share{isUpright ? strength : -strength, isUpright ? -strength : strength};
  PunchScale(picture->object, picture->object->LocalScale() * share, seconds);
}

// --- Cues

void IChip::Flashing() {
  PlayCue("Flashing");
  Project::onSwapSuccess.Add(this, &IChip::StopFlashing);
}

void IChip::StopFlashing() {
  // The clip ends with its round instead of being cut off.
  if (animator) animator->Complete("Flashing");
  Project::onSwapSuccess.Remove(this, &IChip::StopFlashing);
}

Routine<> IChip::CheckNearbyConditions() {
  if (!As<IBomb>()) co_return;
  do {
    co_await NextFrame();
    if (TouchesBomb())
      ShowChipGlow();
    else
      HideChipGlow();
  } while (SessionInfo::current->Mode() != PlayingMode::Bonus);
}

bool IChip::TouchesBomb() const {
  if (!slot || falling) return false;
  return std::any_of(Utils::straightSides.begin(), Utils::straightSides.end(), [this](Side side) {
    const Slot* near = (*slot)[side];
    ISlotContent* content = near && near->isActiveSlot && near->chip ? near->GetCurrentContent() : nullptr;
    return content && content->As<IBomb>();
  });
}

void IChip::ShowChipGlow() {
  // Returning when the glow is already on also keeps the subscription below from being added
  // twice.
  if (!chipGlow || chipGlow->IsActive() || glowDisabled || SessionInfo::current->Mode() == PlayingMode::Bonus) return;
  chipGlow->SetActive(true);
  // A successful swap hides the glow at once; the check of a later frame may show it again.
  Project::onSwapSuccess.Add(this, &IChip::HideChipGlow);
}

void IChip::HideChipGlow() {
  if (!chipGlow || !chipGlow->IsActive()) return;
  chipGlow->SetActive(false);
  Project::onSwapSuccess.Remove(this, &IChip::HideChipGlow);
}
