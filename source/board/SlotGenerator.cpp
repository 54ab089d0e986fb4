/*
 * Feeds new chips into a slot while the game is in gravity mode. OnSetupByContentInfo puts the
 * level's chances and conditions into the shared GeneratedChips kinds under the slot's position,
 * queues the charged colours and starts Refill. That routine then asks CanRefill after each delay
 * and calls MakeChip. Serialize and Deserialize use the same keys as the setup; Deserialize only
 * fills the settings, so the setup has to come after it.
 */
#include "board/SlotGenerator.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SpriteMask.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Utils.h"

template struct Registered<SlotGenerator>;

namespace {
// Puts the name of the kind's chip into the format, so each kind has a key of its own.
std::string Key(const char* format, const GeneratedChips::Kind& kind) {
  return Utils::FormatText(format, {kind.chip->object->name});
}

// to_chars writes a decimal point in any locale. Chances are kept between 0 and 1, so a text such
// as 0.25 easily fits the buffer.
std::string TwoDecimals(float value) {
  char text[16];
  return {text, std::to_chars(text, std::end(text), value, std::chars_format::fixed, 2).ptr};
}
}  // namespace

void SlotGenerator::Describe(Fields& f) {
  ISlotModifier::Describe(f);
  f("delay", delay);
}

bool SlotGenerator::CanBeSetInNewSlot(const LevelDesign& design, const SlotSettings& slot) const {
  return slot.position.y == design.Area().up();
}

void SlotGenerator::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  for (GeneratedChips::Kind& kind : GeneratedChips::Get().kinds) {
    if (kind.hasProbability)
      kind.probability[at->position] = std::clamp(info[Key(GeneratedChips::probabilityKey, kind)].Float, 0.f, 1.f);
    if (kind.hasCondition) kind.condition[at->position] = info[Key(GeneratedChips::conditionKey, kind)].Bool();
  }
  // A text of 2;0;2 queues three colours and an empty one none; stoi throws on a piece that
  // doesn't start with a number.
  std::istringstream colors(info["charge"].Text);
  for (std::string color; std::getline(colors, color, ';');) charge.push_back(static_cast<ItemColor>(std::stoi(color)));
  // The mask spans exactly the orders of this cell, for example 348 to 359, and so leaves the
  // neighbours' contents alone.
  if (auto* frame = object->GetBelow<SpriteMask>())
    frame->SetOrders(at->SortingOrder(), at->SortingOrder() + Slot::ordersOfCell - 1);
  StartRoutine(Refill());
}

Routine<> SlotGenerator::Refill() {
  co_await Seconds(delay);
  // With the wait before the loop, the first try comes after two delays.
  for (;;) {
    co_await Seconds(delay);
    if (CanRefill()) MakeChip();
  }
}

bool SlotGenerator::CanRefill() const {
  // A block that chips can pass doesn't stop the refill, just as it doesn't stop a fall in
  // Slot::GravityReaction.
  return SessionInfo::IsIn(PlayingMode::Gravity) && slot && !slot->chip &&
         (!slot->block || slot->block->As<IPassableBlock>()) && gravityLockers->IsEmpty();
}

// Right behind the chip before, if that is still falling.
Vector2 SlotGenerator::PlaceOfNextChip() const {
  constexpr float highest = 1;
  const Slot* next = slot->FallTarget(Side::Bottom);
  IChip* last = next ? next->chip.Get() : nullptr;
  if (!last || !last->falling) return {0, highest};
  last->FallInTurn();
  // With a slot_offset of 1 and the last chip 0.6 below this slot, the new one starts 0.4 above
  // it. A last chip that is a whole slot below gives 0, and one still above the slot is cut to 1.
  const float behind = last->object->Position().y + Project::main->slot_offset - slot->object->Position().y;
  return {0, std::clamp(behind, 0.f, highest)};
}

void SlotGenerator::MakeChip() {
  const Vector2 above = PlaceOfNextChip();
  if (charge.empty()) {
    BoardContents::CreateNewContent(GeneratedChips::Get().Choose(slot->position), slot, above, ItemColor::Unknown,
                                    false);
  } else {
    ISlotContent* chip = BoardContents::CreateNewContent(MainChip(), slot, above, charge.front(), false);
    if (chip) chip->Repaint(charge.front());
    // The colour is used up even if no chip was made.
    charge.pop_front();
  }
}

// --- The saved session

void SlotGenerator::Serialize(XmlElement element) const {
  const auto& kinds = GeneratedChips::Get().kinds;
  for (const GeneratedChips::Kind& kind : kinds)
    if (kind.hasProbability)
      element.Add(Key(GeneratedChips::probabilityKey, kind))
          .Set("value", TwoDecimals(Utils::Get(kind.probability, slot->position)));
  for (const GeneratedChips::Kind& kind : kinds)
    if (kind.hasCondition)
      element.Add(Key(GeneratedChips::conditionKey, kind))
          .Set("value", Utils::Get(kind.condition, slot->position) ? 1 : 0);
  // No element is written for an empty queue, and Deserialize then leaves that setting as it was.
  if (charge.empty()) return;
  std::string colors;
  for (const ItemColor color : charge) colors += (colors.empty() ? "" : ";") + std::to_string(static_cast<int>(color));
  element.Add("charge").SetText(colors);
}

void SlotGenerator::Deserialize(XmlElement element, SlotContent& setting) {
  for (const GeneratedChips::Kind& kind : GeneratedChips::Get().kinds) {
    const std::string probability = Key(GeneratedChips::probabilityKey, kind),
                      condition = Key(GeneratedChips::conditionKey, kind);
    if (const XmlElement stored = element.Child(probability.c_str()))
      setting[probability].Float = stored.Get<float>("value");
    if (const XmlElement stored = element.Child(condition.c_str()))
      setting[condition].SetBool(stored.Get<int>("value") == 1);
  }
  if (const XmlElement stored = element.Child("charge")) setting["charge"].Text = stored.Text();
}
