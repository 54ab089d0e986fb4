/*
 * Turns a drag of the finger into a swap of two neighbours and leads the level through what
 * follows. Control finds the slot and the side, and SwapByPlayerRoutine either mixes two bombs or
 * exchanges the chips, taking them back when no match arises. A swap that counts is noted in
 * lastSwaped and sets the Matching mode, where SessionModes waits for the swap to end before the
 * matches are played. Hints, the easy move and the test for moves left all rest on FindMoves,
 * which tries swaps in the slots without moving a chip on the screen.
 */
#include "session/rules/MatchThreeSwapRule.h"

#include <algorithm>
#include <cmath>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/bombs/IChipMix.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/EasingFunctions.h"
#include "session/FieldAssistant.h"
#include "session/rules/ControlAssistant.h"
#include "session/rules/GuideHand.h"
#include "session/view/Feedback.h"

template struct Registered<MatchThreeSwapRule>;

void MatchThreeSwapRule::Describe(Fields& f) {
  LevelRule::Describe(f);
  f("combinations", combinations)("bombMixes", bombMixes)("squares", squares);
  f("swap_duration", swap_duration)("hint_delay", hint_delay);
}

void MatchThreeSwapRule::Combination::Describe(Fields& f) { f("bomb", bomb)("type", type)("minCount", minCount); }

// --- Moves

// What covers several slots stays where it is.
static bool HoldsChipToSwap(const Slot& slot) {
  // The chip also has to be the slot's current content: where something else takes that place, the
  // chip can't be swapped.
  return slot.chip && slot.GetCurrentContent() == slot.chip.Get() && !slot.chip->As<IMultiSlot>();
}

// The first fitting row counts. The result points into bombMixes and is null when the two make no
// mix.
const BombMix* MatchThreeSwapRule::FindMix(const IChip& a, const IChip& b) const {
  const auto found =
      std::find_if(bombMixes.begin(), bombMixes.end(), [&](const BombMix& row) { return IsMixOf(row, a, b); });
  return found == bombMixes.end() ? nullptr : &*found;
}

std::vector<MatchThreeSwapRule::Move> MatchThreeSwapRule::FindMoves() const {
  std::vector<Move> moves;
  // Two sides are enough: a swap to the left or down is the same pair seen from the other slot.
  for (const Side side : {Side::Right, Side::Top})
    for (Slot* slot : *Slot::allActive) {
      Slot* near = (*slot)[side];
      if (!near || !near->isActiveSlot || !HoldsChipToSwap(*slot) || !HoldsChipToSwap(*near)) continue;
      Move move{.from = slot->position, .to = near->position};
      if (FindMix(*slot->chip, *near->chip)) {
        constexpr int worthOfMix = 1000;
        move.contents = {slot->chip, near->chip};
        // Far above what matches reach, so that FindEasyMove prefers a mix. Matches of 3 and 4
        // give only 7.
        move.potencial = worthOfMix;
        moves.push_back(std::move(move));
        continue;
      }
      // Two chips of one colour would leave the board as it is. Both must be coloured for this to
      // hold.
      if (slot->Color() == near->Color() && slot->chip->As<IColored>() && near->chip->As<IColored>()) continue;

      // The second call undoes the first. Nothing between them may return or wait, or the board
      // would stay changed.
      AnalizSwap(*slot, *near);
      const std::optional<Solution> here = MatchAnaliz(slot), there = MatchAnaliz(near);
      AnalizSwap(*slot, *near);
      if (!here && !there) continue;
      // On a tie the match at the far slot is taken: with 3 and 3 the contents are those of
      // `there`, and the potencial is 6.
      const Solution& better = !there || (here && here->Count() > there->Count()) ? *here : *there;
      move.contents = better.contents;
      move.potencial = (here ? here->Count() : 0) + (there ? there->Count() : 0);
      moves.push_back(std::move(move));
    }
  return moves;
}

void MatchThreeSwapRule::AnalizSwap(Slot& a, Slot& b) {
  std::swap(a.chip, b.chip);
  // The chips have already changed slots here, so this line mends their references back to the
  // slots. Both slots must hold a chip.
  std::swap(a.chip->slot, b.chip->slot);
}

