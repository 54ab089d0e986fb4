/*
 * Types, clicks and pastes into a text field and compares its value, its shown text and the place
 * of its cursor. The fixture puts one focused field on an empty canvas. Press and Drag feed events
 * to Input and then run frames, after which a test reads the result. Tests that need a second
 * field make it with MakeInput, which doesn't give it the focus.
 */
#include "GameFixture.h"
#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/TextMarks.h"
#include "shell/Constants.h"
#include "shell/language/RightToLeft.h"

namespace {

// A field of the game on an empty screen, which is typed into.
struct Field : Game {
  Field() {
    TextInput::shape = &Utilities::ShapeTyped;
    canvas->Add<Canvas>();
    // The canvas is there already, since its member initialiser runs before this body, and
    // MakeInput needs it as the parent.
    input = MakeInput({0, 0});
    input->Focus();
  }

  TextInput* MakeInput(Vector2 at) const {
    SceneObject* object = Templates::Make("Common/TextInput", canvas);
    object->Rect()->anchoredPosition = at;
    return object->Get<TextInput>();
  }

  // Keys by name, with Shift as in "+Left"; all else is letters.
  static void Press(const std::string& strokes) {
    std::istringstream words(strokes);
    for (std::string word; words >> word;) {
      // Also serves as the number of characters to skip: 1 for "+Left", 0 for "Left".
      const bool withShift = word.starts_with('+');
      const auto& keys = EnumMembers<Input::Key>();
      const auto key =
          std::ranges::find(keys, std::string_view(word).substr(withShift), [](auto& one) { return one.second; });
      // A word that names no key is typed as letters. So a key's name can't be typed as text, and
      // the blanks between words are never typed.
      if (key == keys.end()) {
        Input::FeedText(word);
        continue;
      }
      Input::FeedKey(static_cast<Input::Key>(key->first), true, withShift);
      Input::FeedKey(static_cast<Input::Key>(key->first), false);
    }
    Frames(0.05f);
  }

  // With the same point twice this is a click, and two such calls in a row make a double click.
  static void Drag(Vector2 from, Vector2 to) {
    for (const Vector2 point : {from, to}) {
      Input::FeedPointer(point, true);
      Frames(0.02f);
    }
    Input::FeedPointer(to, false);
    Frames(0.02f);
  }

  // Of the cursor on the screen, if it can be seen.
  float CursorX() const {
    const std::optional<Box> cursor = Input::TypingPlace();
    REQUIRE(cursor);
    // The cursor's middle has to stay within 202 of the field's centre on either side, so each
    // call also checks that the cursor hasn't left the field.
    CHECK(std::abs(cursor->Center().x) <= 230 - 28);
    return cursor->min.x;
  }

  SceneObject* canvas = SceneObject::Make("canvas");
  TextInput* input;
};

}  // namespace

TEST_CASE_FIXTURE(Field, "a line is edited as on any desktop") {
  struct Case {
    const char *before, *strokes, *after;
  };
  // Each case begins with the cursor at the end, where SetValue puts it: two steps left in "Mia"
  // lead behind the M, and o makes "Moia". In the last one the first b replaces the selected
  // letter, and the second finds the 20 places taken and is dropped.
  for (const auto& [before, strokes, after] : {
           Case{"Mia", "Left Left o", "Moia"},
           {"Mia", "Home Delete End Backspace", "i"},
           {"Mia", "Home Backspace End Delete", "Mia"},
           {"Zoë", "+Left é", "Zoé"},
           {"Mia", "Home +Right +Right L", "La"},
           {"Mia", "+Home Right s", "Mias"},
           {"Mia", "+Home Left s", "sMia"},
           {"Mia", "SelectAll Backspace Max", "Max"},
           {"Mia", "+Left Copy Left Paste", "Miaa"},
           {"Mia", "SelectAll Cut Paste Paste", "MiaMia"},
           {"to the moon", "WordLeft WordLeft big", "to bigthe moon"},
           {"to the moon", "Home WordRight +WordRight Backspace", "to moon"},
           {"aaaaaaaaaaaaaaaaaaaa", "Home +Right b b", "baaaaaaaaaaaaaaaaaaa"},
       }) {
    CAPTURE(before);
    CAPTURE(strokes);
    input->SetValue(before);
    Press(strokes);
    CHECK(input->Value() == after);
  }
}

TEST_CASE_FIXTURE(Field, "what is pasted is cut to the room there is, and comes in one line") {
  input->SetValue("Hello you");
  Device::SetClipboard("all\r\nof you who read this");
  // Four steps left lead behind "Hello". Nine of 20 places are taken, so 11 characters fit: "all
  // of you " with its last blank, the line break having become a single blank.
  Press("Left Left Left Left Paste");
  CHECK(input->Value() == "Helloall of you  you");
  CHECK(input->Value().size() == 20);
  Device::SetClipboard("secret\n");
  Press("SelectAll Paste");
  CHECK(input->Value() == "secret");
  // C3 begins a character of two bytes in UTF-8, and 28 can't be its second. Such text is refused
  // as a whole, and the selection stays too.
  Device::SetClipboard("\xC3\x28 broken");
  Press("SelectAll Paste");
  CHECK(input->Value() == "secret");
}

