/*
 * Runs one cell of the board: what it holds, how a hit is passed on, and where its chip falls
 * next. InitializeAll has to run after the slots are in the all grid, because neighbours and fall
 * targets are looked up there. In play, GravityReaction checks whether the chip may leave, picks a
 * target and has MoveChip hand it over through SetChip, which keeps the slot's and the chip's
 * pointers to each other in step. Hit ends a press before it passes the hit on.
 */
#include "board/Slot.h"

#include <algorithm>

#include "board/DropSlot.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/SetSpriteColor.h"
#include "board/effects/IEffect.h"
#include "board/effects/ScoreEffect.h"
#include "engine/BoxCollider.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/ParticleSystem.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"

template struct Registered<Slot>;

// Straight down is the direction to start with; its target stays null until CulculateFallingSlot
// has run.
Slot::Slot() : falling{{Side::Bottom, nullptr}} {}

void Slot::Describe(Fields& f) { f("highlight", highlight); }

void Slot::Initialize() {
  animator = object->Get<ContentAnimator>();
  // slot_offset is also the distance between cells, so the colliders of two neighbours meet
  // without a gap.
  if (auto* collider = object->Get<BoxCollider>()) collider->size = Vector2{1, 1} * Project::main->slot_offset;
}

void Slot::OnDestroy() {
  // The cell may belong to another slot by now, and that one must stay in the grid.
  if (all->At(position) == this) all->Remove(position);
  if (allActive->At(position) == this) allActive->Remove(position);
}

// --- The board

void Slot::InitializeAll() {
  for (Slot* slot : *all)
    for (const Side side : Utils::allSides)
      slot->nearSlot[static_cast<std::size_t>(side)] = all->At(slot->position + side);
  for (Slot* slot : *all) slot->CulculateFallingSlot();
  CalculateActiveSlots();
  // The list starts out empty, which lets the player use no cell at all; without a list every cell
  // is open.
  interactive->reset();
}

void Slot::CalculateActiveSlots() {
  // Add throws on a cell that is taken, so the old window has to go first.
  allActive->Clear();
  for (Slot* slot : *all) {
    slot->isActiveSlot = SessionInfo::current->activeArea.IsItInclude(slot->position);
    if (slot->isActiveSlot) allActive->Add(slot->position, slot);
  }
}

bool Slot::IsInteractive(const Slot* slot) {
  return !*interactive ||
         std::find((*interactive)->begin(), (*interactive)->end(), slot->position) != (*interactive)->end();
}

// In a design 9 wide, cell (2, 3) gets (2 + 9 * 3) * 12 = 348 and its right neighbour 360, which
// leaves 348 to 359 for its own contents.
int Slot::SortingOrder() const { return (x() + SessionInfo::current->design.width() * y()) * ordersOfCell; }

// --- Contents

void Slot::SetChip(IChip* newChip) {
  if (chip) chip->slot = nullptr;
  chip = newChip;
  if (!newChip) return;
  newChip->object->SetParent(object);
  // The old slot's SetChip(nullptr) also clears newChip->slot, so the new value must be set after
  // it.
  if (newChip->slot && newChip->slot != this) newChip->slot->SetChip(nullptr);
  newChip->slot = this;
}

std::vector<ISlotContent*> Slot::Content() const {
  std::vector<ISlotContent*> content;
  if (block) content.push_back(block);
  if (chip) content.push_back(chip);
  for (ISlotModifier* modifier : modifiers) content.push_back(modifier);
  return content;
}

ISlotContent* Slot::GetCurrentContent() const {
  if (block && !block->As<IClickableBlock>()) return block;
  return chip;
}

void Slot::AttachContent(ISlotContent* item) {
  if (!item) return;
  if (auto* newChip = item->As<IChip>()) {
    // A chip over several cells is entered in each of them, so that a look at any one finds it.
    if (auto* multiSlot = item->As<IMultiSlot>()) {
      for (Slot* filled : multiSlot->GetFilledSlot())
        if (filled) filled->chip = newChip;
    } else {
      chip = newChip;
    }
  } else if (auto* newBlock = item->As<IBlock>()) {
    block = newBlock;
  } else if (auto* modifier = item->As<ISlotModifier>()) {
    if (std::find(modifiers.begin(), modifiers.end(), modifier) == modifiers.end()) modifiers.push_back(modifier);
  }
}

