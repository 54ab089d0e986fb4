/*
 * Runs a small board inside a real engine, without the game's own scene. The constructor starts
 * the engine, registers the templates and makes the session that the other methods reach through
 * SessionInfo::current; the destructor takes these down again. Draw turns text into slots and
 * their contents, Run and Settle let frames pass, and Read turns the board back into text.
 * Templates have to be registered before a Draw or Place that names them.
 */
#include "BoardFixture.h"

#include <algorithm>
#include <sstream>

#include "board/Project.h"
#include "board/SimpleChip.h"
#include "engine/Classes.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Resources.h"
#include "engine/Templates.h"

// Explicit instantiation brings in the members of Registered, static ones too, for types that may
// have no other use of them.
template struct Registered<TestStone>;
template struct Registered<TestBubble>;
template struct Registered<TestCage>;
template struct Registered<TestCarpet>;
template struct Registered<TestSofa>;
template struct Registered<TestRule>;

// Without an anchor the sofa answers for where it lies now. The cells have to agree with
// GetFilledSide: one more to the right.
std::vector<Slot*> TestSofa::GetFilledSlot(Slot* anchor) {
  Slot* first = anchor ? anchor : slot.Get();
  return {first, (*first)[Side::Right]};
}

Board::Board() {
  Engine::Start({.dataFolder = data.path});
  // A fixed seed, so that chance falls the same way in each test.
  Random::Seed(1);
  SceneObject* scene = SceneObject::Make("scene");
  scene->Add<Project>();
  content = scene->Add<Content>();
  Register<Slot>("Slot");
  Register<SimpleChip>("SimpleChip");
  Register<TestStone>("Stone");
  Register<TestBubble>("TestBubble");
  Register<TestCage>("TestCage");
  Register<TestCarpet>("Carpet");
  Register<TestSofa>("Sofa");

  rule = SceneObject::Make("rule")->Add<TestRule>();
  rule->mode = PlayingMode::Gravity;
  rule->matchDate = 1;
  auto session = std::make_shared<SessionInfo>();
  session->rule = rule;
  session->isPlaying = true;
  for (const ItemColor color : ItemColorUtils::physiscalColors) {
    // Each colour stands for itself, and all weigh the same.
    session->colorMask[color] = color;
    session->colorWeight[color] = 1;
  }
  SessionInfo::current = session;
}

// The session goes last, so it is still there for whatever Engine::Stop takes down. The data
// folder is a member and outlives this whole body.
Board::~Board() {
  Project::ClearDelegates();
  Engine::Stop();
  SessionInfo::current = nullptr;
}

SceneObject* Board::AddTemplate(std::string name) {
  SceneObject* made = Templates::Add("Test/" + name, SceneObject::Make(name));
  content->cItems.push_back({made, {}});
  // Runs again after each addition. Register adds the component only afterwards, so the object is
  // still bare here.
  content->Initialize();
  return made;
}

void Board::UseGameTemplates() {
  std::istringstream paths(*Resources::Text("Board/Templates"));
  // The name is what follows the last slash, or the whole path if there is none. Names that are
  // already registered are passed over, so this board's own Slot and SimpleChip stay.
  for (std::string path; std::getline(paths, path);)
    if (!Content::GetTemplate(path.substr(path.rfind('/') + 1))) content->cItems.push_back({nullptr, path});
  content->Initialize();
  signs.insert({{'-', "HorizontalRocket"}, {'|', "VerticalRocket"}, {'@', "Bomb"}, {'%', "BatteryBomb"}});
  signs.insert({{'=', "HorizontalLineBomb"}, {'!', "VerticalLineBomb"}, {'+', "CrossLineBomb"}, {'x', "ColorBomb"}});
}

