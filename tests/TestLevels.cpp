/*
 * Covers levels from their files to the finished round. The first tests parse a small level text,
 * whole or with one part replaced, and check the design, the choice of file by the player's place,
 * and the help for losing players. Others set up a bare board for extensions and the edges of deep
 * levels. The last ones start the real game on a first level of their own and play it through
 * Pilot, which taps and looks for objects by name. The closing test goes through the shipped level
 * files and looks up an explanation for what they contain.
 */
#include <regex>
#include <set>

#include "Folder.h"
#include "GameFixture.h"
#include "LevelFixture.h"
#include "backend/config/ABTestManager.h"
#include "board/DeepLevelEdges.h"
#include "board/Project.h"
#include "board/levels/AntiGravitation.h"
#include "board/levels/LevelAssistant.h"
#include "board/levels/LevelData.h"
#include "engine/Sprite.h"
#include "foundation/SaveManager.h"
#include "pilot/Pilot.h"
#include "services/ReportLog.h"
#include "session/FieldAssistant.h"
#include "session/SessionAssistant.h"
#include "session/rules/MatchClickRule.h"
#include "session/view/GameHelperData.h"
#include "shell/Core.h"
#include "shell/language/LocalizationTable.h"

namespace {

// Tests cut parts out of this text by their first occurrence, so the order of attributes matters:
// "30" must be met first in moves_count, and color="3" in the extension.
const std::string levelFile = R"xml(
<session level_number="7" width="2" height="8" first_star_score="1" second_star_score="2" third_star_score="3"
         moves_count="30" color_count="4" deepIndex="TRUE">
  <extensions><e name="Unknown"><p name="a" value="0.5" coord="(1, -2)" color="3" direction="2">text</p></e></extensions>
  <rule name="Rule"/>
  <slots>
    <slot position="(0, 7)"><c name="SimpleChip"/><c name="Generator"/></slot>
    <slot position="(1,7)"><c name="Stone"/><c name="SimpleChip"/><c name="TestCage"/></slot>
  </slots>
  <goals><goal name="ColorGoal"><p name="count" value="1" coord="(0, 0)" color="100" direction="0" booster="2"/></goal></goals>
</session>)xml";

// The document is gone when this returns, so the design must not keep references into it.
std::shared_ptr<LevelDesign> Parse(const std::string& text) {
  const XmlDocument document = XmlDocument::Parse(text);
  return LevelData::ParseDesign(document.Root());
}

std::string With(std::string_view part, std::string_view instead) {
  const std::size_t at = levelFile.find(part);
  // Without this stop a part that is no longer in the text would leave the level whole, and the
  // test would check nothing.
  REQUIRE(at != std::string::npos);
  return std::string(levelFile).replace(at, part.size(), instead);
}

// Level files of the test's own. Each tells its number as its moves.
struct LevelFiles {
  // The folder is a member and so exists before this body runs. Levels are then looked up in it
  // instead of in the game's assets.
  LevelFiles() { Files::SetAssets(folder.path, Files::Built()); }
  void Write(const std::string& name, int moves) {
    Files::Write(folder.path + "/M3/Leveling/" + name + ".xml", With("30", std::to_string(moves)));
  }
  const Folder folder;
};

}  // namespace

TEST_CASE("A level file is read") {
  Level level({"r"});
  // The rule has to exist before the text is parsed: the design's type points to this very object,
  // and without it <rule name="Rule"/> can't be resolved.
  auto* rule = level.Use<MatchClickRule>();
  const std::shared_ptr<LevelDesign> design = Parse(levelFile);
  CHECK(design->number == 7);
  CHECK(design->type == rule);
  CHECK(design->thirdStarScore == 3);
  // Both areas are 2 wide. The active one has the 8 rows of the file, while the whole area of this
  // deep level goes on to 12.
  CHECK(design->ActiveArea() == area{{0, 0}, {2, 8}});
  CHECK(design->Area() == area{{0, 0}, {2, 12}});
  CHECK(design->goals.at(0).goal);
  CHECK(design->goals[0]["count"].Booster == Booster{2});
  // The goal says nothing of "other", so this is the value a parameter starts with.
  CHECK(design->goals[0]["other"].Booster == Booster::Random);

  REQUIRE(design->slots.size() == 2);
  SlotSettings& slot = design->slots[1];
  CHECK(slot.content.size() == 3);
  // The slot lists Stone, SimpleChip and TestCage. Chip gives the first chip and Current the cage
  // on top; Clone drops the second chip, which leaves two of the three.
  CHECK(slot.Chip()->name == "Stone");
  CHECK(slot.Current()->name == "TestCage");
  SlotSettings copy = slot.Clone();
  CHECK(copy.content.size() == 2);
  CHECK_FALSE(copy.HasContent("SimpleChip"));

  // The game knows no such extension, but keeps what is said about it.
  REQUIRE(design->extensions.size() == 1);
  CHECK_FALSE(design->extensions[0].extension);
  const LevelParameter& parameter = design->extensions[0].levelParameters.at(0);
  CHECK(parameter.Coordinate == int2{1, -2});
  CHECK(parameter.Direction == Direction::Top);
  CHECK(parameter.Text == "text");
}

