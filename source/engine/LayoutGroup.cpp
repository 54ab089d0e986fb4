/*
 * Sizes and places the children of layout groups, going down the tree before coming back up.
 * LayOut gives each child its size, lets the groups below that child lay themselves out, and only
 * then splits the children into lines, fits its own rectangle and places them. LayOutAll starts
 * only at groups with no enabled group above them, since those reach the nested ones themselves.
 * The numbers that a layout rested on stay in laidOut, and a frame that finds the same numbers
 * places nothing.
 */
#include "engine/LayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"

template struct Registered<LayoutGroup>;

namespace {

RunState<std::vector<Ref<LayoutGroup>>> groups;

// Looks at all ancestors, not just the parent, because LayOutGroupsIn also passes through objects
// that have no group.
bool IsLaidOutByOther(const LayoutGroup& group) {
  for (const SceneObject* above = group.object->Parent(); above; above = above->Parent())
    if (const auto* other = above->Get<LayoutGroup>(); other && other->IsActiveAndEnabled()) return true;
  return false;
}

}  // namespace

// Children side by side; a column has one child a line.
struct LayoutGroup::Line {
  std::vector<SceneObject*> children;
  Vector2 size;
};

void LayoutGroup::Describe(Fields& f) {
  f("way", way)("spacing", spacing)("paddingMin", paddingMin)("paddingMax", paddingMax)("align", align);
  f("cellSize", cellSize)("columns", columns)("fitWidth", fitWidth)("fitHeight", fitHeight)("fitTexts", fitTexts);
  f("shrinks", shrinks);
}

void LayoutGroup::OnEnable() {
  // A real basis holds at least ten numbers, so an empty one differs from it and the next layout
  // places the children.
  laidOut.clear();
  groups->push_back(this);
}
void LayoutGroup::OnDisable() { std::erase(*groups, this); }

void LayoutGroup::LayOutAll() {
  // Goes over a copy, so that the loop stays valid if a layout enables or disables a group and so
  // changes the list.
  for (const Ref<LayoutGroup>& group : std::vector(*groups))
    if (group && !group->object->IsDoomed() && !IsLaidOutByOther(*group)) group->LayOut(false);
}

void LayoutGroup::LayOutNow() { LayOut(true); }

void LayoutGroup::LayOut(bool always) {
  const std::vector<SceneObject*> shown = Shown();
  for (SceneObject* child : shown) {
    auto* text = fitTexts ? child->Get<Text>() : nullptr;
    // Each axis is chosen by itself: a cellSize of 100, 0 makes the child 100 wide and leaves its
    // height as it was, or as its text needs it.
    Vector2 size = text ? text->PreferredSize() : child->Rect()->Size();
    if (cellSize.x > 0) size.x = cellSize.x;
    if (cellSize.y > 0) size.y = cellSize.y;
    child->Rect()->SetSize(size);
    // Has to come before Lines reads the sizes: a group on the child itself may fit the child's
    // rectangle here.
    LayOutGroupsIn(*child, always);
  }
  // Without a rectangle there is no room to place children in, but they have their sizes and the
  // groups below are done.
  if (!object->Rect()) return;

  const std::vector<Line> lines = Lines(shown);
  // Lines of 100 x 20 and 80 x 30 with a spacing of 5 need 100 x 55. Without lines, the unsigned
  // size less one would wrap to a huge number.
  Vector2 needed{0, spacing.y * static_cast<float>(lines.empty() ? 0 : lines.size() - 1)};
  for (const Line& line : lines) needed = {std::max(needed.x, line.size.x), needed.y + line.size.y};
  Fit(needed + paddingMin + paddingMax);

  // Read after Fit, so that the basis holds the size that Place will work with.
  const Vector2 size = object->Rect()->Size();
  std::vector<float> basis{size.x,  size.y,       spacing.x,    spacing.y,    align.x,
                           align.y, paddingMin.x, paddingMin.y, paddingMax.x, paddingMax.y};
  for (SceneObject* child : shown) {
    const Vector2 childSize = child->Rect()->Size();
    // The index makes a swap of two children of equal size count as a change.
    basis.insert(basis.end(), {childSize.x, childSize.y, static_cast<float>(child->SiblingIndex())});
  }
  if (!always && basis == laidOut) return;
  laidOut = std::move(basis);
  Place(lines, needed);
}