void Board::Draw(const Rows& rows) {
  LevelDesign& design = SessionInfo::current->design;
  design.fieldSize = {0, static_cast<int>(rows.size())};
  // Rows may differ in length; the longest gives the width, and a short one has no slots at its
  // end.
  for (const std::string& row : rows) design.fieldSize.x = std::max(design.fieldSize.x, static_cast<int>(row.size()));
  SessionInfo::current->activeArea = design.Area();

  const auto forEachCell = [&](const auto& visit) {
    for (int y = 0; y < design.height(); ++y) {
      // The first row is the top one: with three rows, y 0 reads rows[2].
      const std::string& row = rows[static_cast<std::size_t>(design.height() - 1 - y)];
      for (int x = 0; x < static_cast<int>(row.size()); ++x)
        if (const char letter = row[static_cast<std::size_t>(x)]; letter != ' ') visit(x, y, letter);
    }
  };
  // All slots are made and initialized before anything is placed, since contents such as the sofa
  // look for neighbouring slots.
  forEachCell([](int x, int y, char) {
    auto* slot = Content::Emit<Slot>("Slot");
    slot->position = {x, y};
    // The middle of the cell: slot 2, 0 lies at 2.5, 0.5 times the slot offset.
    slot->object->SetPosition(Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} *
                              Project::main->slot_offset);
    Slot::all->Add(slot->position, slot);
  });
  Slot::InitializeAll();
  forEachCell([this](int x, int y, char letter) {
    if (signs.contains(letter)) Place(signs.at(letter), x, y);
    const char small = static_cast<char>(std::tolower(letter));
    // 'G' is found as 'g', colour 1, and gets a cage because it was a capital. '.' is in neither
    // table and leaves the slot empty.
    const std::size_t color = letters.find(small);
    if (color == std::string_view::npos) return;
    Place("SimpleChip", x, y)->Repaint(static_cast<ItemColor>(color));
    if (letter != small) Place("TestCage", x, y);
  });
  Run(0.05f);
}

Rows Board::Read() const {
  const LevelDesign& design = SessionInfo::current->design;
  Rows rows;
  for (int y = design.height() - 1; y >= 0; --y) {
    std::string& row = rows.emplace_back();
    for (int x = 0; x < design.width(); ++x) {
      const Slot* slot = Slot::HasSlot({x, y});
      char letter = slot ? slot->block ? 'o' : '.' : ' ';
      if (slot && slot->chip) {
        // Signs go by the object's name and come before colours. A chip with neither reads as '#',
        // just as a stone does.
        const auto sign = std::find_if(signs.begin(), signs.end(),
                                       [&](const auto& one) { return one.second == slot->chip->object->name; });
        const auto* colored = slot->chip->As<IColored>();
        letter = sign != signs.end() ? sign->first
                 : colored && ItemColorUtils::IsPhysicalColor(colored->color)
                     ? letters[static_cast<std::size_t>(colored->color)]
                     : '#';
        // Any block over a chip makes a capital, a bubble as well as a cage.
        if (slot->block) letter = static_cast<char>(std::toupper(letter));
      }
      row += letter;
    }
  }
  return rows;
}

ISlotContent* Board::Place(std::string_view name, int x, int y) {
  auto* made = Content::Emit<ISlotContent>(name);
  made->Setup(&At(x, y));
  return made;
}

Slot& Board::At(int x, int y) const { return *Ref<Slot>(Slot::HasSlot({x, y})); }
IChip& Board::ChipAt(int x, int y) const { return *At(x, y).chip; }

void Board::Run(float seconds, float step) {
  for (float time = 0; time < seconds; time += step) Engine::Frame(step);
}

float Board::Settle(float step, float atMost) {
  // Waits up to three frames for a fall to begin, and not at all if something falls already.
  const auto falls = [](IChip* chip) { return chip->falling; };
  // New chips rest for their first frames.
  for (int rest = 3; rest > 0 && !ILiveContent::Contains<IChip>(falls); --rest) Engine::Frame(step);
  // The frame that set off the fall counts, so the result is one step even if nothing fell. With
  // ten more frames of falling it is eleven steps; atMost ends a fall that doesn't.
  float time = step;
  for (; ILiveContent::Contains<IChip>(falls) && time < atMost; time += step) Engine::Frame(step);
  return time;
}