TEST_CASE_FIXTURE(Field, "a password can't be copied") {
  Device::SetClipboard("before");
  input->isSecret = true;
  input->SetValue("secret");
  // Cut must neither fill the clipboard nor remove the text.
  Press("SelectAll Copy Cut");
  CHECK(Device::Clipboard() == "before");
  CHECK(input->Value() == "secret");
  CHECK(input->text->text == "••••••");
}

TEST_CASE_FIXTURE(Field, "Arabic moves the way it reads") {
  input->SetValue("سلام");  // its third and second letter are written as one
  Press("Home");
  const float right = CursorX();
  Press("Left");
  CHECK(CursorX() < right);
  Press("Left");
  const float joined = CursorX();
  Press("Left");
  CHECK(CursorX() < joined);
  // The joined pair is one step and one deletion. Three Lefts have reached the end of the four
  // letters, two Rights lead back behind the first, and Delete takes both joined letters.
  Press("Right Right Delete");
  CHECK(input->Value() == "سم");
  Press("End Right +Left Backspace");
  CHECK(input->Value() == "س");
}

TEST_CASE_FIXTURE(Field, "Tab leads to the next field, whatever is typed at once") {
  TextInput* below = MakeInput({0, -200});
  // Tab must pass over this one, since it takes no input.
  MakeInput({0, 200})->interactable = false;
  std::string confirmed;
  below->confirmed.Add(below, [&] { confirmed = below->Value(); });
  // All of this is fed before any frame runs, so the focus has to move with the Tab itself, or
  // "secret" would land in the first field.
  Press("Mia Tab secret Return");
  CHECK(input->Value() == "Mia");
  CHECK(confirmed == "secret");
  Press("Tab Max +Tab Moritz");
  // A field entered by Tab has its old text replaced, so this isn't "MiaMax".
  CHECK(input->Value() == "Max");
  CHECK(below->Value() == "Moritz");
}

TEST_CASE_FIXTURE(Field, "a long line moves along with its cursor") {
  input->limit = 200;
  std::string line;
  while (line.size() < 200) line += "All work and no play. ";
  for (const char* language : {"EN", "AR"}) {
    Preferences::SetText(Constants::PP_LANGUAGE, language);
    input->SetValue(line);
    for (const char* way : {"End", "Left", "Home", "Right"}) {
      CAPTURE(way);
      for (int i = 0; i < 60; ++i) Press(way);
      // Called for its checks alone: the cursor must be visible and inside the field after 60
      // presses each way, in both directions of writing.
      CursorX();
    }
  }
}

TEST_CASE_FIXTURE(Field, "a click puts the cursor there, and a drag selects") {
  input->SetValue("Anna Wind");
  Press("Home Right Right");
  const float second = CursorX();
  Press("Right Right");
  const float fourth = CursorX();
  // Dragged from behind the fourth letter back to behind the second, which selects "na".
  Drag({fourth, 0}, {second, 0});
  Press("ja");
  CHECK(input->Value() == "Anja Wind");
  Drag({-220, 0}, {-220, 0});
  Press("I");
  CHECK(input->Value() == "IAnja Wind");
}

TEST_CASE_FIXTURE(Field, "a name that is there already is replaced by what is typed, and mended after a second click") {
  input->isName = true;
  // Neither getting the focus nor a first click keeps the old name from being replaced. The second
  // click sets the cursor, here at the very left, so "Ben" goes before "Anna".
  for (const auto& [clicks, name] : {std::pair(0, "Ben"), {1, "Ben"}, {2, "BenAnna"}}) {
    CAPTURE(clicks);
    input->Unfocus();
    input->SetValue("Anna");
    for (int click = 0; click < clicks; ++click) Drag({-220, 0}, {-220, 0});
    if (!clicks) input->Focus();
    Press("Ben");
    CHECK(input->Value() == name);
  }
}

TEST_CASE_FIXTURE(Field, "a double click selects the word below it") {
  input->SetValue("one two three");
  // The cursor is now behind "tw", so its place lies within the middle word.
  Press("Home WordRight Right Right");
  const Vector2 two{CursorX(), 0};
  Drag(two, two);
  Drag(two, two);
  Press("2");
  CHECK(input->Value() == "one 2 three");
}

TEST_CASE_FIXTURE(Field, "unfinished letters of an input method show, but don't count yet") {
  input->SetValue("ab");
  Press("Left");
  Input::FeedUnfinished({"にほ", 2});
  Frames(0.02f);
  CHECK(input->text->text == "aにほb");
  CHECK(input->Value() == "ab");
  Input::FeedUnfinished({});
  Press("日本");
  CHECK(input->Value() == "a日本b");
  Input::FeedUnfinished({"ご", 1});
  TextInput* other = MakeInput({0, 200});
  // Taking the focus away makes the unfinished letter count in the field that is left, and nothing
  // of it may appear in the new one.
  other->Focus();
  CHECK(input->Value() == "a日本ごb");
  Frames(0.02f);
  CHECK(other->text->text.empty());
  CHECK(!Input::TypingPlace());  // by which the window knows that the input method has to begin anew
  Input::FeedUnfinished({});
  Frames(0.02f);
  CHECK(Input::TypingPlace());
}
