/*
 * Checks how rich text is parsed and how Text lays it out: line breaks, shrinking, alignment,
 * marks and fallback fonts. Show turns parsed characters into a short string that can be compared,
 * and the Fixture holds one Text in a box that the tests resize. Its Letters makes a new layout
 * from the text's current fields, so a test changes a field and then measures again.
 */
#include <algorithm>
#include <cmath>

#include "GameFixture.h"
#include "engine/Font.h"
#include "engine/Rectangle.h"
#include "engine/RichText.h"
#include "engine/SceneObject.h"
#include "engine/TextLayout.h"

namespace {

// The characters with marks for their look: * bold, + larger, # coloured, @ a picture.
std::string Show(std::string_view text, bool raw = false) {
  std::string shown;
  for (const RichText::Character& character : RichText::Parse(text, raw)) {
    // The marks come in this fixed order before their character, so a large coloured b reads
    // "+#b". Whatever lies outside ASCII becomes a question mark.
    if (character.bold) shown += '*';
    if (character.scale > 1) shown += '+';
    if (character.color) shown += '#';
    shown += character.sprite ? '@' : character.code < 128 ? static_cast<char>(character.code) : '?';
  }
  return shown;
}

struct Fixture : Game {
  Fixture() {
    SceneObject* object = SceneObject::Make("text");
    // The box lies around the origin, so its edges are at -200 and 200 across and at -100 and 100
    // in height; the alignment test counts on that.
    object->Add<Rectangle>()->SetSize({400, 200});
    text = object->Add<Text>();
    text->fontSize = 50;
  }

  std::vector<TextLayout::Letter> Letters() { return TextLayout(*text, text->Bounds()).Letters(); }

  Text* text;
};

}  // namespace

TEST_CASE("tags change the look of what they enclose") {
  CHECK(Show("a<b>b</b>c") == "a*bc");
  // Tags needn't be nested: the colour ends at its closing tag while the size goes on to c.
  CHECK(Show("<color=#f00>a<size=200%>b</color>c</size>d") == "#a+#b+cd");
  CHECK(Show("<sprite name=\"gem\"> 5<sprite=gem><sprite name=nothing>") == "@ 5@");
  // What isn't a known tag stays in the text as written, whereas a known closing tag without its
  // opening one vanishes, as the next check shows.
  CHECK(Show("1 < 2 > 0 <3 <unknown> </i>") == "1 < 2 > 0 <3 <unknown> </i>");
  CHECK(Show("</b><b>a") == "*a");
  CHECK(Show("<b>a</b>", true) == "<b>a</b>");
  // Two well-formed UTF-8 sequences, of two and four bytes, give one character each; so do the
  // stray byte and the sequence cut off at the end.
  CHECK(Show("\xC3\xA9\xF0\x9F\x98\x80\xFF\xC3") == "????");
  CHECK(RichText::Parse("<color=red>a", false)[0].color == Color::Parse("red", {}));
}

TEST_CASE_FIXTURE(Fixture, "lines break at blanks, at line ends, and inside words that are too long") {
  text->text = "one two three four five six";
  CHECK(text->LineCount() == 2);
  text->text = "one\n\nthree";
  CHECK(text->LineCount() == 3);
  // Without a blank to break at, the word itself has to be split.
  text->text = std::string(60, 'm');
  CHECK(text->LineCount() > 2);
  CHECK(text->PreferredSize().x <= 400);
  text->wrap = false;
  CHECK(text->LineCount() == 1);
  CHECK(text->PreferredSize().x > 400);
  text->text = "";
  CHECK(text->PreferredSize().x == 0);
}

TEST_CASE_FIXTURE(Fixture, "a text keeps its lines in a box of just the size that it wants") {
  text->text = "This counts for the tournament once you win the level.";
  text->align = Text::Align::Center;
  text->font = "Fredoka-500";
  // Half steps are exact in a float, so the loop meets the same 36 sizes each time, from 28 to
  // 45.5.
  for (text->fontSize = 28; text->fontSize < 46; text->fontSize += 0.5f) {
    CAPTURE(text->fontSize);
    text->object->Rect()->SetSize({450, 0});
    const int lines = text->LineCount();
    // The box is now just as wide as the longest line. A width that came out slightly too small
    // would push a word onto a further line.
    text->object->Rect()->SetSize(text->PreferredSize());
    CHECK(text->LineCount() == lines);
  }
}

