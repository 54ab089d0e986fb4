#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "board/levels/LevelParameter.h"
#include "foundation/kit/int2.h"

class ISlotContent;

// One content of a slot in a level's design, by the name of its template.
struct SlotContent : LevelParameters {
  enum class Type { Chip, Block, Modifier, Unknown };

  std::string name;
  Type type = Type::Unknown;

  static Type GetContentType(const ISlotContent* contentTemplate);
};

// One slot of a level's design.
struct SlotSettings {
  int2 position;
  std::vector<SlotContent> content;

  // The first chip and the first block, or none; what lies on top.
  SlotContent* Chip() { return First(SlotContent::Type::Chip); }
  SlotContent* Block() { return First(SlotContent::Type::Block); }
  SlotContent* Current() { return Block() ? Block() : Chip(); }

  SlotContent* GetSlotContent(std::string_view name);
  bool HasContent(std::string_view name) const;
  // A copy with one chip and one block at most, behind all else.
  SlotSettings Clone() const;

 private:
  SlotContent* First(SlotContent::Type type);
};