TEST_CASE("A faulty level file is no level") {
  Level level({"r"});
  level.Use<MatchClickRule>();
  // The unchanged text must parse first, or the throws below could have another cause than the
  // part taken out.
  CHECK_NOTHROW(Parse(levelFile));
  for (const char* needed : {"width=\"2\"", "third_star_score=\"3\"", "deepIndex=\"TRUE\"", "<rule name=\"Rule\"/>",
                             "position=\"(0, 7)\"", "color=\"3\"", "direction=\"2\""}) {
    CAPTURE(needed);
    CHECK_THROWS(Parse(With(needed, "")));
  }
  CHECK_THROWS(Parse(With("(0, 7)", "0, 7")));
  CHECK_THROWS(Parse(With("TRUE", "1")));
  CHECK_THROWS(Parse(With("\"30\"", "\"many\"")));
  // An unknown name is an error for what lies in a slot, whereas an unknown extension is accepted
  // by the test above.
  CHECK_THROWS(Parse(With("Stone", "Nothing")));
  CHECK_THROWS(Parse("<session/>"));
}

TEST_CASE("Settings that a level leaves out have their first values") {
  LevelParameters parameters;
  CHECK_FALSE(parameters.HasParameter("count"));
  // Asking with [] creates the parameter, so HasParameter changes its answer. Asking again finds
  // the same one, and the size stays 1.
  CHECK(parameters["count"].Int() == 0);
  CHECK(parameters["count"].ItemColor == ItemColor::Unknown);
  CHECK(parameters.HasParameter("count"));
  CHECK(parameters.parameters.size() == 1);
  // Halves are rounded to the even neighbour: 2.5 gives 2 and 3.5 gives 4. Bool wants exactly 1,
  // so 1.0001 is off although it rounds to 1.
  for (const auto& [number, whole, isOn] :
       {std::tuple(2.5f, 2, false), {3.5f, 4, false}, {1.f, 1, true}, {1.0001f, 1, false}}) {
    parameters["count"].Float = number;
    CHECK(parameters["count"].Int() == whole);
    CHECK(parameters["count"].Bool() == isOn);
  }
}

TEST_CASE("Levels are found by the player's place, challenge levels among the old ones") {
  Level level({"r"});
  level.Use<MatchClickRule>();
  LevelFiles files;
  for (const int number : {50, 51, 200, 201, 202, 500}) files.Write(std::to_string(number), number);
  files.Write("50_B", 1);
  files.Write("200_B", 2);
  LevelData& levels = *LevelData::Instance();
  levels.Init({.levelCount = 500});
  const auto moves = [&levels](int place, bool isChallenge) {
    return levels.LoadLevel(place, isChallenge)->movesCount;
  };

  // Places count from 0, so place 49 loads file 50. Challenge place 0 loads file 201, and place
  // 299 loads file 500, whose 500 moves become 450. Place 300 starts over one file further: a
  // tenth off 202 is 181.8, so 182. Place 500 without challenge would need file 501 and throws.
  CHECK(moves(49, false) == 50);
  CHECK(moves(0, true) == 181);  // a tenth less than the 201 of the file
  CHECK(moves(299, true) == 450);
  CHECK(moves(300, true) == 182);
  CHECK(moves(599, true) == 171);
  CHECK_THROWS(moves(500, false));

  // The manager is put into Core, where the level data looks for it. The reference lets the test
  // go on setting values in it.
  auto& tests = Core::Instance()->abTestManager = std::make_unique<ABTestManager>();
  tests->SetValue("leveling_1_to_50", "1");
  // The _B file has 1 move, so this number shows which form was loaded. Place 50 lies outside the
  // tested range and keeps file 51, and place 199 stays plain until its own test is set.
  CHECK(moves(49, false) == 1);
  CHECK(moves(50, false) == 51);
  CHECK(moves(199, false) == 200);
  tests->SetValue("leveling_200_to_300", "1");
  CHECK(moves(199, false) == 2);
  CHECK(moves(200, false) == 201);  // it has no other form
}