TEST_CASE_FIXTURE(Fixture, "no last word of a centred paragraph stands alone") {
  text->align = Text::Align::Center;
  text->font = "Fredoka-500";
  text->fontSize = 40;
  text->object->Rect()->SetSize({520, 180});
  text->text = "Surprise furniture for the contest: 1\nOther surprise furniture: 2";
  REQUIRE(text->LineCount() == 3);
  const auto letters = Letters();
  // Letters whose lower edges differ by less than 20 count as one line, which leaves room for
  // descenders. The expected number is 8 + 9 = 17, as blanks have no letters: "for" moves down to
  // keep the 1 company.
  const std::ptrdiff_t inFirstLine = std::ranges::count_if(letters, [&](const TextLayout::Letter& letter) {
    return std::abs(letter.box.min.y - letters[0].box.min.y) < 20;
  });
  CHECK(inFirstLine == static_cast<std::ptrdiff_t>(std::string_view("Surprisefurniture").size()));
}

TEST_CASE_FIXTURE(Fixture, "a text shrinks to fit, but not below its smallest size") {
  text->text = "Settings and sounds";
  text->object->Rect()->SetSize({300, 60});
  CHECK(text->PreferredSize().y > 60);
  // The limit is a share of fontSize: 0.5 lets the text go from 50 down to 25, which fits, while
  // 0.95 stops at 47.5, which is still too large.
  text->smallest = 0.5f;
  CHECK(text->LineCount() == 1);
  CHECK(text->PreferredSize().x <= 300);
  text->smallest = 0.95f;
  CHECK(text->PreferredSize().y > 60);
}

TEST_CASE_FIXTURE(Fixture, "characters stand where the alignment says, or run from the right") {
  text->text = "ab";
  text->align = Text::Align::TopLeft;
  CHECK(Letters()[0].box.min.x < -190);
  CHECK(Letters()[0].box.max.x < Letters()[1].box.max.x);
  CHECK(Letters()[0].box.max.y > 50);
  text->align = Text::Align::BottomRight;
  CHECK(Letters()[1].box.max.x > 190);
  CHECK(Letters()[0].box.min.y < -50);
  text->rightToLeft = true;
  CHECK(Letters()[0].box.max.x > Letters()[1].box.max.x);
}

TEST_CASE_FIXTURE(Fixture, "accents of their own stand over the middle of their letter") {
  const auto distance = [this] { return std::abs(Letters()[0].box.Center().x - Letters()[1].box.Center().x); };
  text->text = "\u0633\u064B";
  CHECK(distance() < 4);
  // The mark now comes before its letter and the text runs from the right; the two must still
  // share a middle.
  text->text = "\u064B\u0633";
  text->rightToLeft = true;
  CHECK(distance() < 4);
}

TEST_CASE_FIXTURE(Fixture, "characters that the font lacks come from the fallback fonts, or a sign stands there") {
  // Recognises the replacement sign by its width, which is exactly equal when the same glyph is
  // measured twice. It leaves that sign in the text, so a caller has to set its own text again.
  const auto isUnknown = [this](const char* written) {
    text->text = written;
    const float width = Letters().at(0).box.Size().x;
    text->text = "\uFFFD";
    return width == Letters().at(0).box.Size().x;
  };
  text->text = "\u0645\u0631";
  CHECK(Letters().size() == 2);
  text->text = "\u2764\uFE0F\U0001F44D";  // a heart, what makes it red, and a thumb
  CHECK(Letters().size() == 2);
  CHECK_FALSE(isUnknown("\U0001F44D"));
  CHECK(isUnknown("\u3055"));  // Japanese, whose font comes later
  // With this shorter list the Arabic letter has no font left, so it is the list that decides what
  // can be shown.
  Font::SetFallbacks({"Fredoka-600", "NotoSans"});
  CHECK(isUnknown("\u0645"));
}
