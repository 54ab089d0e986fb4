/*
 * Builds LevelDesign values in code, from rows of signs or by chance, out of templates looked up
 * by name. Slots and their contents come first; then OpenColumns adds an entry and an exit to each
 * column, so it has to run after the last slot. Mix picks its goals from what lies on the finished
 * board. The boards of chance draw from the shared Random, so its state decides them.
 */
#include "pilot/LevelSketch.h"

#include <algorithm>
#include <set>
#include <sstream>

#include "board/IBlock.h"
#include "board/IChip.h"
#include "board/goals/ILevelGoal.h"
#include "board/levels/LevelDesign.h"
#include "engine/Random.h"
#include "foundation/kit/Content.h"
#include "session/rules/LevelRule.h"

namespace {

SlotContent Setting(const std::string& name) {
  SlotContent setting;
  setting.name = name;
  setting.type = SlotContent::GetContentType(Content::GetTemplate<ISlotContent>(name));
  return setting;
}

void Ask(LevelDesign& design, const std::string& goal, const std::map<std::string, int>& numbers) {
  LevelGoalInfo& info = design.goals.emplace_back();
  info.goal = Content::GetTemplate<ILevelGoal>(goal);
  for (const auto& [name, number] : numbers) info[name].SetInt(number);
}

// New chips come in on top of each column, exits lie at its foot.
void OpenColumns(LevelDesign& design) {
  // Keyed by x, with the highest and the lowest slot of each column. The pointers lead into
  // design.slots, so no slot may be added while they are in use. A column of one slot gets both
  // settings.
  std::map<int, std::pair<SlotSettings*, SlotSettings*>> ends;
  for (SlotSettings& slot : design.slots) {
    auto& [top, foot] = ends[slot.position.x];
    if (!top || slot.position.y > top->position.y) top = &slot;
    if (!foot || slot.position.y < foot->position.y) foot = &slot;
  }
  for (const auto& [x, column] : ends) {
    column.first->content.push_back(Setting("Generator"));
    column.second->content.push_back(Setting("DropSlot"));
  }
}

}  // namespace

// There must be at least one row, and none shorter than the first, as they are indexed without a
// check. A sign that the legend lacks makes at() throw.
LevelDesign LevelSketch::Draw(const std::vector<std::string>& rows, const std::map<char, std::string>& legend) {
  LevelDesign design;
  design.number = 1;
  design.movesCount = 99;
  design.type = Content::GetTemplate<LevelRule>("ClickRule");
  design.fieldSize = {static_cast<int>(rows.front().size()), static_cast<int>(rows.size())};
  Ask(design, "ColorGoal", {{"count", 1}, {"count_0", 100}});
  for (int y = 0; y < design.height(); ++y)
    for (int x = 0; x < design.width(); ++x) {
      // y grows upwards while the rows run downwards: with 8 rows, y = 0 reads rows[7] and y = 7
      // reads rows[0].
      const char sign = rows[static_cast<std::size_t>(design.height() - 1 - y)][static_cast<std::size_t>(x)];
      if (sign == ' ') continue;
      SlotSettings& slot = design.slots.emplace_back();
      slot.position = {x, y};
      if (sign == '.') continue;
      std::istringstream words(sign == '?' ? "SimpleChip" : legend.at(sign));
      std::string word;
      words >> word;
      SlotContent& content = slot.content.emplace_back(Setting(word));
      while (words >> word) {
        // Each further word must be a name and an integer, as in layer=3; stoi throws when no
        // number follows. The value is stored both as a number and as a direction, because the
        // text doesn't tell which one the content reads.
        const std::size_t equals = word.find('=');
        const int value = std::stoi(word.substr(equals + 1));
        LevelParameter& parameter = content[word.substr(0, equals)];
        parameter.SetInt(value);
        parameter.Direction = static_cast<Direction>(value);
      }
      // The name is read before the push_back, which can move the vector's elements and leave
      // content dangling.
      auto* block = Content::GetTemplate<ISlotContent>(content.name)->As<IBlock>();
      if (block && block->CanItContainChip()) slot.content.push_back(Setting("SimpleChip"));
    }
  OpenColumns(design);
  return design;
}

// --- Boards of chance