TEST_CASE("Who loses gets help and offers") {
  const Board board;
  PlayerData& player = SaveManager::playerData();
  LevelData& levels = *LevelData::Instance();
  levels.Init({.levelCount = 500});
  // Two losses bring no help. From three on the help depends on the place too: 9 losses give 7 at
  // place 150 but 3 at 499, and having played all 500 levels gives the same as 499.
  for (const auto& [played, fails, help] :
       {std::tuple(0, 2, 0), {0, 3, 5}, {99, 6, 8}, {150, 9, 7}, {200, 3, 1}, {499, 9, 3}, {500, 9, 3}}) {
    CAPTURE(played);
    player.publicData.currentLevelPlayed = played;
    player.consecutiveFailCount = fails;
    CHECK(levels.GetHelperLevel() == help);
  }
  // Place and losses are still those that just gave 3, so the zero comes from the type of level
  // alone.
  levels.CurrentLevelType = BuildConfig::LevelType::LevelOfTheDay;
  CHECK(levels.GetHelperLevel() == 0);

  // The offer comes at the third loss, not at the second or fourth. The nines stand for boosters
  // that aren't offered here: once the ones behind them are gone, the third loss brings nothing.
  player.privateData.currentAmulet = {9, 9, 9, 9, 1, 1, 0};
  for (const auto& [fails, offer] : {std::pair(0, ""), {2, ""}, {3, "Double_Bomb"}, {4, ""}}) {
    CAPTURE(fails);
    levels.currentLevelFailCount = fails;
    const BoosterDataRow* row = levels.CheckUseBoosterOffer();
    CHECK((row ? row->Name : "") == offer);
  }
  player.privateData.currentAmulet = {9, 9, 9, 9, 0, 0, 0};
  levels.currentLevelFailCount = 3;
  CHECK(levels.CheckUseBoosterOffer() == nullptr);
}

TEST_CASE("An extension turns the fall of single slots") {
  Board board;
  board.Draw({"r..", "g..", "b.."});
  LevelExtensionInfo info;
  // A plain question must not create settings for the slot; that takes the second argument. Hence
  // just two slots are counted below.
  CHECK(info.GetSlot({0, 0}) == nullptr);
  (*info.GetSlot({0, 0}, true))["Right"].SetBool(true);
  (*info.GetSlot({1, 0}, true))["Top"].SetBool(true);
  info.levelParameters.push_back({.name = "level"});
  CHECK(info.slotParameters.size() == 2);

  // As it comes back from the saved session.
  const XmlDocument saved("AntiGravitation");
  info.Serialize(saved.Root());
  LevelExtensionInfo restored;
  restored.Deserialize(saved.Root());
  CHECK(restored.levelParameters.size() == 1);
  // The failed read must leave the earlier settings in place, because restored is used for the
  // extension right after.
  CHECK_THROWS(restored.Deserialize(XmlDocument("empty").Root()));

  SceneObject::Make("extension")->Add<AntiGravitation>()->Setup(restored);
  board.Settle();
  // The blue chip went from the bottom left one slot to the right and one up, as the two settings
  // say. Red and green stayed.
  CHECK(board.Read() == Rows{"r..", "gb.", "..."});
}

