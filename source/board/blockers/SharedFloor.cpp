/*
 * Draws one floor for each template below all contents made from the same original. Rebuild
 * collects their cells anew each time, then reuses the living floor of that template or makes the
 * first one.
 */
#include "board/blockers/SharedFloor.h"

#include "board/BoardContents.h"
#include "board/Slot.h"
#include "board/SlotRenderer.h"
#include "engine/Fields.h"
#include "foundation/kit/Content.h"

void SharedFloor::Describe(Fields& f) { f("slotRenderer", slotRenderer)("slotRendererFront", slotRendererFront); }

void SharedFloor::Rebuild() const {
  std::vector<int2> cells;
  // A cross cast to a reference, so a kind that is not also an ISlotContent throws std::bad_cast
  // here.
  const auto* original = dynamic_cast<const ISlotContent&>(*this).original.Get();
  // Contents already being destroyed are left out, so a kind can call this while it still has its
  // slot.
  for (const ISlotContent* one : ILiveContent::GetAll<ISlotContent>())
    if (one->original == original && one->slot && !one->destroying) cells.push_back(one->slot->position);

  for (const Ref<SlotRenderer>& floorTemplate : {slotRenderer, slotRendererFront}) {
    if (!floorTemplate) continue;
    const std::vector<SlotRenderer*> living = ILiveContent::GetAll<SlotRenderer>(nullptr, floorTemplate);
    SlotRenderer* floor = living.empty() ? Content::Emit(floorTemplate) : living.front();
    floor->object->SetParent(*BoardContents::sceneFolder, SceneObject::Keeping::Local);
    // Runs with an empty list too, so that the floor is told when its last cell has gone.
    floor->Rebuild(cells);
  }
}
