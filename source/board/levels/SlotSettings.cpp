/*
 * Sorts a slot's contents into chips, blocks and modifiers by their templates, and finds them by
 * type or name. Where several match, the first in the list counts. The pointers handed out lead
 * into that list and hold only until it changes.
 */
#include "board/levels/SlotSettings.h"

#include <algorithm>

#include "board/IBlock.h"
#include "board/IChip.h"
#include "board/ISlotModifier.h"

SlotContent::Type SlotContent::GetContentType(const ISlotContent* contentTemplate) {
  auto* content = const_cast<ISlotContent*>(contentTemplate);
  // The order decides for a template that answers to more than one of these: chip goes before
  // block, and block before modifier.
  if (content->As<IChip>()) return Type::Chip;
  if (content->As<IBlock>()) return Type::Block;
  return content->As<ISlotModifier>() ? Type::Modifier : Type::Unknown;
}

SlotContent* SlotSettings::First(SlotContent::Type type) {
  const auto found =
      std::find_if(content.begin(), content.end(), [type](const SlotContent& one) { return one.type == type; });
  return found == content.end() ? nullptr : &*found;
}

SlotContent* SlotSettings::GetSlotContent(std::string_view name) {
  const auto found =
      std::find_if(content.begin(), content.end(), [name](const SlotContent& one) { return one.name == name; });
  return found == content.end() ? nullptr : &*found;
}

bool SlotSettings::HasContent(std::string_view name) const {
  return const_cast<SlotSettings*>(this)->GetSlotContent(name) != nullptr;
}

SlotSettings SlotSettings::Clone() const {
  // Chip and Block aren't const, so they are asked on a copy.
  SlotSettings original = *this;
  SlotSettings clone{.position = position, .content = {}};
  // Block A, chip B, modifier C, chip D become C, B, A: the rest keeps its order, then come the
  // first chip and the first block, and further ones are dropped.
  for (const SlotContent& one : content)
    if (one.type != SlotContent::Type::Chip && one.type != SlotContent::Type::Block) clone.content.push_back(one);
  for (const SlotContent* one : {original.Chip(), original.Block()})
    if (one) clone.content.push_back(*one);
  return clone;
}
