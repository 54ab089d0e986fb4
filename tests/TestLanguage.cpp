/*
 * Checks that the game can be read in each of its languages: Arabic is shaped and turned, Japanese
 * wraps where it may, keys have texts, and texts fit their places. Some cases call the text
 * functions directly, others scan the assets and sources, and others start a whole game through
 * Pilot on a device set to a language. Arabic occurs in two orders, as it is written and as it is
 * drawn from left to right, and many checks are about which of the two a text must be in.
 */
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "CloudGame.h"
#include "GameFixture.h"
#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/DataBundles.h"
#include "backend/bundles/LanguagePack.h"
#include "cloud/simulated/Names.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Font.h"
#include "engine/Preferences.h"
#include "engine/Rectangle.h"
#include "engine/Resources.h"
#include "engine/RichText.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/TextLayout.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "pilot/Pilot.h"
#include "services/LocalNotificationManager.h"
#include "shell/Constants.h"
#include "shell/Settings.h"
#include "shell/language/Language.h"
#include "shell/language/LocalizationAssistant.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/LocalizedText.h"
#include "shell/language/Mirrored.h"
#include "shell/language/RightToLeft.h"
#include "spare/LanguageSelector.h"

TEST_CASE("Arabic is joined, turned around and keeps numbers and tags readable") {
  using namespace Utilities;
  // U+0700 is the first character after the Arabic block, while U+FEFB belongs to the joined forms
  // that stand elsewhere in Unicode; those count as Arabic too.
  CHECK_FALSE(IsArabicString("plain \u0700"));
  CHECK(IsArabicString("x \uFEFB"));
  // Only the first set of digits is converted; the Persian ones, from U+06F0 on, stay.
  CHECK(ParseArabicToNumber("\u0661\u0662 \u06F1") == "12 \u06F1");
  // Two letters: the first one, on the right, joins the second.
  CHECK(TryFixArabicText("\u0628\u0628") == "\uFE90\uFE91");
  // Two that are written as one within a word.
  CHECK(TryFixArabicText("\u0628\u0644\u0627 \u0644\u0627") == "\uFE8E\uFEDF \uFEFC\uFE91");
  CHECK(TryFixArabicText("Mia") == "Mia");
  // Bytes that are no UTF-8 become replacement characters, and the letters beside them take their
  // unjoined forms.
  CHECK(TryFixArabicText("\u0628\xFF\u0627\xD8") == "\uFE8D\uFFFD\uFE8F\uFFFD");  // a damaged name
  // The words change places, but the opening tag still comes before the closing one, and the
  // Arabic digit becomes a plain 3.
  CHECK(GetTranslationTextAfterArabicCheck("\u0628 <b>\u0628</b> \u0628 \u0663") == "3 \uFE8F <b>\uFE8F</b> \uFE8F");
  CHECK(GetTranslationTextAfterArabicCheck("\u0628 <sprite name=\"gem\"> 50") == "50 <sprite name=\"gem\"> \uFE8F");
  // Each line is turned by itself; the lines keep their order.
  CHECK(TryFixArabicText("\u0628\n\u0627") == "\uFE8F\n\uFE8D");
}