// The outermost groups there; they lay out those further below.
void LayoutGroup::LayOutGroupsIn(SceneObject& below, bool always) {
  auto* group = below.Get<LayoutGroup>();
  if (group && group->IsActiveAndEnabled()) return group->LayOut(always);
  for (SceneObject* child : below.Children())
    if (child->IsActive()) LayOutGroupsIn(*child, always);
}

std::vector<SceneObject*> LayoutGroup::Shown() const {
  std::vector<SceneObject*> shown = object->Children();
  std::erase_if(shown, [](SceneObject* child) { return !child->IsActive() || child->IsDoomed() || !child->Rect(); });
  return shown;
}

std::vector<LayoutGroup::Line> LayoutGroup::Lines(const std::vector<SceneObject*>& shown) const {
  std::size_t perLine = way == Way::Row ? shown.size() : 1;
  if (way == Way::Grid) {
    // A line of n cells has only n - 1 gaps, so one spacing is added to the room. At a width of
    // 320 without padding, cells of 100 and a spacing of 10 give 330 / 110 = 3 a line. The 0.001
    // keeps a quotient that rounding left just below 3 from becoming 2, and a line takes at least
    // one cell even where none fits.
    const float room = object->Rect()->Size().x - paddingMin.x - paddingMax.x + spacing.x,
                cell = cellSize.x + spacing.x;
    perLine = static_cast<std::size_t>(std::max(1, columns > 0 ? columns
                                                   : cell > 0  ? static_cast<int>(room / cell + 0.001f)
                                                               : 1));
  }
  std::vector<Line> lines;
  for (SceneObject* child : shown) {
    if (lines.empty() || lines.back().children.size() == perLine) lines.emplace_back();
    Line& line = lines.back();
    const Vector2 size = child->Rect()->Size();
    // A line is as high as its highest child, and spacing counts only between children, not before
    // the first.
    line.size = {line.size.x + size.x + (line.children.empty() ? 0 : spacing.x), std::max(line.size.y, size.y)};
    line.children.push_back(child);
  }
  return lines;
}

void LayoutGroup::Fit(Vector2 needed) {
  Vector2 size = object->Rect()->Size();
  if (fitWidth) size.x = needed.x;
  if (fitHeight) size.y = needed.y;
  if (fitWidth || fitHeight) object->Rect()->SetSize(size);
}

void LayoutGroup::Place(const std::vector<Line>& lines, Vector2 needed) {
  Box room = object->Rect()->LocalBox();
  room = {room.min + paddingMin, room.max - paddingMax};
  // The children keep their full sizes, and the object as a whole is scaled: a room of 200 x 100
  // for a need of 400 x 100 gives 0.5. With room enough the scale goes back to 1.
  if (shrinks && !lines.empty())
    object->SetLocalScale(std::min({1.f, room.Size().x / needed.x, room.Size().y / needed.y}));
  // Heights grow upwards and lines are placed from the top down. With a room of 100, a need of 60
  // and align.y 0.5, the first line starts 20 below the top. If the need is greater than the room,
  // the difference is negative and the lines stick out.
  float top = room.max.y - (room.Size().y - needed.y) * (1 - align.y);
  for (const Line& line : lines) {
    // The last line of a grid stands under the others.
    const float width = way == Way::Grid ? needed.x : line.size.x;
    float left = room.min.x + (room.Size().x - width) * align.x;
    for (SceneObject* child : line.children) {
      const Vector2 size = child->Rect()->Size();
      // A child lower than its line is aligned within it: 20 in a line of 30 stands 5 above the
      // line's bottom at 0.5.
      const float bottom = top - line.size.y + (line.size.y - size.y) * align.y;
      // The position is that of the pivot, so the pivot's share of the size is added to the lower
      // left corner.
      child->SetLocalPosition(Vector2{left, bottom} + size * child->Rect()->pivot);
      left += size.x + spacing.x;
    }
    top -= line.size.y + spacing.y;
  }
}
