/*
 * Runs a text field of one line: focus, pointer, keys, and how the line is drawn. Edits go to
 * line, and Show rebuilds from it what is seen; while the field is focused, OnFrame repeats Show
 * each frame, which keeps the blinking cursor and unfinished letters up to date. Measure records
 * in places where each typed character begins and ends, and pointer, arrow keys and cursor all
 * work from that. The focus is one reference shared by all fields, so taking it ends it for the
 * field that had it.
 */
#include "engine/TextInput.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/RichText.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/TextMarks.h"
#include "engine/World.h"

template struct Registered<TextInput>;

namespace {

RunState<Ref<TextInput>> focused;

// Another program may have put anything there.
bool IsText(std::string_view text) {
  // U+FFFD is what decoders put for bytes they can't read. A text that really contains this
  // character is refused as well.
  constexpr char32_t wrong = 0xFFFD;
  return std::ranges::none_of(RichText::Parse(text, true), [](const auto& one) { return one.code == wrong; });
}

}  // namespace

void TextInput::Describe(Fields& f) {
  f("value", line.text)("text", text)("marks", marks)("placeholder", placeholder)("limit", limit);
  f("interactable", interactable)("isSecret", isSecret)("isName", isName);
}

void TextInput::OnEnable() { Show(); }
void TextInput::OnDisable() { Unfocus(); }

void TextInput::SetValue(std::string_view newValue) {
  EditedLine next;
  next.Put(newValue, limit);
  // Compared after the limit has cut the new value, so setting a text that is too long twice calls
  // changed only once.
  if (next.text == line.text) return;
  line = next;
  if (!IsFocused()) line.MoveTo(0, false);
  Show();
  changed(line.text);
}

// --- Who is typed into

bool TextInput::IsFocused() const { return *focused == this; }

void TextInput::Focus() {
  if (IsFocused()) return;
  // The other field has to finish first, since its unfinished letters are taken there and would
  // otherwise end up in this one.
  if (*focused) (*focused)->Unfocus();
  *focused = this;
  line.Select(0, line.Length());
  Show();
}

void TextInput::Unfocus() {
  if (!IsFocused()) return;
  // Letters still being composed are kept as if typed, so this may call changed.
  if (const std::string unfinished = Input::TakeUnfinished(); !unfinished.empty()) Put(unfinished);
  *focused = nullptr;
  line.MoveTo(0, false);  // a long text shows its beginning
  Show();
}

// In the order of the tree, and round. Only those that a tap would reach.
void TextInput::FocusNext(int by) {
  std::vector<TextInput*> fields = World::FindAll<TextInput>();
  std::erase_if(fields, [this](const TextInput* field) {
    const SceneObject* front = Input::ObjectAt(Camera::OnScreen(*field->object).Center());
    // This field stays in even if it can't be tapped, so that its own place is found and the count
    // isn't zero.
    return field != this && !(field->WantsPointer() && front && front->IsBelow(field->object));
  });
  const auto own = static_cast<int>(std::ranges::find(fields, this) - fields.begin());
  const int count = static_cast<int>(fields.size());
  // Adding count keeps the remainder from going negative: from field 0 of 3, a step of -1 gives (0
  // - 1 + 3) % 3 = 2.
  fields[static_cast<std::size_t>((own + by + count) % count)]->Focus();
}

// --- The mouse

bool TextInput::WantsPointer() const { return interactable && CanvasGroup::LetsInteract(*object); }

// Pressed twice, a word is selected.
void TextInput::OnPointerDown(const PointerEvent& event) {
  constexpr double pause = 0.4;
  // The first press on a name leaves all of it selected, so that typing replaces it.
  if (isName && !IsFocused()) return Focus();
  const std::size_t place = PlaceAt(event.position);
  const double before = std::exchange(pressedAt, Clock::RealTime());
  // Worked out before Focus, which selects the whole line and may shift the text under the
  // pointer. The first press left the cursor at its place, so an equal place means that both hit
  // the same spot.
  const bool isDouble = IsFocused() && before >= 0 && pressedAt - before < pause && place == line.cursor;
  Focus();
  // Off after a double press, else OnFrame would drag the selected word away.
  isDragging = !isDouble;
  if (isDouble) return line.Select(line.Skip(place, -1, false), line.Skip(place, 1, false));
  line.MoveTo(place, false);
}

std::size_t TextInput::PlaceAt(Vector2 point) const {
  // While letters are unfinished, places describes the line with them in it, and its indices don't
  // fit line.
  if (!text || !Input::UnfinishedText().text.empty()) return line.cursor;
  const float x = (text->object->WorldMatrix().Inverse() * (point / Camera::canvasUnits)).x;
  std::size_t nearest = 0;
  // There is one more place than characters. With characters at 0 to 10 and 10 to 30, the places
  // lie at 0, 10 and 30, and x = 22 gives place 2.
  for (std::size_t i = 1; i <= places.size(); ++i)
    if (std::abs(CursorAt(i) - x) < std::abs(CursorAt(nearest) - x)) nearest = i;
  return nearest;
}

// --- The keyboard

