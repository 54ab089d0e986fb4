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

LevelDesign LevelSketch::Draw(const std::vector<std::string>& rows, const std::map<char, std::string>& legend) {
  LevelDesign design;
  design.number = 1;
  design.movesCount = 99;
  design.type = Content::GetTemplate<LevelRule>("ClickRule");
  design.fieldSize = {static_cast<int>(rows.front().size()), static_cast<int>(rows.size())};
  Ask(design, "ColorGoal", {{"count", 1}, {"count_0", 100}});
  for (int y = 0; y < design.height(); ++y)
    for (int x = 0; x < design.width(); ++x) {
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
        const std::size_t equals = word.find('=');
        const int value = std::stoi(word.substr(equals + 1));
        LevelParameter& parameter = content[word.substr(0, equals)];
        parameter.SetInt(value);
        parameter.Direction = static_cast<Direction>(value);
      }
    }
  OpenColumns(design);
  return design;
}

// --- Boards of chance

namespace {

// All that a level can hold besides chips, power-ups and what only goals bring.
std::vector<ISlotContent*> Blockers() {
  return Content::GetTemplateList<ISlotContent>([](ISlotContent* content) {
    const bool lies = content->As<IChip>() || content->As<IBlock>();
    return lies && !content->As<IBomb>() && !content->As<IDefaultSlotContent>();
  });
}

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
  if (auto* large = blocker.As<IMultiSlot>()) {
    if (auto* turned = blocker.As<IDirection>()) turned->Direction = setting["direction"].Direction;
    for (const auto& [side, reach] : large->GetFilledSide()) cells.push_back(cell + side);
  }
  const bool fits = std::all_of(cells.begin(), cells.end(), [&free](int2 one) { return free.contains(one); });
  return fits ? cells : std::vector<int2>();
}

}  // namespace

LevelDesign LevelSketch::Mix() {
  LevelDesign design;
  design.number = 1;
  design.colorCount = Random::Range(4, 7);
  design.fieldSize = {Random::Range(6, 11), Random::Range(6, 10)};
  design.deep = Random::Range(0, 4) == 0;
  design.type = Content::GetTemplate<LevelRule>(
      Random::Choice(std::vector<std::string>{"ClickRule", "ClickRule", "SwapRule", "ChainRule"}));

  std::set<int2> free;
  const int2 size = design.Area().size;
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y) free.insert({x, y});
  const std::vector<ISlotContent*> blockers = Blockers();
  std::vector<int2> cells(free.begin(), free.end());
  Random::Shuffle(cells);
  for (const int2 cell : cells) {
    if (!free.contains(cell)) continue;
    constexpr float shareOfBlockers = 0.3f;
    ISlotContent& blocker = *Random::Choice(blockers);
    SlotContent setting = SettingByChance(blocker);
    std::vector<int2> covered =
        Random::Value() < shareOfBlockers ? Place(blocker, setting, cell, free) : std::vector<int2>();
    for (const int2 one : covered) {
      free.erase(one);
      design.slots.emplace_back().position = one;
    }
    if (!covered.empty()) design.slots[design.slots.size() - covered.size()].content.push_back(setting);
    const bool hasChipToo =
        !covered.empty() && blocker.As<IBlock>() && dynamic_cast<IBlock&>(blocker).CanItContainChip();
    if (covered.empty()) {
      free.erase(cell);
      design.slots.emplace_back().position = cell;
    }
    if (covered.empty() || hasChipToo) design.slots.back().content.push_back(Setting("SimpleChip"));
  }
  OpenColumns(design);

  std::set<std::string> asked;
  for (const SlotSettings& slot : design.slots)
    for (const SlotContent& content : slot.content)
      if (asked.size() < 2 && Random::Range(0, 10) == 0 && Content::GetTemplate<ILevelGoal>(content.name + "Goal") &&
          asked.insert(content.name).second)
        Ask(design, content.name + "Goal", {{"count", 3}});
  if (design.goals.empty()) Ask(design, "ColorGoal", {{"count", 1}, {"count_0", 30}});
  return design;
}
