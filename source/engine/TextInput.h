#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/EditedLine.h"
#include "engine/Event.h"
#include "engine/Input.h"
#include "engine/Pointer.h"
#include "engine/ShapedLine.h"

class Text;
class TextMarks;

// A line that players type into, as on any desktop: with a cursor, a selection and the clipboard. What is longer than
// the field moves along with the cursor.
class TextInput final : public Component, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;
  bool WantsPointer() const override;
  void OnPointerDown(const PointerEvent& event) override;

  Event<std::string> changed;
  Event<> confirmed;  // with Return

  const std::string& Value() const { return line.text; }
  void SetValue(std::string_view newValue);
  // What is typed goes to one field at a time, there in place of all that it holds.
  void Focus();
  void Unfocus();

  Ref<Text> text;
  Ref<TextMarks> marks;
  Ref<Text> placeholder;
  // How a line is drawn whose letters join or run from the right; as it was typed, if there is none.
  static inline ShapedLine (*shape)(std::string_view) = nullptr;
  int limit = 0;  // characters; 0 is no limit
  bool interactable = true;
  bool isSecret = false;  // shows a dot for each character, and gives none away
  bool isName = false;    // rather replaced than mended: the first tap selects all of it, too

 private:
  // Of a character as it is shown: where the cursor stands before and behind it.
  struct Place {
    float begin, end;
  };

  bool IsFocused() const;
  void FocusNext(int by);
  void Take(const Input::Stroke& stroke);
  void Put(std::string_view typed);
  void Step(int by, bool selects);
  void StepOverWord(int by, bool selects);
  void Erase(std::size_t from, std::size_t to);
  void CopySelected() const;
  void CutSelected();
  void PasteCopied();
  std::size_t Neighbour(int by) const;
  std::size_t PlaceAt(Vector2 point) const;

  void Show();
  ShapedLine Shape(const EditedLine& shown) const;
  void Align(const ShapedLine& shaped);
  void Measure(const ShapedLine& shaped);
  float CursorAt(std::size_t place) const;
  void MoveIntoSight(float cursor);
  void ShowCursor(const EditedLine& shown, std::size_t unfinishedEnd);

  EditedLine line;
  std::vector<Place> places;
  bool readsLeft = false;  // as Arabic does
  float shift = 0;         // of the text within its field
  double movedAt = 0;      // the cursor, last
  double pressedAt = -1;   // by the mouse, last
  bool isDragging = false;
};