void Slot::DetachContent(ISlotContent* item) {
  if (chip == item) chip = nullptr;
  if (block == item) block = nullptr;
  // Empty references go too, as the loops over modifiers expect an object behind each.
  std::erase_if(modifiers, [item](const Ref<ISlotModifier>& modifier) { return !modifier || modifier == item; });
}

// --- Hits

int Slot::Hit(HitReason reason) {
  if (!isActiveSlot) return 0;
  // Comes before the hit, which may change the content that has to hear of it.
  OnUnpress();
  int score = 0;
  // The size is read anew in each round, so the list may grow or shrink during a hit, which could
  // break an iterator.
  for (std::size_t i = 0; i < modifiers.size(); ++i) score += modifiers[i]->Hit(reason);
  if (block) {
    score += block->Hit(reason);
    // A block shields the chip from every reason but Vacuum. If the block gives 10 and the chip
    // 20, Vacuum scores 30 and any other reason 10, plus what the modifiers gave.
    if (reason != HitReason::Vacuum) return score;
  }
  if (!chip) return score;
  if (chip->As<IBomb>()) {
    chip->DisableChipGlowAnim();
    chip->HideChipGlow();
  }
  return score + chip->Hit(reason);
}

void Slot::HitAndScore(HitReason reason) {
  // Read first, so that the score appears where the slot was when it was hit.
  const Vector2 place = object->Position();
  const int score = Hit(reason);
  ScoreEffect::ShowScore(place, score, Color());
}

// --- Falling

Slot* Slot::FallTarget(Side side) const {
  for (const auto& [direction, target] : falling)
    if (direction == side) return target;
  return nullptr;
}

// Chips fall over holes to the next slot, but not out of the field.
void Slot::CulculateFallingSlot() {
  const area field = SessionInfo::current->design.Area();
  for (auto& [side, target] : falling) {
    target = nullptr;
    // The field test looks at the cell tried last, so the search ends one step past the edge.
    // Going down from (2, 5), with no slot at (2, 4) but one at (2, 3), the target is the latter.
    for (int2 cell = position; !target && field.IsItInclude(cell);) target = all->At(cell = cell + side);
  }
}

bool Slot::GravityReaction() {
  if (!gravity || !chip || !SessionInfo::IsIn(PlayingMode::Gravity)) return false;
  if (block && !block->As<IPassableBlock>()) return false;
  if (chip->As<IAntiGravity>() || !ISlotContent::gravityLockers->IsEmpty()) return false;

  // It has to come close to this slot before it goes on to the next.
  IChip& falls = *chip;
  // The chip is a child of this slot, so its local position is the way it still has to go. With a
  // slot_offset of 1 it waits at (0, 1.2) and may go on at (0, 0.9).
  const Vector2 way = falls.object->LocalPosition();
  const float near = Project::main->slot_offset;
  if (std::abs(way.x) > near || std::abs(way.y) > near) return false;

  // An item that is collected didn't fall to another slot, hence false.
  if (LeaveThroughExit(falls)) return false;
  Slot* target = falls.As<IMultiSlot>() ? ChooseLargeTarget(falls) : ChooseTarget();
  if (!target) return false;
  falls.toLand = true;
  MoveChip(falls, *target);
  if (block) ShowDust();
  return true;
}

Slot* Slot::ChooseTarget() const {
  std::vector<Slot*> free;
  for (const auto& [side, target] : falling)
    if (target && !target->chip && (!target->block || target->block->As<IPassableBlock>())) free.push_back(target);
  // Chance decides only between several free slots; with none the chip stays here.
  return free.size() > 1 ? Utils::GetRandom(free) : free.empty() ? nullptr : free.front();
}

