/*
 * Lays a long list out in numbers and keeps real rows only for the items in view. Show sets the
 * heights, Measure turns them into tops and the content's size, and PutRows, called again late in
 * each frame, moves rows between the shown and the free ones as the list scrolls. Tops have to be
 * measured before PutRows searches them.
 */
#include "engine/RecycledList.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/ScrollView.h"

template struct Registered<RecycledList>;

void RecycledList::Describe(Fields& f) { f("row", row); }

void RecycledList::OnCreate() {
  if (row) row->SetActive(false);
}

void RecycledList::Show(int newCount, Fill newFill) {
  count = newCount;
  fill = std::move(newFill);
  heights.assign(static_cast<std::size_t>(count), row->Rect()->Size().y);
  Refresh();
}

float RecycledList::Height(int index) const { return heights.at(static_cast<std::size_t>(index)); }

float RecycledList::Top(int index) const { return tops.at(static_cast<std::size_t>(index)); }

// Rows that stay in view are moved and resized, but not filled again.
void RecycledList::SetHeight(int index, float height) {
  heights.at(static_cast<std::size_t>(index)) = height;
  Measure();
  PutRows();
}

// --- Where the items lie

// The column itself would look at each row again and again.
void RecycledList::Measure() {
  SceneObject& content = *row->Parent();
  auto* column = content.Get<LayoutGroup>();
  // Its spacing and margins are still read below, though it no longer lays out the rows.
  if (column) column->SetEnabled(false);
  const float spacing = column ? column->spacing.y : 0;
  tops.resize(heights.size() + 1);
  tops[0] = column ? column->paddingMax.y : 0;
  for (std::size_t i = 0; i < heights.size(); ++i) tops[i + 1] = tops[i] + heights[i] + spacing;
  // Each top includes the gap after the item before, so the gap after the last item is taken off
  // again.
  const float end = tops.back() - (count > 0 ? spacing : 0) + (column ? column->paddingMin.y : 0);
  content.Rect()->SetSize({content.Rect()->Size().x, end});
}

void RecycledList::ScrollTo(int index, float seconds) { object->Get<ScrollView>()->ScrollTo(Top(index), seconds); }

// --- The rows in view

void RecycledList::Refresh() {
  Measure();
  row->SetActive(false);
  // With all rows free, PutRows takes each one as new and fills it.
  for (Shown& one : shown) free.push_back(one.row);
  shown.clear();
  PutRows();
}

void RecycledList::Refresh(int index) {
  if (SceneObject* its = RowOf(index)) fill(*its, index);
}

SceneObject* RecycledList::RowOf(int index) const {
  const auto found = std::find_if(shown.begin(), shown.end(), [=](const Shown& one) { return one.index == index; });
  return found == shown.end() ? nullptr : found->row.Get();
}

void RecycledList::OnLateFrame() {
  // Before Show there are no tops to search.
  if (fill) PutRows();
}

void RecycledList::PutRows() {
  const float from = object->Get<ScrollView>()->ScrolledDown(), to = from + object->Rect()->Size().y;
  // The first item that ends below the upper edge, and the first that begins below the lower one.
  const auto first = std::upper_bound(tops.begin() + 1, tops.end(), from) - tops.begin() - 1;
  // Tops of 0, 60, 120 and 180, seen from 70 to 130, give first 1 and last 3, so items 1 and 2 are
  // shown.
  const auto last = std::lower_bound(tops.begin(), tops.end() - 1, to) - tops.begin();
  // Rows that left the view are freed first, so that the items coming in can use them at once.
  std::erase_if(shown, [&](const Shown& one) {
    if (one.index >= first && one.index < last) return false;
    free.push_back(one.row);
    return true;
  });
  for (int index = static_cast<int>(first); index < last; ++index) {
    SceneObject* its = RowOf(index);
    const bool isNew = !its;
    if (isNew) its = &TakeRow(index);
    Rectangle& place = *its->Rect();
    place.SetSize({place.Size().x, Height(index)});
    // From the content's upper edge down to the pivot: a top of 60, a height of 50 and a pivot of
    // 0.5 give -85.
    place.anchoredPosition.y = -tops[static_cast<std::size_t>(index)] - Height(index) * (1 - place.pivot.y);
    if (isNew) fill(*its, index);
  }
  // Hidden only now, when the rows that were needed again have been taken out.
  for (const Ref<SceneObject>& unused : free) unused->SetActive(false);
}

// Rows hang on the content's upper edge.
SceneObject& RecycledList::TakeRow(int index) {
  // The template is copied only when no row is free, so there are no more copies than were once
  // needed together.
  if (free.empty()) free.push_back(CopyRow(*row));
  SceneObject& taken = *free.back();
  free.pop_back();
  // Entered before it is filled, so that RowOf already finds it from within the fill function.
  shown.push_back({index, &taken});
  taken.Rect()->anchorMin.y = taken.Rect()->anchorMax.y = 1;
  taken.SetActive(true);
  return taken;
}