std::optional<LevelRule::Colors> MatchThreeSwapRule::ColorGeneration(const Colors& colors, const NearColors& nears,
                                                                     GenerationType type) {
  if (type == GenerationType::AllUnkonwn || type == GenerationType::EvenFinal) return WithoutNear(colors, nears);
  const auto matches = [&nears](Side side, ItemColor color) {
    const auto near = nears.find(side);
    return near != nears.end() && ItemColorUtils::IsMatchWith(near->second, color);
  };
  // One between two of its colour would make a line.
  Colors free;
  for (const ItemColor color : colors)
    if (!(matches(Side::Left, color) && matches(Side::Right, color)) &&
        !(matches(Side::Top, color) && matches(Side::Bottom, color)))
      free.push_back(color);
  // When each colour would make a line, one of them is taken all the same, so that the slot gets a
  // colour.
  return Colors{Utils::GetRandom(free.empty() ? colors : free)};
}

// --- Swaps

void MatchThreeSwapRule::Control(bool isBegan, bool isPress, bool isOverUI, Vector2 point) {
  if (isBegan) {
    if (hand) hand->Hide();
    pressedSlot = nullptr;
    if (isOverUI) return;
    startPoint = point;
    const SceneObject* hit = ControlAssistant::ObjectAt(point);
    if (!hit) return;
    pressedSlot = hit->Get<Slot>();
  }
  if (!isPress && pressedSlot) {
    pressedSlot = nullptr;
    if (hand) hand->Show();
  }
  if (!isPress || !pressedSlot || isOverUI) return;
  const Vector2 way = point - startPoint;
  if (way.Length() <= Project::main->slot_offset / 2) return;
  for (const Side side : Utils::straightSides) {
    // Splits the drag into its part along the side and its part across. A drag of (0.5, 0.2) gives
    // 0.5 against 0.2 for the right side but 0.2 against 0.5 for the top, so the chip goes right.
    const float along = way.x * Utils::Cos(side) + way.y * Utils::Sin(side);
    const float across = std::abs(way.x * Utils::Sin(side)) + std::abs(way.y * Utils::Cos(side));
    if (along >= across) SwapByPlayer(pressedSlot, side);
  }
  // One press gives one drag: more movement does nothing until the next press begins.
  pressedSlot = nullptr;
}

void MatchThreeSwapRule::SwapByPlayer(Slot* slot, Side side) {
  if (FieldAssistant::IsPlayersTurn() && slot && (*slot)[side]) StartRoutine(SwapByPlayerRoutine(slot, (*slot)[side]));
}

bool MatchThreeSwapRule::CanSwap(const Slot& a, const Slot& b) const {
  const auto isFree = [](const Slot& slot) {
    return slot.isActiveSlot && HoldsChipToSwap(slot) && Slot::IsInteractive(&slot);
  };
  return !swaping && !SessionInfo::current->OutOfLimit() && &a != &b && isFree(a) && isFree(b);
}

Routine<> MatchThreeSwapRule::SwapByPlayerRoutine(Ref<Slot> a, Ref<Slot> b) {
  if (!CanSwap(*a, *b)) co_return;
  // Stays up until the routine ends, whichever way it leaves. Meanwhile CanSwap refuses other
  // swaps and SessionModes holds the matches back.
  const Raised isSwaping(swaping);
  const Ref<IChip> first = a->chip, second = b->chip;
  if (sound) sound->Play("SwapBegin");

  if (const BombMix* row = FindMix(*first, *second)) {
    SetMode(PlayingMode::Matching, false);
    co_await MixBombs(a, b, row->mix);
  } else {
    co_await Exchange(first, second);
    // The slots change only after the movement, and MatchAnaliz needs them changed to judge the
    // swap.
    SwapChips(*a, *b);
    if (!MatchAnaliz(a) && !MatchAnaliz(b)) {
      if (sound) sound->Play("SwapFailed");
      // With the arguments turned round each chip bends to the other side, so the way out and the
      // way back form a loop. The failed swap costs no move.
      co_await Exchange(second, first);
      SwapChips(*a, *b);
      co_return;
    }
  }
  Project::onSwapSuccess();
  SessionInfo::current->BurnMove();
  ++SessionInfo::current->swapEvent;
  *lastSwaped = {a, b};
  SetMode(PlayingMode::Matching, false);
}

