/*
 * Swaps left and right for an object's direct children whenever the language changes between
 * Arabic and another; isTurned holds the present state, so Refresh can run at creation and on each
 * table change without turning twice.
 */
#include "shell/language/Mirrored.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"

template struct Registered<Mirrored>;

void Mirrored::Describe(Fields& f) { f("isTurned", isTurned); }

void Mirrored::OnCreate() {
  Refresh();
  if (auto* table = LocalizationTable::Instance()) table->changed.Add(this, &Mirrored::Refresh);
}

void Mirrored::Refresh() {
  if (isTurned == Utilities::IsCurrentLanguageArabic()) return;
  isTurned = !isTurned;
  Turn(*object);
}

void Mirrored::Turn(const SceneObject& row) {
  for (SceneObject* child : row.Children()) {
    Rectangle& place = *child->Rect();
    // Kept, as anchorMin.x is overwritten before anchorMax.x needs it: anchors 0.1 to 0.4 become
    // 0.6 to 0.9.
    const float left = place.anchorMin.x;
    place.anchorMin.x = 1 - place.anchorMax.x;
    place.anchorMax.x = 1 - left;
    place.pivot.x = 1 - place.pivot.x;
    place.anchoredPosition.x = -place.anchoredPosition.x;
    if (auto* group = child->Get<LayoutGroup>()) group->align.x = 1 - group->align.x;
  }
}
