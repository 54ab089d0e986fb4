#pragma once

#include <vector>

#include "board/levels/LevelParameter.h"
#include "engine/Ref.h"

class ILevelExtension;

// What an extension does to one slot.
struct SlotExtension : LevelParameters {
  int2 coord;

  static SlotExtension Deserialize(XmlElement element);
  void Serialize(XmlElement element) const;
};

// One extension of a level: its template and its settings, for the level and for single slots.
struct LevelExtensionInfo {
  Ref<ILevelExtension> extension;  // the template; none when the level file names an unknown one
  std::vector<LevelParameter> levelParameters;
  std::vector<SlotExtension> slotParameters;

  // The slot's settings, or none; with `create` they are added.
  SlotExtension* GetSlot(int2 coord, bool create = false);

  void Serialize(XmlElement element) const;
  void Deserialize(XmlElement element);
};