// Two chips change places in small arcs around each other. They still lie below their own slots.
Routine<> MatchThreeSwapRule::Exchange(Ref<IChip> first, Ref<IChip> second) {
  constexpr float halfCircle = 3.14f, height = 0.2f;
  const Vector2 from = first->object->Position(), to = second->object->Position();
  // The arc stands across the way: chips side by side bend up and down. It is 0 at both ends and
  // 0.2 in the middle.
  const Vector2 aside = std::abs(to.x - from.x) < std::abs(to.y - from.y) ? Vector2{1, 0} : Vector2{0, 1};
  for (float time = 0; time < swap_duration; time += Clock::FrameTime()) {
    const float way = EasingFunctions::easeInOutQuad(time / swap_duration);
    const Vector2 arc = aside * std::sin(way * halfCircle) * height;
    first->object->SetPosition(Lerp(from, to, way) + arc);
    second->object->SetPosition(Lerp(to, from, way) - arc);
    co_await NextFrame();
  }
  // The loop ends before it draws the last step, so the exact places are set here. With a duration
  // of 0 this is all that happens.
  first->object->SetPosition(to);
  second->object->SetPosition(from);
}

void MatchThreeSwapRule::SwapChips(Slot& a, Slot& b) {
  // Both chips are read before the first SetChip, which changes what the slot holds.
  IChip* first = a.chip;
  IChip* second = b.chip;
  a.SetChip(second);
  b.SetChip(first);
  for (IChip* chip : {first, second}) chip->SetSorting();
}

Routine<> MatchThreeSwapRule::MixBombs(Ref<Slot> a, Ref<Slot> b, Ref<IChipMix> mixTemplate) {
  const Ref<IChip> first = a->chip, second = b->chip;
  const Vector2 from = a->object->Position(), to = b->object->Position();
  for (float time = 0; time < swap_duration; time += Clock::FrameTime()) {
    first->object->SetPosition(Lerp(from, to, EasingFunctions::easeInOutQuad(time / swap_duration)));
    co_await NextFrame();
  }
  const Ref<IChipMix> mix = Content::Emit(mixTemplate);
  mix->object->SetPosition(second->object->Position());
  *lastSwaped = {a, b};
  ++matchDate;
  // The mix gets both bombs before the slots are hit, and starts only after that.
  mix->Prepare(first, second);
  a->Hit(HitReason::Matching);
  b->Hit(HitReason::Matching);
  mix->Activate();
  first->Hide();
  second->Hide();
  mixTrick = true;
  ++matchTrick;
  // Holds the swap open until the mix is gone, and with it the matches that wait for swaping.
  co_await While([mix] { return mix.Get() != nullptr; });
}

// --- The modes

Routine<> MatchThreeSwapRule::SessionModes(PlayingMode playingMode) {
  if (playingMode == PlayingMode::Wait) {
    constexpr int manyMatches = 6, mostMatches = 10;
    // Six to nine matches since the last wait earn the smaller praise, ten or more the larger.
    if (matchTrick >= manyMatches) Feedback::Play(matchTrick >= mostMatches ? "Megamatch" : "Multimatch");
    matchTrick = 0;
    if (hint_delay > 0) StartRoutine(ShowHint());
  } else if (playingMode == PlayingMode::Matching) {
    co_await Until([this] { return !swaping; });  // bombs may still be mixing
    co_await MatchSolutions();
  } else if (playingMode == PlayingMode::Gravity) {
    co_await NextFrame();
    // Reads and clears the mark in one step, so a mix is praised once even if gravity runs several
    // times.
    if (std::exchange(mixTrick, false)) Feedback::Play("Mix");
  }
}

Routine<> MatchThreeSwapRule::ShowHint() {
  if (*Slot::interactive || !SessionInfo::current->settings.showHints) co_return;
  for (const double end = Clock::Time() + hint_delay; Clock::Time() < end;) {
    co_await NextFrame();
    if (GetMode() != PlayingMode::Wait) co_return;
  }
  // Sought only after the delay, because a move holds bare pointers to contents that might not
  // outlast it.
  const Move move = Utils::GetRandom(FindMoves());
  for (ISlotContent* content : move.contents)
    if (auto* chip = content->As<IChip>()) chip->Flashing();
}

std::vector<Vector2> MatchThreeSwapRule::FindEasyMove() const {
  const std::vector<Move> moves = FindMoves();
  // The first of equal moves wins. Without moves this is the end of the list, which must not be
  // read.
  const auto best = std::ranges::max_element(moves, {}, &Move::potencial);
  if (best == moves.end()) return {};
  return {Slot::allActive->At(best->from)->object->Position(), Slot::allActive->At(best->to)->object->Position()};
}