void TextInput::OnFrame() {
  if (!IsFocused()) return;
  if (Input::WentDown() && !Input::IsOver(*object)) return Unfocus();
  const std::size_t before = line.cursor;
  isDragging = isDragging && Input::IsDown();
  // Not in the frame of the press itself, which OnPointerDown handles.
  if (isDragging && !Input::WentDown()) line.MoveTo(PlaceAt(Input::Position()), true);
  for (const Input::Stroke& stroke : Input::TakeStrokes()) Take(stroke);
  // Restarts the blinking, so that a cursor that moves stays visible.
  if (line.cursor != before) movedAt = Clock::RealTime();
  // A stroke such as Tab may have passed the focus on, and Unfocus has drawn this field already.
  if (IsFocused()) Show();
}

void TextInput::Take(const Input::Stroke& stroke) {
  if (!stroke.text.empty()) return Put(stroke.text);
  const std::size_t cursor = line.cursor;
  using enum Input::Key;
  switch (stroke.key) {
    case Left: return Step(-1, stroke.withShift);
    case Right: return Step(1, stroke.withShift);
    case WordLeft: return StepOverWord(-1, stroke.withShift);
    case WordRight: return StepOverWord(1, stroke.withShift);
    case Home: return line.MoveTo(0, stroke.withShift);
    case End: return line.MoveTo(line.Length(), stroke.withShift);
    // At the start the range is empty and nothing happens. Backspace takes one character, so it
    // can remove just an accent, while Delete goes to the next place where the cursor may stand.
    case Backspace: return Erase(cursor - std::min<std::size_t>(cursor, 1), cursor);
    case Delete: return Erase(cursor, Neighbour(1));
    case SelectAll: return line.Select(0, line.Length());
    case Copy: return CopySelected();
    case Cut: return CutSelected();
    case Paste: return PasteCopied();
    case Tab: return FocusNext(stroke.withShift ? -1 : 1);
    case Return: return confirmed();
    case Escape: return;
  }
}

void TextInput::Put(std::string_view typed) {
  const std::string before = line.text;
  line.Put(typed, limit);
  Show();
  if (line.text != before) changed(line.text);
}

// A selection takes precedence over the range. Putting in nothing then removes whatever is
// selected.
void TextInput::Erase(std::size_t from, std::size_t to) {
  if (!line.HasSelection()) line.Select(from, to);
  Put({});
}

void TextInput::CopySelected() const {
  if (line.HasSelection() && !isSecret) Device::SetClipboard(line.Selected());
}

void TextInput::CutSelected() {
  // A secret line is left alone altogether, as cutting would remove text that CopySelected doesn't
  // copy.
  if (!line.HasSelection() || isSecret) return;
  CopySelected();
  Put({});
}

void TextInput::PasteCopied() {
  if (const std::string copied = Device::Clipboard(); IsText(copied)) Put(copied);
}

void TextInput::Step(int by, bool selects) {
  // Keys mean directions on the screen. In a line that reads to the left, the left arrow goes
  // forward in the text, and with a selection it goes to its end.
  if (readsLeft) by = -by;
  if (line.HasSelection() && !selects) return line.MoveTo(by < 0 ? line.Begin() : line.End(), false);
  line.MoveTo(Neighbour(by), selects);
}

void TextInput::StepOverWord(int by, bool selects) {
  if (readsLeft) by = -by;
  // First over what lies between words, then over the word itself, so the cursor stops at the
  // word's far edge.
  line.MoveTo(line.Skip(line.Skip(line.cursor, by, true), by, false), selects);
}

// The cursor doesn't stand within what is drawn as one.
std::size_t TextInput::Neighbour(int by) const {
  std::size_t place = line.cursor;
  do {
    if (place == (by < 0 ? 0 : line.Length())) return place;
    place = by < 0 ? place - 1 : place + 1;
  } while (place < places.size() && place > 0 && places[place].begin == places[place].end);
  return place;
}

// --- What it looks like

void TextInput::Show() {
  EditedLine shown = line;
  std::size_t unfinishedEnd = 0;
  if (const auto& [letters, cursor] = Input::UnfinishedText(); IsFocused() && !letters.empty()) {
    // Goes into the copy only; line changes once the letters are finished. With "ab|cd", the
    // letters "xy" and their cursor at 1, "abxycd" is shown, with unfinishedEnd 4 and the cursor
    // at 3.
    shown.Put(letters);
    unfinishedEnd = shown.cursor;
    shown.MoveTo(line.Begin() + static_cast<std::size_t>(cursor), false);
  }
  if (placeholder) placeholder->object->SetActive(shown.text.empty());
  if (!text) return;
  // The order matters: measuring needs the text and its alignment, moving into sight needs the
  // measured places, and the marks need the shift that results.
  const ShapedLine shaped = Shape(shown);
  text->SetText(shaped.text);
  Align(shaped);
  Measure(shaped);
  MoveIntoSight(CursorAt(shown.cursor));
  ShowCursor(shown, unfinishedEnd);
}