TEST_CASE("The edges of a deep level follow its window") {
  Board board;
  SessionInfo& session = *SessionInfo::current.Share();
  session.design.deep = true;
  session.activeArea = {{0, 7}, {5, 5}};
  auto* edges = SceneObject::Make("edges")->Add<DeepLevelEdges>();
  edges->top = SceneObject::Make("top");
  edges->bottom = SceneObject::Make("bottom");
  edges->Initialize();
  // Dividing by the size of a slot turns the position into rows. The window starts at row 7 and is
  // 5 high, so its edges are at 7 and 12.
  const auto row = [](const SceneObject& edge) { return edge.Position().y / Project::main->slot_offset; };

  Project::onLevelStart();
  board.Run(0.1f);
  CHECK(row(*edges->top) == doctest::Approx(12));
  CHECK(row(*edges->bottom) == doctest::Approx(7));
  CHECK_FALSE(edges->top->IsActive());  // nothing lies above
  session.activeArea.position.y = 4;
  board.Run(0.2f);
  // Halfway the edge is still above 4.5: it slides to its new row and doesn't jump. It arrives at
  // 4, with the top at 4 + 5 = 9.
  CHECK(row(*edges->bottom) > 4.5f);
  board.Run(0.2f);
  CHECK(row(*edges->bottom) == doctest::Approx(4));
  CHECK(row(*edges->top) == doctest::Approx(9));
  CHECK(edges->top->IsActive());
  Project::onLevelEnd();
  CHECK_FALSE(edges->top->IsActive());
}

// The game as players have it, but for its first level.
struct GameWithLevel {
  explicit GameWithLevel(const std::string& level) {
    // M3 is left out of the links so that the level written below lands in the test's own folder
    // and not among the real assets.
    folder.LinkAllBut("M3", Files::Assets());
    Files::SetAssets(folder.path, Files::Built());
    Files::Write(folder.path + "/M3/Leveling/1.xml", level);
    pilot.PlayGame();
    pilot.Tap("Background");
    Enter();
  }
  void Enter() {
    pilot.Tap("Play");
    pilot.Tap("WHeadStartBooster/Play");
  }
  const Folder folder;
  // Declared after folder because its paths are built from it.
  Pilot pilot{folder.path + "/data", folder.path};
};

TEST_CASE("A level that can't be read leads home and costs no life") {
  GameWithLevel game("<session");
  game.pilot.See("WInfo", "Error");
  game.pilot.See("Lives", "5");
  game.pilot.Wait(0.5f);
  game.pilot.Tap("WInfo/Positive");
  // Tapping Play once more shows that the player is really home and not stuck behind the message.
  game.pilot.Tap("Play");
}

TEST_CASE("Nor does one whose board can't be built") {
  std::string level = Files::Read(Files::Assets() + "/../tests/levels/1.xml").value();
  // The second slot gets the position of the first, so the text still reads well but two slots
  // claim one place. The file is read before GameWithLevel moves the assets to its own folder.
  const std::size_t first = level.find("position=\"("), second = level.find("position=\"(", first + 1);
  const auto lengthAt = [&level](std::size_t start) { return level.find(')', start) - start; };
  level.replace(second, lengthAt(second), level.substr(first, lengthAt(first)));
  GameWithLevel game(level);
  game.pilot.See("WInfo", "Error");
  game.pilot.See("Lives", "5");
}

TEST_CASE("Nor does one that fails while its board is made") {
  std::string level = Files::Read(Files::Assets() + "/../tests/levels/1.xml").value();
  const std::string plain = R"(<c name="Generator"/>)";
  // The text contains )" after the coordinate, which would end a plain raw string, so this one
  // needs the dash as its delimiter. The XML stays well formed; the charge is what fails later.
  level.replace(
      level.find(plain), plain.size(),
      R"-(<c name="Generator"><p name="charge" value="0" coord="(0, 0)" color="0" direction="0">red</p></c>)-");
  GameWithLevel game(level);
  game.pilot.See("WInfo", "Error");
  game.pilot.See("Lives", "5");
}

