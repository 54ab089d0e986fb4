/*
 * Plays blockers on small drawn boards and compares the outcome as text. CheckBlocker builds a
 * level for each case, lets Play perform the acts and holds Read against the expected rows.
 * ContentsOf turns a drawn letter into slot contents and LetterOf goes the other way, so a change
 * to one alphabet needs the same in the other.
 */
#include "BlockerFixture.h"

#include <sstream>

#include "session/rules/MatchClickRule.h"

namespace {

// Two chips apart from all others, so that there is always a move and the board is never shuffled.
constexpr std::string_view lastMove = " cc";

// Rows "rg" and "by" become "rg   " and "by cc". The blank column keeps the pair from touching the
// board, and the padding lets Read cut the same width from each row. Needs at least one row.
Rows WithLastMove(Rows rows) {
  for (std::string& row : rows) row += std::string(lastMove.size(), ' ');
  rows.back().replace(rows.back().size() - lastMove.size(), lastMove.size(), lastMove);
  return rows;
}

}  // namespace

BlockerLevel::BlockerLevel(std::string kind, const Rows& rows, int asked)
    : Level(WithLastMove(rows), 99), kind(std::move(kind)) {
  UseGameTemplates();
  // The parameter of the same name has been moved from by now, hence this->kind.
  REQUIRE_MESSAGE(Content::GetTemplate<ISlotContent>(this->kind), this->kind << " isn't in assets/Board/Templates.txt");
  Use<MatchClickRule>();
  design.colorCount = static_cast<int>(letters.size());
  AskFor('y', 99);
  if (asked) {
    LevelGoalInfo& goal = design.goals.emplace_back();
    goal.goal = Content::GetTemplate<ILevelGoal>(this->kind + "Goal");
    goal["count"].SetInt(asked);
  }
  Start();
}

std::vector<SlotContent> BlockerLevel::ContentsOf(char letter) const {
  const std::size_t color = letters.find(static_cast<char>(std::tolower(letter)));
  const bool isColored = std::isupper(letter) && color != std::string_view::npos;
  if (!std::isdigit(letter) && !isColored) return Level::ContentsOf(letter);

  const auto type = SlotContent::GetContentType(Content::GetTemplate<ISlotContent>(kind));
  SlotContent blocker = Setting(kind, type);
  // '3' sets layer 3 and fill 3 alike.
  if (std::isdigit(letter))
    for (const char* parameter : {"layer", "fill"}) blocker[parameter].SetInt(letter - '0');
  if (isColored && type == SlotContent::Type::Chip) blocker["color"].ItemColor = static_cast<ItemColor>(color);
  std::vector<SlotContent> contents{blocker};
  // For a Block, 'G' gives the blocker first and then what 'g' stands for; a Chip takes colour 1
  // itself.
  if (isColored && type == SlotContent::Type::Block)
    for (SlotContent& below : Level::ContentsOf(letters[color])) contents.push_back(below);
  return contents;
}

Rows BlockerLevel::Read() const {
  Rows read = Level::Read();
  for (std::size_t row = 0; row < read.size(); ++row) {
    read[row].resize(read[row].size() - lastMove.size());
    // Rows come from the top, slots count from the bottom: of three rows, row 0 is y 2.
    for (std::size_t x = 0; x < read[row].size(); ++x)
      if (const Slot* slot = Slot::HasSlot({static_cast<int>(x), static_cast<int>(read.size() - row) - 1}))
        read[row][x] = LetterOf(*slot, read[row][x]);
  }
  return read;
}

char BlockerLevel::LetterOf(const Slot& slot, char otherwise) const {
  ISlotContent* content = slot.chip;
  // Over a chip of another name the letter from Level::Read stays; a block over nothing is a 1.
  if (!content || content->object->name != kind) return slot.block && !content ? '1' : otherwise;
  if (const auto* layered = content->As<ILayered>()) return static_cast<char>('0' + std::min(layered->layer, 9));
  // The room that is left: MaxFill 3 with CurrentFill 1 reads as '2'.
  if (const auto* filled = content->As<INeedToFilled>())
    return static_cast<char>('0' + filled->MaxFill - filled->CurrentFill);
  return content->As<IColored>() ? static_cast<char>(std::toupper(otherwise)) : '1';
}

void BlockerLevel::Play(const std::string& acts) {
  static const std::map<std::string, HitReason> hits{
      {"hit", HitReason::Unknown}, {"blast", HitReason::BombExplosion}, {"vacuum", HitReason::Vacuum}};
  std::istringstream words(acts);
  int x = 0, y = 0;
  for (std::string act; words >> act >> x >> y;) {
    CAPTURE(act);
    if (act == "tap") {
      Played<MatchClickRule>().Tap(&At(x, y));
    } else {
      ++Session().rule->matchDate;
      // An act that isn't in `hits` makes at() throw.
      At(x, y).HitAndScore(hits.at(act));
      Session().rule->SetMode(PlayingMode::Matching, false);
    }
    CHECK(RunUntil(PlayingMode::Wait).back() == PlayingMode::Wait);
  }
}

void CheckBlocker(const std::string& kind, const std::vector<BlockerCase>& cases) {
  for (const BlockerCase& one : cases) {
    CAPTURE(one.what);
    BlockerLevel level(kind, one.before);
    level.Play(one.acts);
    CHECK(level.Read() == one.after);
  }
}