TEST_CASE("Where Arabic wraps it is laid out from the right, and tags still pair up") {
  // This case has no fixture, so it resets the state here and clears the world at its end.
  RunStateBase::ResetAll();
  SceneObject* canvas = SceneObject::Make("canvas");
  canvas->Add<Canvas>();
  SceneObject* object = SceneObject::Make("text", canvas);
  object->Add<Rectangle>()->SetSize({100, 400});
  auto* text = object->Add<Text>();
  text->align = Text::Align::Left;
  // Lays out a text at a width and returns what the check made of it. 2000 leaves room for one
  // line, while 60 forces wrapping. The object is the same each time, so alignment and direction
  // have to be set back as well.
  const auto show = [&](std::string shown, float width) {
    object->Rect()->SetSize({width, 400});
    text->SetText(shown);
    Utilities::CheckArabicMultiline(text);
    return text->text;
  };
  CHECK(show("plain words", 2000) == "plain words");
  CHECK(text->align == Text::Align::Left);
  // One line stays in the order of drawing.
  CHECK(show("\uFE8F <b>\uFE8D</b>", 2000) == "\uFE8F <b>\uFE8D</b>");
  CHECK(text->align == Text::Align::Right);
  CHECK_FALSE(text->rightToLeft);
  // Wrapped in drawing order, the end of the sentence would stand in the first line. The text is
  // therefore put back into reading order, and rightToLeft leaves the turning to the layout of
  // each line.
  CHECK(show("\uFE8F\uFE8D <b>\uFE8D\uFE8F</b> <sprite=1>\uFE8F", 60) ==
        "\uFE8F<sprite=1> <b>\uFE8F\uFE8D</b> \uFE8D\uFE8F");
  CHECK(text->rightToLeft);
  // Somebody's Arabic name doesn't turn the words around it.
  CHECK(show("Sit down with us, \uFE8F\uFE8D, it's warm.", 60) == "Sit down with us, \uFE8F\uFE8D, it's warm.");
  CHECK_FALSE(text->rightToLeft);
  CHECK(text->align == Text::Align::Left);
  // Names come from players: what doesn't pair up is left alone.
  CHECK(show("\uFE8F \uFE8F </b> \uFE8D", 60) == "\uFE8F \uFE8F </b> \uFE8D");
  CHECK_FALSE(text->rightToLeft);
  // A lone < is no tag and doesn't stand in the way of turning.
  CHECK(show("\uFE8F \uFE8F < \uFE8D", 60) == "\uFE8D < \uFE8F \uFE8F");
  World::Clear(true);
}

TEST_CASE_FIXTURE(Game, "In an Arabic game a value stands to the left of its label, and the colon keeps its side") {
  CHECK(Utilities::WithValue("label", "3/4") == "label: 3/4");
  // The language is read at each call, so the change works without a restart.
  Preferences::SetText(Constants::PP_LANGUAGE, "AR");
  CHECK(Utilities::WithValue("label", "3/4") == "3/4 :label");
}

TEST_CASE_FIXTURE(Game, "The board's phrases come in the player's language, and others are their own keys") {
  auto* phrases = SceneObject::Make("kit")->Add<LocalizationAssistant>();
  CHECK(phrases->Item("booster/item/Saw/title") == "Saw");
  phrases->languages = {"English", "French", "German"};
  phrases->LearnLanguage("German");
  // The same key now gives the German phrase; a key without a phrase is returned itself.
  CHECK(phrases->Item("booster/item/Saw/title") == "S\u00E4ge");
  CHECK(phrases->Item("new") == "new");
  // Item returns a reference, so a phrase can be set through it.
  phrases->Item("new") = "neu";
  CHECK(phrases->Item("new") == "neu");

  SceneObject* object = SceneObject::Make("selector");
  // The object is off while the buttons are wired up, as the selector needs them once it becomes
  // active.
  object->SetActive(false);
  auto* selector = object->Add<LanguageSelector>();
  selector->next = SceneObject::Make("next", object)->Add<Button>();
  selector->previous = SceneObject::Make("previous", object)->Add<Button>();
  object->SetActive(true);
  // The languages form a ring: after German, the last one, comes English. Two steps back from
  // there lead through German to French.
  selector->next->Click();
  CHECK(phrases->current_language == "English");
  selector->previous->Click();
  selector->previous->Click();
  CHECK(phrases->current_language == "French");
  CHECK(phrases->phrases.empty());

  phrases = SceneObject::Make("kit of the next level")->Add<LocalizationAssistant>();
  CHECK(phrases->current_language == "English");  // as French is not offered there
}

namespace {

// Calls `found` with what the pattern's group matches in each file of that kind.
void Search(const std::filesystem::path& folder, const char* kind, const std::regex& pattern,
            const std::function<void(const std::string&)>& found) {
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != kind) continue;
    // The text has to outlive the search, since matches point into it. A file that can't be read
    // throws here and fails the test.
    const std::string text = Files::Read(entry.path()).value();
    for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match) found((*match)[1]);
  }
}

}  // namespace

