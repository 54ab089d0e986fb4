/*
 * Writes small XML templates, styles and scenes into a folder and checks what Templates makes of
 * them: objects, components, field values, references between them and the messages of faults.
 * Doll is a component with fields of several kinds, and Fixture points the asset path at its own
 * folder for one test, then empties the world and the templates. Two tests work without the
 * fixture: they start the engine with default settings and go through the templates and scenes
 * that it finds.
 */
#include "Folder.h"
#include "Testing.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Clip.h"
#include "engine/ClipPlayer.h"
#include "engine/Engine.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Resources.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/World.h"

// In a list, a Range is written as its fields in the order of Describe, with blanks between fields
// and commas between ranges: "1 2, 3" gives min 1 and max 2, then a second range of which just min
// is given.
struct Range {
  void Describe(Fields& f) { f("min", min)("max", max); }
  int min = 0;
  int max = 0;
};

struct Doll : Component {
  void Describe(Fields& f) override {
    f("word", word)("hat", hat)("friends", friends)("ranges", ranges)("prices", prices)("next", next);
  }
  std::string word = "none";
  Ref<Doll> hat;
  std::vector<Ref<SceneObject>> friends;
  std::vector<Range> ranges;
  std::map<std::string, int> prices;
  Ref<SceneObject> next;
};
// The explicit instantiation makes Registered<Doll> exist in full, though no code here uses it by
// name; the templates below mention the class just as an XML element.
template struct Registered<Doll>;

namespace {

// Templates in a folder of their own.
struct Fixture {
  // Members are made before this body runs, so the path is valid here although folder is declared
  // last.
  Fixture() { Files::SetAssets(folder.path, Files::Built()); }
  // The world goes first because its objects can point into the templates, as a Doll's next does.
  ~Fixture() {
    World::Clear(true);
    Templates::Clear();
  }
  void Write(const std::string& path, const std::string& text) {
    Files::Write(folder.path + "/templates/" + path + ".xml", text);
  }
  // Gives the message of the fault, or an empty string if the text loads. Each call overwrites the
  // same file, which works because a template that failed is read again at the next Find.
  std::string Fault(const std::string& text) {
    Write("Bad", text);
    try {
      Templates::Find("Bad");
    } catch (const std::exception& fault) {
      return fault.what();
    }
    return "";
  }

