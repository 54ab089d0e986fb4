/*
 * Reads and writes the settings of one extension as XML, and finds those of a single slot. All
 * stand in one info element: a slot child for each slot, with its own param children, and a level
 * child for each setting of the whole level.
 */
#include "board/levels/LevelExtensionInfo.h"

#include <algorithm>
#include <stdexcept>

SlotExtension SlotExtension::Deserialize(XmlElement element) {
  SlotExtension read;
  read.coord = int2::Parse(element.Get<std::string>("coord"));
  for (const XmlElement parameter : element.Children("param"))
    read.parameters.push_back(LevelParameter::Deserialize(parameter));
  return read;
}

void SlotExtension::Serialize(XmlElement element) const {
  element.Set("coord", coord.ToString());
  for (const LevelParameter& parameter : parameters) parameter.Serialize(element.Add("param"));
}

SlotExtension* LevelExtensionInfo::GetSlot(int2 coord, bool create) {
  const auto found = std::find_if(slotParameters.begin(), slotParameters.end(),
                                  [coord](const SlotExtension& slot) { return slot.coord == coord; });
  if (found != slotParameters.end()) return &*found;
  if (!create) return nullptr;
  // Growing the vector may move its elements, so pointers from earlier calls must not be used
  // after one that adds a slot.
  slotParameters.emplace_back().coord = coord;
  return &slotParameters.back();
}

void LevelExtensionInfo::Serialize(XmlElement element) const {
  XmlElement info = element.Add("info");
  for (const SlotExtension& slot : slotParameters) slot.Serialize(info.Add("slot"));
  for (const LevelParameter& parameter : levelParameters) parameter.Serialize(info.Add("level"));
}

void LevelExtensionInfo::Deserialize(XmlElement element) {
  const XmlElement info = element.Child("info");
  if (!info) throw std::invalid_argument("There is no element info");
  // Entries are added behind those already there. As GetSlot returns the first match, an older
  // entry for the same cell would hide the one read here.
  for (const XmlElement slot : info.Children("slot")) slotParameters.push_back(SlotExtension::Deserialize(slot));
  for (const XmlElement level : info.Children("level")) levelParameters.push_back(LevelParameter::Deserialize(level));
}
