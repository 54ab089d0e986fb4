#pragma once

#include "board/ItemColor.h"
#include "engine/RunState.h"
#include "engine/Vector2.h"
#include "foundation/kit/Content.h"

class ISlotContent;
class Slot;

// Whatever comes onto the board during play comes through its Add.
namespace BoardContents {

// All of the board lies below it.
inline RunState<Ref<SceneObject>> sceneFolder;

// Without a colour it takes that of the content in whose place it comes. Without a slot it comes to a random one that
// suits it; none when there is none. The old content goes with `replaceIfExist`, and goals don't count that with
// `disableTarget`.
ISlotContent* Add(ISlotContent* contentTemplate, Slot* slot, ItemColor color = ItemColor::Unknown,
                  bool forcePositionInSlot = false, bool replaceIfExist = true, bool disableTarget = false);
// The first template of a class.
template <class T>
ISlotContent* Add(Slot* slot, ItemColor color = ItemColor::Unknown, bool forcePositionInSlot = false) {
  T* contentTemplate = Content::GetTemplate<T>();
  return contentTemplate ? Add(contentTemplate, slot, color, forcePositionInSlot) : nullptr;
}
ISlotContent* CreateNewContent(ISlotContent* contentTemplate, Slot* slot, Vector2 positionOffset, ItemColor color,
                               bool forcePositionInSlot);

}  // namespace BoardContents