  const Folder folder;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "a template holds objects, fields and references, and copies keep them inside") {
  Write("Dolls/Small",
        R"(<object tag="small"><Doll word="small" hat="Hat"/><object name="Hat"><Doll/></object></object>)");
  // A reference is a path from the template's root, while a leading slash names another template.
  // An attribute such as Hat.word reaches into the copy and sets a field of the object below it.
  Write("Dolls/Big", R"(
    <object size="620 420">
      <Doll word="big" hat="Arm/Hat" friends="Arm, Leg" ranges="1 2, 3" next="/Dolls/Small">
        <prices><item key="a">5</item><item key="b">7</item></prices>
      </Doll>
      <object name="Leg" at="1 2" anchor="top left" active="false"/>
      <use template="Dolls/Small" name="Arm" word="arm" Hat.word="cap" at="0 -5">
        <set object="Hat"><object name="Feather"/></set>
      </use>
    </object>)");
  SceneObject* big = Templates::Make("Dolls/Big");
  CHECK(big->name == "Big");
  CHECK(big->Rect()->Size() == Vector2{620, 420});
  auto* doll = big->Get<Doll>();
  SceneObject* arm = big->Find("Arm");
  REQUIRE(arm);
  CHECK(doll->hat->object == arm->Find("Hat"));
  CHECK(doll->friends[0] == arm);
  CHECK(doll->friends[1] == big->Find("Leg"));
  CHECK(doll->ranges[0].max == 2);
  CHECK(doll->ranges[1].min == 3);
  CHECK(doll->prices == std::map<std::string, int>{{"a", 5}, {"b", 7}});
  CHECK(doll->next == Templates::Find("Dolls/Small"));
  // The parent measures 620 by 420 around its centre, so its top left corner is (-310, 210); at="1
  // 2" is added to that and gives (-309, 212).
  CHECK(big->Find("Leg")->LocalPosition() == Vector2{-309, 212});
  CHECK_FALSE(big->Find("Leg")->IsActive());
  CHECK(arm->tag == "small");
  CHECK(arm->Get<Doll>()->word == "arm");
  // The copied reference must lead to the copy's own Hat, not to the one in the template
  // Dolls/Small.
  CHECK(arm->Get<Doll>()->hat->object == arm->Find("Hat"));
  CHECK(arm->Find("Hat")->Get<Doll>()->word == "cap");
  CHECK(arm->Find("Hat/Feather"));
  // The values given at the place of use went into the copy, so the shared template still has its
  // own word.
  CHECK(Templates::Find("Dolls/Small")->Get<Doll>()->word == "small");
  CHECK(Templates::Find("Nothing") == nullptr);
}

TEST_CASE_FIXTURE(Fixture, "short elements, styles and shared templates save writing") {
  Files::Write(folder.path + "/styles.xml", R"(<styles><title fontSize="72" color="#ff0000"/></styles>)");
  Write("Common/BigButton", R"(
    <object size="500 150">
      <Button/>
      <image name="Face" anchor="fill" margin="10 5"><text name="Label" style="title"/></image>
    </object>)");
  // An element that is no built-in one stands for a template in Common with a capital first
  // letter: bigButton is Common/BigButton.
  Write("Window", R"(
    <object size="900 600">
      <bigButton name="Buy" at="0 -200" text="Buy it" Face.color="#00ff00" Label.active="false" interactable="false"/>
      <text name="Message" style="title" fontSize="46" size="300 100">Two
        words</text>
    </object>)");
  SceneObject* window = Templates::Make("Window");
  SceneObject* buy = window->Find("Buy");
  REQUIRE(buy);
  CHECK(buy->Rect()->Size() == Vector2{500, 150});
  // The margin is taken off on both sides: 500 - 2 * 10 = 480 and 150 - 2 * 5 = 140.
  CHECK(buy->Find("Face")->Rect()->Size() == Vector2{480, 140});
  CHECK(buy->Find("Face")->Get<Image>()->color == Color{0, 1, 0, 1});
  CHECK_FALSE(buy->Get<Button>()->IsInteractable());
  const auto* label = buy->Find("Face/Label")->Get<Text>();
  // The root of BigButton has no Text, so the attribute text lands in the Label below it.
  CHECK(label->text == "Buy it");
  CHECK(label->fontSize == 72);
  CHECK_FALSE(label->wrap);
  CHECK_FALSE(label->object->IsActive());
  const auto* message = window->Find("Message")->Get<Text>();
  // The line break and the indentation inside the element shrink to one blank.
  CHECK(message->text == "Two words");
  // An attribute of the element itself wins over its style, which says 72.
  CHECK(message->fontSize == 46);
  CHECK(message->wrap);
}

TEST_CASE_FIXTURE(Fixture, "a scene's trees refer to each other") {
  Files::Write(folder.path + "/scenes/Home.xml", R"(
    <scene>
      <object name="One"><Doll hat="Two"/></object>
      <object name="Two" at="3 4"><Doll/></object>
    </scene>)");
  // Both roots must exist before references are resolved, since One names Two, which comes after
  // it.
  const std::vector<SceneObject*> roots = Templates::LoadScene("Home");
  World::Show(roots);
  REQUIRE(roots.size() == 2);
  CHECK(roots[0]->Get<Doll>()->hat->object == roots[1]);
  CHECK(World::FindByName("Two")->Position() == Vector2{3, 4});
  CHECK_THROWS(Templates::LoadScene("../Home"));
}

TEST_CASE_FIXTURE(Fixture, "templates may refer to each other in a circle, but not consist of each other") {
  Write("A", R"(<object><Doll next="/B"/></object>)");
  Write("B", R"(<object><Doll next="/A" hat="/A"/></object>)");
  // Each template points to the other one itself, not to a copy, so two steps lead back to the
  // same object.
  CHECK(Templates::Find("A")->Get<Doll>()->next->Get<Doll>()->next == Templates::Find("A"));
  CHECK(Templates::Find("B")->Get<Doll>()->hat->object == Templates::Find("A"));
  // Loading C asks for D, and D needs a copy of C, which isn't complete yet; so this circle has to
  // fail.
  Write("C", R"(<object><Doll next="/D"/></object>)");
  Write("D", R"(<object><use template="C"/></object>)");
  CHECK_THROWS(Templates::Find("C"));
  // C and D are listed although they can't be loaded: the list goes by what is there, not by what
  // loaded.
  CHECK(Templates::List() == std::vector<std::string>{"A", "B", "C", "D"});
}

TEST_CASE("every template and scene loads") {
  Engine::Start({});
  for (const std::string& path : Templates::List()) CHECK_NOTHROW(Templates::Find(path));
  // The listed paths begin with "scenes/", which is 7 characters long, while LoadScene wants what
  // follows: "scenes/Home" becomes "Home".
  for (const std::string& path : Resources::List("scenes"))
    for (SceneObject* root : Templates::LoadScene(path.substr(7))) {
      World::Show({root});
      root->DestroyNow();
    }
  Engine::Stop();
}

TEST_CASE_FIXTURE(Fixture, "a fault in a template names file and line") {
  const std::pair<const char*, const char*> faults[] = {
      {"<object>\n<Dol/></object>", "line 2: there is no component class Dol"},
      {"<object>\n\n<Doll colour=\"red\"/></object>", "line 3: Doll has no field colour"},
      {"<object>\n<thing/></object>", "line 2: there is no template Common/Thing"},
      {"<object><Doll\nhat=\"Hat\"/></object>", "line 1: there is no object Hat"},
      {"<object><object name=\"Hat\"/>\n<Doll hat=\"Hat\"/></object>", "line 2: Hat has no component that fits"},
      {"<object>\n<object at=\"1 x\"/></object>", "line 2: wrong at: 1 x"},
      {"<object>\n<use template=\"Bad\"/></object>", "line 2: the template Bad uses itself"},
      {"<object>\n<use template=\"None\"/></object>", "line 2: there is no template None"},
      {"<object word=\"x\"/>", "line 1: there is no field word"},
      {"<object>\n<object>\n</object>", "line 3"},
      {"<object><Doll ranges=\"1 2 3\"/></object>", "line 1: too many values"},
  };
  for (const auto& [text, fault] : faults) {
    const std::string told = Fault(text);
    CHECK_MESSAGE(told.starts_with("templates/Bad.xml, "), told);
    CHECK_MESSAGE(told.find(fault) != std::string::npos, told);
  }
}

TEST_CASE("every part that a clip moves is there") {
  Engine::Start({});
  for (const std::string& path : Templates::List()) {
    if (path == "Level/WindowPage") continue;  // those that build on it bring the window
    // A track's path starts at the object that holds the player; an empty path means that object
    // itself and needs no search.
    for (const ClipPlayer* player : Templates::Find(path)->GetAllBelow<ClipPlayer>(true))
      for (const Clip* clip : player->clips)
        for (const Clip::Track& track : clip->tracks)
          CHECK_MESSAGE((track.path.empty() || player->object->Find(track.path)),
                        path << " has no " << track.path << " for " << clip->name);
  }
  Engine::Stop();
}
