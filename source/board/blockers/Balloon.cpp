/*
 * Lets a balloon change places with the chip above it after a move that left the number of chips
 * below it unchanged. Settle takes the first count, AfterMove compares and starts Rise, and Rise
 * checks both slots again before Pass animates the two chips and swaps them. prevCount carries the
 * comparison from one move to the next, and swaping keeps a second rise from starting during the
 * first.
 */
#include "board/blockers/Balloon.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "board/SpriteHelper.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "shell/AudioAssistant.h"

template struct Registered<Balloon>;
static const ReactionKind<BalloonReaction> balloonKind;

void Balloon::OnFirstFrame() { StartRoutine(Settle()); }

// The first chips are still falling.
Routine<> Balloon::Settle() {
  co_await Seconds(0.5f);
  prevCount = CountBelow(*slot);
}

int Balloon::CountBelow(const Slot& from) const {
  // Looks at the active slots of the same column with a smaller y. Chips that are being destroyed
  // are left out, as they are about to go.
  return static_cast<int>(std::count_if(Slot::allActive->begin(), Slot::allActive->end(), [&from](const Slot* below) {
    return below->x() == from.x() && below->y() < from.y() && below->chip && !below->chip->destroying;
  }));
}

void Balloon::AfterMove() {
  const int count = CountBelow(*slot);
  Slot* above = Slot::allActive->At({slot->x(), slot->y() + 1});
  // With 3 chips below before and 2 now, the new count is only stored and the balloon stays. With
  // 3 and 3 it rises, unless it is in the top row, where there is no slot above.
  if (count != prevCount)
    prevCount = count;
  else if (above)
    StartRoutine(Rise(slot, above));
}

bool Balloon::CanChangePlaces(const Slot& from, const Slot& to) {
  ISlotContent* own = from.GetCurrentContent();
  ISlotContent* other = to.GetCurrentContent();
  // The current content of both slots must be a chip, and a slot without gravity isn't entered.
  if (!own || !other || !own->As<IChip>() || !other->As<IChip>() || !to.gravity) return false;
  return !other->As<IAntiGravity>() && !other->As<IMultiSlot>() && !other->As<IUnited>() && !other->As<IBomb>() &&
         !other->As<Balloon>();
}

// The board falls meanwhile: both chips are looked at again before they change places.
Routine<> Balloon::Rise(Ref<Slot> from, Ref<Slot> to) {
  co_await EndOfFrame();
  Ref<Slot> now = from;
  if (!swaping && SessionInfo::current->isPlaying && from->isActiveSlot && to->isActiveSlot &&
      CanChangePlaces(*from, *to)) {
    now = to;
    if (Slot::IsInteractive(from) && Slot::IsInteractive(to)) {
      swaping = true;
      gravityLockers->Add(this);  // once it is up the board falls again, and lets it out at its exit
      AudioAssistant::Shot("balloon_move");
      for (SpriteHelper* picture : object->GetAllBelow<SpriteHelper>())
        picture->SetSorting(to->SortingOrder() + Slot::ordersOfCell);  // before the chip that comes down
      // After a failed pass the balloon may be in another slot or in none, so its own slot is read
      // again, and null is allowed for below.
      if (!co_await Pass(to->chip, from, to)) now = slot;
      // Reached after success and failure alike, so neither the lock nor the flag outlasts the
      // pass.
      gravityLockers->Remove(this);
      if (slot) SetSorting();
      swaping = false;
    }
  }
  co_await EndOfFrame();
  // Takes the count anew from the cell it is in. The chip that came down now lies below, so 3 has
  // become 4, and with the old number the next move would look like a fall.
  if (now) prevCount = CountBelow(*now);
}

Routine<bool> Balloon::Pass(Ref<IChip> other, Ref<Slot> from, Ref<Slot> to) {
  constexpr float duration = 0.2f;
  constexpr Vector2 aside{0, 0.2f};
  const Vector2 below = from->object->Position(), above = to->object->Position();
  // Asked again after each wait, because either chip can be destroyed or moved between two frames.
  const auto areThere = [&] { return other && !other->destroying && from->chip == this && to->chip == other; };
  for (float time = 0; time < duration; time += Clock::FrameTime()) {
    if (!areThere()) co_return false;
    // InQuad starts slowly: at 0.1 of the 0.2 seconds only a quarter of the way is done.
    const float part = Eased(Ease::InQuad, std::min(1.f, time / duration));
    object->SetPosition(Lerp(below, above, part) + aside);
    other->object->SetPosition(Lerp(above, below, part) - aside);
    co_await NextFrame();
  }
  // The last wait of the loop comes after its check, so the swap needs one of its own.
  if (!areThere()) co_return false;
  from->SetChip(other);
  to->SetChip(this);
  // The loop ends short of the full way and with the offset still added, so the exact places are
  // set here.
  object->SetPosition(above);
  other->object->SetPosition(below);
  other->SetSorting();
  co_return true;
}