ShapedLine TextInput::Shape(const EditedLine& shown) const {
  if (shape && !isSecret) return shape(shown.text);
  const std::size_t length = shown.Length();
  ShapedLine shaped{shown.text, std::vector<std::size_t>(length), std::vector<bool>(length)};
  std::iota(shaped.shown.begin(), shaped.shown.end(), 0);
  if (isSecret) shaped.text.clear();
  // One dot for each character, so that places and cursor still match the typed line.
  for (std::size_t i = 0; i < length && isSecret; ++i) shaped.text += "•";
  return shaped;
}

// Arabic begins at the right, and so does all that is typed into an Arabic game.
void TextInput::Align(const ShapedLine& shaped) {
  using enum Text::Align;
  // More than half have to run left: 3 of 5 do, 2 of 4 don't. An empty line doesn't, and then the
  // placeholder decides the side.
  readsLeft = 2 * std::ranges::count(shaped.runsLeft, true) > std::ssize(shaped.runsLeft);
  if (text->align != Left && text->align != Right) return;
  const bool beginsRight = readsLeft || (placeholder && placeholder->align == Right);
  text->align = beginsRight ? Right : Left;
}

void TextInput::Measure(const ShapedLine& shaped) {
  const std::vector<float> edges = text->Edges();
  // Characters that aren't drawn on their own keep this zero width, by which the loop below and
  // Neighbour know them.
  places.assign(shaped.runsLeft.size(), {edges.front(), edges.front()});
  for (std::size_t i = 0; i + 1 < edges.size() && i < shaped.shown.size(); ++i) {
    const std::size_t typed = shaped.shown[i];
    // Edges go from left to right, but a character that runs left begins at its right edge. With
    // edges 0, 10, 30 and two such letters, the first typed one gets {30, 10} and the second {10,
    // 0}.
    places[typed] = shaped.runsLeft[typed] ? Place{edges[i + 1], edges[i]} : Place{edges[i], edges[i + 1]};
  }
  // Accents, and letters that are drawn with the one before them.
  for (std::size_t i = 1; i < places.size(); ++i)
    if (places[i].begin == places[i].end) places[i].begin = places[i].end = places[i - 1].end;
}

float TextInput::CursorAt(std::size_t place) const {
  if (places.empty()) return text->Edges().front();
  // A cursor stands where the character before it ends, which holds for both directions.
  return place == 0 ? places.front().begin : places[std::min(place, places.size()) - 1].end;
}

void TextInput::MoveIntoSight(float cursor) {
  const Box room = text->Bounds();
  const std::vector<float> edges = text->Edges();
  const float toLeft = room.min.x - edges.front(), toRight = room.max.x - edges.back();
  // Only a line wider than its room is shifted, and no further than its ends. For a room from 0 to
  // 100 and a line from 0 to 150 the shift lies between -50 and 0.
  shift = toRight < toLeft ? std::clamp(shift, toRight, toLeft) : 0;
  // Moves just as far as the cursor needs: at 150 in that room it forces -50, while a cursor
  // already in sight leaves the shift as it was. The max keeps clamp's bounds in order when the
  // room is narrower than nothing.
  shift = std::clamp(shift, room.min.x - cursor, std::max(room.min.x, room.max.x) - cursor);
  text->object->Rect()->anchoredPosition.x = shift;
}

// Where it stands while the line is typed into, what is selected, and a line below letters that aren't finished.
void TextInput::ShowCursor(const EditedLine& shown, std::size_t unfinishedEnd) {
  if (!marks) return;
  marks->marks.clear();
  if (!IsFocused()) return;
  const Box room = text->Bounds();
  const float middle = room.Center().y, half = 0.6f * text->fontSize, thin = 0.08f * text->fontSize;
  const Box sight{room.min - Vector2{thin, half}, room.max + Vector2{thin, half}};
  const auto mark = [&](Place place, float low, float high, Color color) {
    // Begin lies right of end in characters that run left, hence min and max. The shift is added
    // because places are measured in the text's own space.
    const float from = std::min(place.begin, place.end) + shift, to = std::max(place.begin, place.end) + shift;
    marks->marks.push_back({Box{{from, low}, {to, high}}.Cut(sight), color});
  };
  for (std::size_t i = shown.Begin(); i < std::min(shown.End(), places.size()); ++i)
    mark(places[i], middle - half, middle + half, marks->color);
  for (std::size_t i = line.Begin(); i < std::min(unfinishedEnd, places.size()); ++i)
    mark(places[i], middle - half, middle - half + thin, text->color);
  const float cursor = CursorAt(shown.cursor);
  // Lit for the first half of each second since the last move.
  const bool isLit = std::fmod(Clock::RealTime() - movedAt, 1) < 0.5;
  if (isLit && !shown.HasSelection())
    mark({cursor - thin / 2, cursor + thin / 2}, middle - half, middle + half, text->color);
  // No shift is added here, as the text object has been moved by it and its matrix contains it.
  const Matrix toScreen = text->object->WorldMatrix();
  Input::ShowTypingAt({toScreen * Vector2{cursor, middle - half} * Camera::canvasUnits,
                       toScreen * Vector2{cursor + thin, middle + half} * Camera::canvasUnits});
}
