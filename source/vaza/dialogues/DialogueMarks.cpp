/*
 * Puts frames and hands on whatever a line of dialogue names and keeps them there while it moves.
 * Show() drops the signs of the line before, copies the two model objects for the targets it
 * finds, and places the copies; OnLateFrame() repeats the placing alone. Frames are made before
 * anything is placed, because a hand stands further off when there is a frame.
 */
#include "vaza/dialogues/DialogueMarks.h"

#include <algorithm>

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Utilities.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<DialogueMarks>;

namespace {

constexpr float frameScale = 1.2f;

// Where the hand stands, seen from what it points at, and how it is turned.
struct Way {
  Vector2 side;
  float rotation;
};
// Indexed by the number of a DialogueArrow, so the order has to follow the enum. LEFT puts the
// hand on the right of the target, turned by 180; the empty first entry belongs to AUTO, which
// DirectionOf() never returns.
constexpr Way ways[]{{}, {{1, 0}, 180}, {{-1, 0}, 0}, {{0, -1}, 90}, {{0, 1}, 270}};  // as in DialogueArrow

// It stays on the screen with all four sides, also around what stands in a corner.
Box FrameAround(const Box& target) {
  constexpr Vector2 width{16, 16};
  // A target of 100 x 50 gets a box of 120 x 60, cut where it would come nearer than 16 units to
  // an edge.
  return Box::Around(target.Center(), target.Size() * frameScale).Cut(Box::Around({}, Screen::Size() - width * 2));
}

// A direction named in the table wins, in capitals or not; an empty or unknown name stays AUTO and
// is decided by where the target is at this moment.
DialogueArrow DirectionOf(const DialogueDataRow& line, const SceneObject& target) {
  DialogueArrow direction = DialogueArrow::AUTO;
  for (const auto [number, name] : EnumMembers<DialogueArrow>())
    if (Utilities::ToLower(name) == Utilities::ToLower(line.ArrowDirection)) direction = DialogueArrow(number);
  if (direction != DialogueArrow::AUTO) return direction;
  const Vector2 place = Camera::OnScreen(target).Center() / 100;
  return DialogueMarks::GetArrowAutoPosition(place.x, place.y);
}

}  // namespace

void DialogueMarks::Describe(Fields& f) { f("highlight", highlight)("arrow", arrow); }

// The sides are tested before top and bottom: (-5, 3) gives LEFT, (0, 3) gives UP, and the exact
// middle gives RIGHT.
DialogueArrow DialogueMarks::GetArrowAutoPosition(float x, float y) {
  if (x < -4) return DialogueArrow::LEFT;
  if (x > 4) return DialogueArrow::RIGHT;
  if (y < -2.5f) return DialogueArrow::DOWN;
  if (y > 2.5f) return DialogueArrow::UP;
  return x < 0 ? DialogueArrow::LEFT : DialogueArrow::RIGHT;
}

bool DialogueMarks::HasArrow() const { return !arrows.empty(); }

void DialogueMarks::Clear() {
  for (SceneObject* model : {highlight.Get(), arrow.Get()}) ClearRows(*model);
  frames.clear();
  arrows.clear();
}

void DialogueMarks::Show(const DialogueDataRow& line) {
  Clear();
  SetHighlight(line);
  SetArrows(line);
  Place();
}

SceneObject* DialogueMarks::AddSign(SceneObject& model, SceneObject& target, std::vector<Mark>& marks) {
  SceneObject* sign = CopyRow(model);
  sign->SetActive(true);
  marks.push_back({&target, sign});
  return sign;
}

// The first frame darkens all around it; further ones are frames alone.
void DialogueMarks::SetHighlight(const DialogueDataRow& line) {
  for (const std::string& path : line.Highlight) {
    const std::vector<SceneObject*> targets = DialogueManager::GetSceneObjects(path);
    if (targets.empty() && !path.empty()) Log::Warning("Item not found for highlight: " + path);
    for (SceneObject* target : targets) {
      // Read before AddSign() adds to the frames; afterwards it would be false for the first one
      // too, and nothing would go dark.
      const bool isFirst = frames.empty();
      SceneObject* frame = AddSign(*highlight, *target, frames);
      frame->Find("Dark")->SetActive(isFirst);
      frame->SetLocalScale(frameScale);
      if (line.IsAsserted) TweenScale(frame, 1.7f, 0.75f).Loop(true).RealTime();
    }
  }
}

// Of the first path only the last object gets a hand: it stands for all of its kind.
void DialogueMarks::SetArrows(const DialogueDataRow& line) {
  for (std::size_t i = 0; i < line.Arrow.size(); ++i) {
    std::vector<SceneObject*> targets = DialogueManager::GetSceneObjects(line.Arrow[i]);
    if (targets.empty()) Log::Warning("Item not found for showing arrow. Item name: " + line.Arrow[i]);
    if (i == 0 && targets.size() > 1) targets = {targets.back()};
    for (SceneObject* target : targets) {
      SceneObject* hand = AddSign(*arrow, *target, arrows);
      // AddSign() has just appended this hand, so back() is its mark. The direction is kept from
      // here on, even when the target moves.
      arrows.back().direction = DirectionOf(line, *target);
      const Vector2 scale = Utilities::ToVector2(line.ArrowScale);
      if (scale != Vector2()) hand->SetLocalScale(scale);
      // The child swings, not the hand itself, whose position Place() overwrites on each late
      // frame.
      TweenX(hand->Children().front(), -20, 0.5f).Loop(true).RealTime();
    }
  }
}

void DialogueMarks::OnLateFrame() { Place(); }

void DialogueMarks::Place() {
  for (const Mark& mark : frames) {
    if (!mark.target) continue;
    const Box box = FrameAround(Camera::OnScreen(*mark.target));
    mark.sign->Rect()->anchoredPosition = box.Center();
    // The frame is already scaled by frameScale, so the size is divided by it: a box 120 wide
    // needs a rectangle of 100.
    mark.sign->Rect()->SetSize(box.Size() / frameScale);
  }
  const float gap = frames.empty() ? -32 : 32;  // beside a frame; without one the finger lies on what is meant
  for (const Mark& mark : arrows) {
    if (!mark.target) continue;
    const Box box = Camera::OnScreen(*mark.target);
    const Way& way = ways[static_cast<int>(mark.direction)];
    // For a target 100 wide, a hand at its side stands 60 + 32 = 92 from the centre with a frame,
    // and 50 - 32 = 18 without.
    const Vector2 edge = box.Size() / 2 * (frames.empty() ? 1 : frameScale) + Vector2{gap, gap};
    mark.sign->Rect()->anchoredPosition = box.Center() + way.side * edge;
    mark.sign->SetLocalRotation(way.rotation);
  }
}