// What covers several slots needs all of them free. Where it would hang out of the field, it may fit
// further down.
Slot* Slot::ChooseLargeTarget(IChip& falls) const {
  const auto isFree = [&falls](Slot* slot) {
    ISlotContent* content = slot->GetCurrentContent();
    // The chip's own cells count as free: one that is two cells high and falls by one lands partly
    // where it already is.
    return !content || content == &falls || (content->As<IPassableBlock>() && !content->As<ISlotRendererBlocker>());
  };
  if (falling.empty()) return nullptr;
  Slot* target = Utils::GetRandom(falling).second;
  // A missing cell sends the search one slot further down, while an occupied one ends it for this
  // try.
  for (; target; target = target->FallTarget(Side::Bottom)) {
    bool fits = true;
    for (Slot* filled : falls.As<IMultiSlot>()->GetFilledSlot(target)) {
      fits = filled != nullptr;
      if (!fits) break;
      if (!isFree(filled)) return nullptr;
    }
    if (fits) break;
  }
  return target;
}

void Slot::MoveChip(IChip& falls, Slot& target) {
  auto* multiSlot = falls.As<IMultiSlot>();
  // The old cells are emptied before the new ones are filled, as they may overlap: from rows 2 and
  // 1 to rows 1 and 0, row 1 must end up filled. Otherwise SetChip could also find the chip
  // already in the target, null its slot and so never clear the slot that it came from.
  if (multiSlot)
    for (Slot* left : multiSlot->GetFilledSlot())
      if (left) left->chip = nullptr;
  target.SetChip(&falls);
  if (multiSlot)
    for (Slot* filled : multiSlot->GetFilledSlot(&target))
      if (filled) filled->chip = &falls;
  falls.SetSorting();
}

bool Slot::LeaveThroughExit(IChip& falls) {
  if (!falls.As<IDropItem>()) return false;
  std::vector<Slot*> filled;
  if (auto* multiSlot = falls.As<IMultiSlot>()) filled = multiSlot->GetFilledSlot(this);
  // Needed for chips of one cell. Should the list hold this slot already, the item is still
  // collected once, as the first exit ends the loop.
  filled.push_back(this);
  for (Slot* slot : filled)
    if (auto* exit = slot ? slot->GetModifier<DropSlot>() : nullptr) {
      exit->ItemCollected(&falls);
      return true;
    }
  return false;
}

// Sand trickles when a chip leaves it.
void Slot::ShowDust() {
  // Relies on the caller to have checked that there is a block.
  if (block->object->name != "Sand" || !block->destroyingEffect) return;
  IEffect* dust = Content::Emit(block->destroyingEffect);
  dust->object->SetPosition(object->Position());
  if (auto* particles = dust->object->GetBelow<ParticleSystem>(true)) particles->sortingOrder = 100;
  dust->Play();
}

// --- Colour and cues

ItemColor Slot::Color() const {
  // A block that doesn't let taps through hides the chip's colour; without coloured content the
  // answer is Unknown.
  ISlotContent* content = GetCurrentContent();
  const IColored* colored = content ? content->As<IColored>() : nullptr;
  return colored ? colored->color : ItemColor::Unknown;
}

void Slot::Repaint(ItemColor newColor) {
  if (!ItemColorUtils::IsColored(newColor)) return;
  if (block)
    block->Repaint(newColor);
  else if (chip)
    chip->Repaint(newColor);
}

void Slot::Highlight() {
  // Without a physical colour the highlight keeps the one it had, but the animation plays all the
  // same.
  if (highlight && ItemColorUtils::IsPhysicalColor(Color())) highlight->SetColor(Color(), false);
  if (animator) animator->Play("Highlight");
}

void Slot::Unlight() {
  if (animator) animator->Play("Unlight");
}

void Slot::OnPress() {
  if (isPressed) return;
  isPressed = true;
  if (block)
    block->OnPress();
  else if (chip)
    chip->OnPress();
}

void Slot::OnUnpress() {
  // Without a press before it this does nothing, so Hit can call it each time.
  if (!isPressed) return;
  isPressed = false;
  if (block)
    block->OnUnpress();
  else if (chip)
    chip->OnUnpress();
}

void Slot::Serialize(XmlElement element) const {
  element.Set("position", position.ToString());
  for (const ISlotContent* item : Content()) item->Serialize(element.Add(item->object->name));
}