namespace {

// Parameters of all kinds; each reads its own.
SlotContent SettingByChance(const ISlotContent& blocker) {
  SlotContent setting = Setting(blocker.object->name);
  setting["layer"].SetInt(Random::Range(1, 5));
  setting["fill"].SetInt(Random::Range(1, 12));
  setting["priority"].SetInt(Random::Range(0, 3));
  setting["open"].SetBool(Random::Range(0, 2) == 0);
  setting["direction"].Direction = static_cast<Direction>(Random::Range(0, 4));
  return setting;
}

// The cells that it would cover, or none when one of them isn't free.
std::vector<int2> Place(ISlotContent& blocker, SlotContent& setting, int2 cell, const std::set<int2>& free) {
  std::vector<int2> cells{cell};
  // The direction is set before the sides are asked for, and on the blocker itself. The cell stays
  // first in the list, which Fill relies on.
  if (auto* large = blocker.As<IMultiSlot>()) {
    if (auto* turned = blocker.As<IDirection>()) turned->Direction = setting["direction"].Direction;
    for (const auto& [side, reach] : large->GetFilledSide()) cells.push_back(cell + side);
  }
  const bool fits = std::all_of(cells.begin(), cells.end(), [&free](int2 one) { return free.contains(one); });
  return fits ? cells : std::vector<int2>();
}

}  // namespace

std::vector<ISlotContent*> LevelSketch::Blockers() {
  return Content::GetTemplateList<ISlotContent>([](ISlotContent* content) {
    const bool lies = content->As<IChip>() || content->As<IBlock>();
    return lies && !content->As<IBomb>() && !content->As<IDefaultSlotContent>();
  });
}

namespace {

// Chips, and among them blockers of these kinds wherever they fit.
void Fill(LevelDesign& design, const std::vector<ISlotContent*>& blockers, float share) {
  std::vector<int2> cells = design.Area().GetPoints();
  std::set<int2> free(cells.begin(), cells.end());
  Random::Shuffle(cells);
  for (const int2 cell : cells) {
    if (!free.contains(cell)) continue;
    ISlotContent& blocker = *Random::Choice(blockers);
    SlotContent setting = SettingByChance(blocker);
    std::vector<int2> covered;
    if (Random::Value() < share) covered = Place(blocker, setting, cell, free);
    // Nothing covered means that chance chose a chip or that the blocker didn't fit; either way
    // this cell gets a plain chip.
    const bool isFree = covered.empty();
    if (isFree) covered = {cell};
    for (const int2 one : covered) {
      free.erase(one);
      design.slots.emplace_back().position = one;
    }
    // The first of the slots just added, which is the cell itself: with 14 slots of which 4 are
    // new, this is index 10. Only this one holds the blocker; the others that it covers stay bare.
    SlotSettings& first = design.slots[design.slots.size() - covered.size()];
    if (!isFree) first.content.push_back(setting);
    auto* block = blocker.As<IBlock>();
    if (isFree || (block && block->CanItContainChip())) first.content.push_back(Setting("SimpleChip"));
  }
  OpenColumns(design);
}

}  // namespace

LevelDesign LevelSketch::Mix() {
  LevelDesign design;
  design.number = 1;
  design.colorCount = Random::Range(4, 7);
  design.fieldSize = {Random::Range(6, 11), Random::Range(6, 10)};
  design.deep = Random::Range(0, 4) == 0;
  const std::vector<std::string> rules{"ClickRule", "ClickRule", "SwapRule", "ChainRule"};
  design.type = Content::GetTemplate<LevelRule>(Random::Choice(rules));
  Fill(design, Blockers(), 0.3f);

  std::set<std::string> asked;
  // The insert comes last in the condition, so a name is marked as asked only when its goal is
  // really added, and meeting the same name again adds no second goal.
  for (const SlotSettings& slot : design.slots)
    for (const SlotContent& content : slot.content)
      if (asked.size() < 2 && Random::Range(0, 10) == 0 && Content::GetTemplate<ILevelGoal>(content.name + "Goal") &&
          asked.insert(content.name).second)
        Ask(design, content.name + "Goal", {{"count", 3}});
  if (asked.empty()) Ask(design, "ColorGoal", {{"count", 1}, {"count_0", 30}});
  return design;
}

LevelDesign LevelSketch::Only(ISlotContent& blocker) {
  LevelDesign design;
  design.number = 1;
  design.movesCount = 150;
  design.fieldSize = {8, 8};
  design.type = Content::GetTemplate<LevelRule>("ClickRule");
  // On 64 cells a share of 0.08 makes about 5 blockers when each covers a single cell.
  Fill(design, {&blocker}, 0.08f);
  Ask(design, blocker.object->name + "Goal", {{"count", 1}});
  return design;
}