TEST_CASE("Every text that templates and code ask for is there") {
  LocalizationTable table;
  table.Load("EN", *Resources::Text("Texts/EN"));
  int keys = 0;
  // CAPTURE adds the key to the message of a failed check, which otherwise wouldn't say which one
  // is missing.
  const auto check = [&](const std::string& key) {
    CAPTURE(key);
    CHECK(table.Find(key));
    ++keys;
  };
  const std::filesystem::path assets = Files::Assets();
  // The space or point before `key` keeps out attributes whose names only end that way. The call
  // pattern takes the first argument up to its comma if it has a quote but no plus, and `word`
  // then picks each literal in it, so won ? "a" : "b" gives both keys.
  const std::regex attribute(R"-([ .]key="([^"]+)")-"), call(R"-(translate\(([^,;+]*"[^,;+]*),)-"),
      word(R"-("([^"]+)")-");
  for (const char* folder : {"templates", "scenes"}) Search(assets / folder, ".xml", attribute, check);
  // What code puts together isn't known before it runs.
  Search(assets / "../source", ".cpp", call, [&](const std::string& literals) {
    for (std::sregex_iterator key(literals.begin(), literals.end(), word), end; key != end; ++key) check((*key)[1]);
  });
  // A pattern or folder that stopped matching would let the test pass with nothing checked.
  CHECK(keys > 200);
}

TEST_CASE("Every language has all texts, and none twice") {
  std::set<std::string> keys;
  LocalizationTable table;
  std::vector<std::string> files = Resources::List("Texts");
  REQUIRE(files.size() >= 3);
  // Here each language goes by its file name, such as Texts/EN; cutting 6 characters leaves the
  // code alone.
  for (const std::string& file : files) table.Load(file, *Resources::Text(file));
  // One that is downloaded may lag behind: it shows the newest texts in English.
  std::erase_if(files, [](const std::string& file) { return !Language::FontsOf(file.substr(6)).empty(); });
  for (const std::string& line : Utilities::Split(*Resources::Text("Texts/EN"), "\n")) {
    // Lines without the separator are remarks.
    const std::size_t separator = line.find(" = ");
    if (separator == std::string::npos) continue;
    // insert reports false for a key that was there already, which finds doubles in the English
    // file.
    CHECK_MESSAGE(keys.insert(line.substr(0, separator)).second, line);
    for (const std::string& file : files) {
      CAPTURE(file);
      CAPTURE(line);
      table.SetCurrentLanguage(file);
      CHECK(table.Find(line.substr(0, separator)));
    }
  }
}

TEST_CASE("Language files hold a text in each line") {
  LocalizationTable table;
  // Covers what a file may contain: a remark line, Windows line ends, a remark after a text,
  // spaces around both parts, a written \n for a line break, and a second separator, which belongs
  // to the text. A key without a text counts as missing.
  table.Load("XX", "a remark\r\nok = Fine // a remark\n two  =  First\\nsecond = third\nempty = \n");
  table.SetCurrentLanguage("XX");
  CHECK(*table.Find("ok") == "Fine");
  CHECK(*table.Find("two") == "First\nsecond = third");
  CHECK(table.Find("empty") == nullptr);
  CHECK(table.Find("remark") == nullptr);
}

namespace {

// A first start on a device of that language.
struct FirstStart {
  explicit FirstStart(const char* language) { setenv("LANG", language, true); }
  ~FirstStart() { setenv("LANG", before.c_str(), true); }

  const std::string before = std::getenv("LANG");
  const Folder folder;
  Pilot pilot{folder.path, folder.path};
};

}  // namespace

TEST_CASE("A device that speaks a language without fonts is asked in English first") {
  FirstStart start("ja_JP.UTF-8");
  start.pilot.PlayGame();
  start.pilot.See("WInfo", "Do you want to download this language pack?");
  // Declining must leave the game playable in English and keep that choice in the player's data.
  start.pilot.Tap("Negative");
  start.pilot.See("Greeting", "Hello, Robin!");
  CHECK(SaveManager::playerData().currentLanguage == "EN");
}

TEST_CASE("With the game's own cloud all is Japanese from the first screen, without a question") {
  FirstStart start("ja_JP.UTF-8");
  // Has to be set before the game starts, as the fonts must be there for the first screen.
  Setup::Set("cloud.address", "own");
  start.pilot.PlayGame(true);
  start.pilot.See("Accept", "同意する");
  start.pilot.Tap("Accept");
  start.pilot.See("Tap", "タップしてスタート");
}

TEST_CASE("The first question and numbers have nothing English in a German game") {
  FirstStart start("de_DE.UTF-8");
  start.pilot.PlayGame(true);
  start.pilot.Tap("Accept");
  start.pilot.Tap("Background");
  CHECK(start.pilot.See("WChangeName/Name")->FindBelow("Placeholder")->Get<Text>()->text == "Dein Name");
  // German swaps the marks: a point between thousands, a comma before the decimals.
  CHECK(Utilities::AddCommas(1234.5f) == "1.234,50");
}

TEST_CASE("Reminders and invitations leave an Arabic game as they are written: other programs turn them around") {
  FirstStart start("ar_EG.UTF-8");
  Setup::Set("cloud.address", "own");
  start.pilot.PlayGame();
  start.pilot.Tap("Background");
  start.pilot.See("Play");
  // The file holds the texts in reading order. A reminder already turned for drawing wouldn't be
  // found in it.
  const std::string texts = *Resources::Text("Texts/AR");
  const auto reminders = Reminders::All();
  // Without this an empty list would pass the loop unchecked.
  REQUIRE(!reminders.empty());
  for (const LocalNotificationData& reminder : reminders)
    for (const std::string& text : {reminder.title, reminder.message}) CHECK(texts.find(text) != texts.npos);
  start.pilot.Open("friends");
  start.pilot.Tap("Invite");
  start.pilot.See("WInfo");
  // The separator before and the line break after make the clipboard match a whole text and not
  // just a part of one.
  CHECK(texts.find(" = " + Device::Clipboard() + "\n") != texts.npos);
}

namespace {

// What would stay blank.
std::set<char32_t> LettersMissing(std::string_view text) {
  std::set<char32_t> missing;
  for (const RichText::Character& character : RichText::Parse(text, true))
    if (character.code > ' ' && !Font::Find("Fredoka-600")->Of(character.code)) missing.insert(character.code);
  return missing;
}

}  // namespace

TEST_CASE_FIXTURE(Game, "Names and words of simulated players can be read without a font that comes later") {
  nlohmann::json seeds = nlohmann::json::parse(*Files::Read(Files::Assets() + "/cloud/seeds.json"));
  seeds["simulated/talk"].erase("JP");  // said only in teams of Japan
  // dump leaves letters outside ASCII as they are, so the whole file can be checked as one text.
  CHECK(LettersMissing(seeds.dump()).empty());
  for (int i = 0; i < Names::count; ++i) CHECK(LettersMissing(Names::At(i).name).empty());
  // Shows that the search does find gaps; otherwise the empty results above would prove little.
  CHECK_FALSE(LettersMissing("お茶").empty());
}

TEST_CASE_FIXTURE(Game, "Japanese has all its letters; it wraps between any of them, but no line begins with a mark") {
  // Installed from the built bundle, without a download.
  LanguagePack::Install(AssetBundle::Read("font", *Files::Read(Files::Built() + "/bundles/font")));
  CHECK(LanguagePack::HasFonts("JP"));
  CHECK_FALSE(LanguagePack::HasFonts("KO"));
  CHECK(LettersMissing("★☆ｱｶﾞﾊﾟ").empty());  // as in names
  for (const char* texts : {"Texts/JP", "Languages/Japanese"}) CHECK(LettersMissing(*Resources::Text(texts)).empty());
  CHECK(LettersMissing(*Files::Read(Files::Assets() + "/cloud/seeds.json")).empty());
  SceneObject* object = SceneObject::Make("text");
  object->Add<Rectangle>()->SetSize({400, 400});
  auto* text = object->Add<Text>();
  text->fontSize = 100;
  // At size 100 in a width of 400 about four letters fit in a line. Letters whose centre is less
  // than 50 below that of the first one count as being in its line.
  const auto lettersOfFirstLine = [&](const char* shown) {
    text->text = shown;
    const auto letters = TextLayout(*text, text->Bounds()).Letters();
    return std::ranges::count_if(letters, [&](const TextLayout::Letter& letter) {
      return letter.box.Center().y > letters[0].box.Center().y - 50;
    });
  };
  CHECK(lettersOfFirstLine("お茶がまだ温かい") == 4);
  // Four would fit, but then the full stop would begin the next line, so the letter before it
  // moves down with it. In the check after this an opening bracket may not end a line either.
  CHECK(lettersOfFirstLine("お茶がま。温かい") == 3);
  CHECK(lettersOfFirstLine("お茶が「まだ」だ") == 3);
  // Where all phrases have room, lines end with them.
  CHECK(lettersOfFirstLine("部屋に行く") == 3);
  CHECK(lettersOfFirstLine("ねえ、お茶だ") == 3);
  CHECK(lettersOfFirstLine("「箱」の中") == 4);
  // The second phrase is four letters long and fits a line of its own, so the first line ends
  // early, after two.
  CHECK(lettersOfFirstLine("まだ受け箱に") == 2);
}

TEST_CASE("What a friend writes in Japanese can soon be read, whatever language the game speaks") {
  // The cloud is declared first and so outlives the game that talks to it.
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Core::Instance()->StartRoutine(LanguagePack::FetchForOthers());
  Game::Frames(1);
  CHECK_FALSE(LanguagePack::HasFonts("JP"));
  // Asking for a letter the font lacks is what sets off the download; before that, the routine has
  // run and fetched nothing.
  Font::Find("Fredoka-600")->Find(U'お');
  Game::Frames(1);
  CHECK(LanguagePack::HasFonts("JP"));
}

TEST_CASE_FIXTURE(Game, "In an Arabic game a row begins at its right end, and so does a copy of it") {
  const auto placeInRow = [] {
    SceneObject* row = SceneObject::Make("row");
    row->Add<Rectangle>()->SetSize({400, 100});
    auto* icon = SceneObject::Make("icon", row)->Add<Rectangle>();
    icon->anchorMin = icon->anchorMax = {0, 0.5f};
    // With anchor and pivot at the left edge the place is -200 + 50 = -150; mirrored it is 150.
    icon->pivot = {0, 0.5f};
    icon->anchoredPosition = {50, 0};
    row->Add<Mirrored>();
    // The copy is made from a row that may already be mirrored, and must not be turned a second
    // time.
    CHECK(row->Copy()->Find("icon")->LocalPosition().x == icon->LocalPosition().x);
    return icon->LocalPosition().x;
  };
  CHECK(placeInRow() == -150);
  Preferences::SetText(Constants::PP_LANGUAGE, "AR");
  CHECK(placeInRow() == 150);
}

TEST_CASE_FIXTURE(Game, "What templates say fits its place in every language") {
  // Widths depend on the real letters, so the Japanese font has to be in before anything is
  // measured.
  LanguagePack::Install(AssetBundle::Read("font", *Files::Read(Files::Built() + "/bundles/font")));
  LocalizationTable table;
  for (const std::string& language : Resources::List("Texts")) {
    table.Load(language, *Resources::Text(language));
    table.SetCurrentLanguage(language);
    for (const std::string& path : Templates::List())
      for (const LocalizedText* localized : Templates::Find(path)->GetAllBelow<LocalizedText>(true)) {
        auto* text = localized->object->Get<Text>();
        const std::string* shown = table.Find(localized->key);
        const Box box = text->Bounds();
        if (!shown || box.Size().x <= 0 || box.Size().y <= 0) continue;  // it grows with its text, or with its parent
        // This writes into the template itself and not into a copy; each language overwrites the
        // one before.
        text->text = *shown;
        const TextLayout layout(*text, box);
        // An overhang of up to 4 points is let through. Only the width is compared, besides
        // whether the layout is torn.
        constexpr float unseen = 4;
        const bool fits = !layout.IsTorn() && layout.Size().x <= box.Size().x + unseen;
        CHECK_MESSAGE(fits, language << ", " << path << ", " << text->object->Path() << ": " << localized->key);
      }
  }
}

TEST_CASE_FIXTURE(Game, "A build for another store brings the fonts along, and needs no cloud") {
  // Static, so the callback can use it without a capture and may still write to it after `fetch`
  // has returned.
  static RunState<std::string> arrived;
  const auto fetch = [] {
    DataBundles::CheckAndDownloadFontAssets({[](float part, const AssetBundle* fonts) {
      // Progress is reported in parts; only the call with 1 is the end, and its bundle is null if
      // nothing came.
      if (part == 1) *arrived = fonts ? fonts->name : "none";
    }});
    Frames(0.1f);
    return *arrived;
  };
  CHECK(fetch() == "none");
  // No cloud is set up in either call, so this setting alone makes the fonts arrive.
  Settings::Get().targetPlatform = TargetPlatform::Amazon;
  CHECK(fetch() == "font");
}
