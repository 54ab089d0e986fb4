/*
 * Turns a drawing of letters into a level design, plays it frame by frame and draws the board
 * again in the design's colours. The constructor and AskFor only prepare the design; Start fills
 * in its slots, opens the session and runs until the player may act. Read and RunUntil use that
 * session, so they come after Start.
 */
#include "LevelFixture.h"

#include "board/GameStatus.h"
#include "board/SlotGenerator.h"
#include "board/goals/ColorCollectionGoal.h"
#include "engine/Classes.h"
#include "engine/Engine.h"
#include "session/FieldAssistant.h"

template struct Registered<TestRocket>;

void TestRocket::Explode() { slot->HitAndScore(HitReason::BombExplosion); }

// Hits the rest of the row in one go, with no wait between slots; the rocket's own slot is left
// out.
Routine<> TestRocket::Destroying() {
  for (Slot* hit : *Slot::allActive)
    if (hit->y() == slot->y() && hit != slot) hit->HitAndScore(HitReason::BombExplosion);
  co_return;
}

Level::Level(const Rows& rows, int moves) : rows(rows) {
  Register<SlotGenerator>("Generator");
  Register<TestRocket>("Rocket");
  Register<ColorCollectionGoal>("ColorGoal");
  signs['*'] = "Rocket";
  SceneObject::Make("field")->Add<FieldAssistant>();
  design.number = 1;
  design.movesCount = moves;
  // The first row gives the width, so there must be one, and no row may be shorter: Start reads
  // each up to that width.
  design.fieldSize = {static_cast<int>(rows.front().size()), static_cast<int>(rows.size())};
}

void Level::AskFor(char color, int count) {
  if (design.goals.empty()) design.goals.emplace_back().goal = Content::GetTemplate<ILevelGoal>("ColorGoal");
  LevelGoalInfo& info = design.goals.front();
  const int place = static_cast<int>(letters.find(color));
  // The count must reach past the highest colour asked for: a colour at place 2 makes it at least
  // 3 and sets count_2.
  info["count"].SetInt(std::max(info["count"].Int(), place + 1));
  info["count_" + std::to_string(place)].SetInt(count);
}

SlotContent Level::Setting(std::string name, SlotContent::Type type) {
  SlotContent content;
  content.name = std::move(name);
  content.type = type;
  return content;
}

std::vector<SlotContent> Level::ContentsOf(char letter) const {
  std::vector<SlotContent> contents;
  if (signs.contains(letter)) contents.push_back(Setting(signs.at(letter), SlotContent::Type::Chip));
  const std::size_t color = letters.find(letter);
  if (letter == '?' || color != std::string_view::npos)
    contents.push_back(Setting("SimpleChip", SlotContent::Type::Chip));
  if (color != std::string_view::npos) contents.back()["color"].ItemColor = static_cast<ItemColor>(color);
  return contents;
}

void Level::Start() {
  for (int y = 0; y < design.height(); ++y)
    for (int x = 0; x < design.width(); ++x) {
      // Rows are drawn from the top, y counts from the bottom: at height 5, y 0 is row 4. A space
      // makes no slot at all, an unknown letter a slot without a chip.
      const char letter = rows[static_cast<std::size_t>(design.height() - 1 - y)][static_cast<std::size_t>(x)];
      if (letter == ' ') continue;
      SlotSettings& slot = design.slots.emplace_back();
      slot.position = {x, y};
      slot.content = ContentsOf(letter);
      if (refills && y == design.height() - 1)
        slot.content.push_back(Setting("Generator", SlotContent::Type::Modifier));
    }
  GameStatus::Instance().NewGameSession();
  SessionInfo::current = std::make_shared<SessionInfo>(design);
  Session().rule->Run();
  RunUntil(PlayingMode::Wait);
}

// A mode is noted only when it changes. Running out of time is no failure here: the caller sees it
// by a last entry other than the mode asked for.
std::vector<PlayingMode> Level::RunUntil(PlayingMode mode, float atMost) {
  std::vector<PlayingMode> modes;
  for (float time = 0; time < atMost; time += 1 / 60.f) {
    Engine::Frame(1 / 60.f);
    const PlayingMode now = Session().rule ? Session().rule->GetMode() : PlayingMode::NA;
    if (modes.empty() || modes.back() != now) modes.push_back(now);
    if (now == mode) break;
  }
  return modes;
}

Rows Level::Read() const {
  Rows read = Board::Read();
  for (std::string& row : read)
    for (char& letter : row)
      for (const auto& [designColor, realColor] : Session().colorMask)
        if (std::tolower(letter) == letters[static_cast<std::size_t>(realColor)]) {
          // The break below keeps a letter from being translated twice: with colours 0 and 1
          // swapped, a 1 could become 0 and then 1 again.
          const char drawn = letters[static_cast<std::size_t>(designColor)];
          letter = std::isupper(letter) ? static_cast<char>(std::toupper(drawn)) : drawn;
          break;
        }
  return read;
}
