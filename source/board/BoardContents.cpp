/*
 * Puts new content onto the board: Add picks the slot, settles the colour and removes what was
 * there, then CreateNewContent emits a copy of the template and ties it to the slot. On the way,
 * power-ups made during play are counted in GameStatus. A current SessionInfo has to exist before
 * Add is called.
 */
#include "board/BoardContents.h"

#include <algorithm>

#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Utils.h"

namespace {

// The power-ups are known by their names.
void CountMadeBomb(const std::string& name) {
  // Both rockets share one count, so a horizontal and a vertical one make two for generate_drill.
  static const std::map<std::string, Status> counted{{"HorizontalRocket", Status::generate_drill},
                                                     {"VerticalRocket", Status::generate_drill},
                                                     {"Bomb", Status::generate_bomb},
                                                     {"BatteryBomb", Status::generate_battery}};
  const SessionInfo& session = *SessionInfo::current;
  const auto made = counted.find(name);
  // Once the target is reached, power-ups that still appear don't count.
  if (made == counted.end() || session.IsTargetReached()) return;
  GameStatus::Instance().Add(made->second, 1);
  // In Gravity mode a power-up counts for its kind but not for the total.
  if (session.Mode() != PlayingMode::Gravity) GameStatus::Instance().Add(Status::generate_power_up, 1);
}

// A modifier may go wherever none of exactly its class lies yet; typeid tells a derived class
// apart. Other content needs a slot without a block whose chip is default content, so a random
// arrival doesn't displace anything special.
Slot* ChooseSlot(ISlotContent* contentTemplate) {
  const auto suits = [contentTemplate](const Slot& slot) {
    if (contentTemplate->As<ISlotModifier>())
      return std::none_of(slot.modifiers.begin(), slot.modifiers.end(),
                          [&](ISlotModifier* modifier) { return typeid(*modifier) == typeid(*contentTemplate); });
    return !slot.block && slot.chip && slot.chip->As<IDefaultSlotContent>();
  };
  std::vector<Slot*> candidates;
  for (Slot* slot : *Slot::allActive)
    if (suits(*slot)) candidates.push_back(slot);
  return Utils::GetRandom(candidates);
}

}  // namespace

ISlotContent* BoardContents::Add(ISlotContent* contentTemplate, Slot* slot, ItemColor color, bool forcePositionInSlot,
                                 bool replaceIfExist, bool disableTarget) {
  CountMadeBomb(contentTemplate->object->name);
  if (!slot) slot = ChooseSlot(contentTemplate);
  if (!slot) return nullptr;

  // Stays null for modifiers, which therefore replace nothing and inherit no colour.
  ISlotContent* old = nullptr;
  if (contentTemplate->As<IChip>())
    old = slot->chip;
  else if (contentTemplate->As<IBlock>())
    old = slot->block;
  // Done before the old content is hidden, and also when it isn't to be replaced. A colour given
  // by the caller wins.
  if (old && color == ItemColor::Unknown)
    if (const auto* colored = old->As<IColored>()) color = colored->color;
  if (old && replaceIfExist) {
    // The listeners are told before Hide, while the old content is still there to be looked at.
    if (!disableTarget) Project::onSlotContentPrepareToDestroy(old);
    old->Hide();
  }
  return CreateNewContent(contentTemplate, slot, {}, color, forcePositionInSlot);
}

ISlotContent* BoardContents::CreateNewContent(ISlotContent* contentTemplate, Slot* slot, Vector2 positionOffset,
                                              ItemColor color, bool forcePositionInSlot) {
  if (!slot) return nullptr;
  ISlotContent* content = Content::Emit(contentTemplate);
  content->Repaint(color);
  // Taken before AttachContent changes the slot. New content then starts where the chip is at that
  // moment, and `positionOffset` counts only when it starts from the slot itself.
  const bool comesWithChip = !forcePositionInSlot && slot->chip;
  content->object->SetPosition(comesWithChip ? slot->chip->object->Position()
                                             : slot->object->Position() + positionOffset);
  content->object->SetParent(slot->object);
  content->slot = slot;
  slot->AttachContent(content);
  if (slot->chip) content->SetSorting();
  // Comes last, so that OnSetup finds the content coloured, placed and attached.
  if (auto* setup = content->As<INeedToBeSetup>()) setup->OnSetup(slot);
  return content;
}