TEST_CASE("A level that the player leaves is reported as lost, a won one isn't") {
  GameWithLevel game(Files::Read(Files::Assets() + "/../tests/levels/1.xml").value());
  game.pilot.PlayLevel("badly");
  const std::string left = SessionInfo::current->rule->GetGoalLeft();
  // Something of the goal must be left, or the round would not have been lost and the steps below
  // would not fit.
  CHECK((left.ends_with("|") && left != "0|"));
  game.pilot.Wait(0.5f);
  game.pilot.Tap("Give Up");
  game.pilot.Tap("WFreeMoves/Quit");
  game.pilot.Tap("WRetryLevel/Home");
  game.Enter();
  game.pilot.PlayLevel("");
  game.pilot.Tap("Quit Backdrop");
  game.pilot.See("Play", "Level 2");
  std::string reports;
  for (const ReportLog::Report& report : ReportLog::All())
    if (report.service == "analytics" && report.name.starts_with("Level ")) reports += report.name + ", ";
  CHECK(reports == "Level Start, Level Failed, Level Start, Level Complete, ");

  std::vector<std::string> boosters;
  // These reports come from both rounds, the lost and the won one. Their capitals keep them out of
  // the list above, which takes names beginning with "Level ".
  for (const ReportLog::Report& report : ReportLog::All())
    if (report.name == "LEVEL_COMPLETED") boosters.push_back(report.data.at("boostersEnabled"));
  REQUIRE(boosters.size() == 2);
  CHECK(boosters[0] == boosters[1]);
}

TEST_CASE("The warning before a loss leads on to the loss, also at a double tap, and more moves can still avert it") {
  GameWithLevel game(Files::Read(Files::Assets() + "/../tests/levels/1.xml").value());
  game.pilot.Tap("Goal Preview/Touch");
  game.pilot.Wait(1);
  game.pilot.Tap("Pause Button");
  game.pilot.Tap("Pause/Resume");
  game.pilot.PlayLevel("badly");
  SessionAssistant::main->ShowTournamentOnLoseInfo();
  game.pilot.Wait(0.5f);
  // The wait sits in the loop's step, so the second call comes 0.02 after the first, while the
  // warning is still closing.
  for (int tap = 0; tap < 2; ++tap, game.pilot.Wait(0.02f)) SessionAssistant::main->Leave();
  game.pilot.See("Lose");
  game.pilot.Wait(0.5f);
  game.pilot.SeeGone("WGiveUp");
  // The round must still count as being played, since more moves could go on with it.
  CHECK(SessionInfo::current->isPlaying);
}

TEST_CASE("Help explains what lies in the level") {
  GameWithLevel game(Files::Read(Files::Assets() + "/../tests/levels/1.xml").value());
  game.pilot.Tap("Goal Preview/Touch");
  game.pilot.Wait(1);
  FieldAssistant::main->slotContentList = {"Crate"};
  FieldAssistant::main->helperButton->SetActive(true);
  game.pilot.Tap("Corner/Help");
  game.pilot.See("HelperPanel", "Clear chips beside a crate to break it.");
  game.pilot.Wait(0.5f);
  game.pilot.Tap("HelperPanel/CloseButton");
  game.pilot.SeeGone("HelperPanel");
  game.pilot.PlayLevel("1");
}

TEST_CASE("What lies in levels and comes into them is explained in every language") {
  const Game game;
  Core::Instance()->Init();
  // Chips, power-ups and the marks of ways
  std::set<std::string> met{
      "SimpleChip",    "Generator",     "Teleport",  "DropSlot",         "IngredientHolder",   "Bomb",
      "BatteryBomb",   "CrossLineBomb", "ColorBomb", "HorizontalRocket", "HorizontalLineBomb", "VerticalLineBomb",
      "VerticalRocket"};
  for (int level = 1; level <= LevelData::Instance()->CurrentLevelCount(); ++level) {
    CAPTURE(level);
    const std::string text = Files::Read(Files::Assets() + "/M3/Leveling/" + std::to_string(level) + ".xml").value();
    // Finds names in two places: contents written as <c name="..."> and attributes such as
    // probability_Crate, of which just the part after the underscore is taken.
    static const std::regex name("(?:<c name=\"|probability_)(\\w+)");
    for (std::sregex_iterator found(text.begin(), text.end(), name), end; found != end; ++found) {
      if (!met.insert((*found)[1]).second) continue;
      const GameHelperDataRow* row = GameHelperData::Find((*found)[1].str());
      CAPTURE((*found)[1].str());
      // The row is used right after, so the test has to stop here when there is none.
      REQUIRE(row);
      CHECK(Sprite::Find(row->_Sprite));
      for (const std::string& language : LocalizationTable::Instance()->Languages()) {
        LocalizationTable::Instance()->SetCurrentLanguage(language);
        CAPTURE(language + " " + std::string(row->_Key));
        CHECK(LocalizationTable::Instance()->Find(row->_Key));
      }
    }
  }
}
