/*
 * Turns the placeholder colours of a level design into the real ones of a session. SetMask builds
 * colorMask, from design colour to real colour, with the picks of PreferredColors first and a
 * seeded shuffle behind them. BakeColors then chooses open colours in design terms, asking the
 * rule cell by cell, and translates the slots through the mask at the very end. HelpColor raises
 * entries of colorWeight, from which SimpleChip draws new chips. The order is fixed: baking needs
 * the mask and the rule, and help needs the colorTarget that the goals fill.
 */
#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/goals/ColorCollectionGoal.h"
#include "board/levels/LevelData.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Collections.h"
#include "session/rules/LevelRule.h"
#include "shell/Core.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/tasks/TaskManager.h"

// Level files name colours by their place: the first one, the second one. Here each session gives
// them real ones, and fills the cells whose colour the file leaves open.

std::vector<ItemColor> SessionInfo::ColorsInPlay() const {
  // Two design colours can share one real colour, so the values of the mask are filtered here; the
  // result keeps the mask's order.
  std::vector<ItemColor> colors;
  for (const auto& [designColor, realColor] : colorMask)
    if (std::find(colors.begin(), colors.end(), realColor) == colors.end()) colors.push_back(realColor);
  return colors;
}

// Takes no notice of colorWeight, unlike SimpleChip::RandomColorValue.
ItemColor SessionInfo::RandomColor() const { return Utils::GetRandom(ColorsInPlay()); }

// --- The choice of colours

void SessionInfo::SetMask() {
  const auto& all = ItemColorUtils::physiscalColors;
  // The count serves below as an index limit into both `all` and `colors`, so it is checked before
  // anything is changed.
  if (design.colorCount < 0 || design.colorCount > static_cast<int>(all.size()))
    throw std::invalid_argument("Level " + std::to_string(design.number) + " can't have " +
                                std::to_string(design.colorCount) + " colours");

  std::vector<ItemColor> colors = PreferredColors();
  // The shuffle depends on the level number and the project's seed alone, so the same pair gives
  // the same order again.
  URandom random(design.number * *Project::randomSeed);
  // The search below runs on this copy because `colors` grows inside the loop. Every physical
  // colour ends up in `colors` at least once, so it is never shorter than `all` and colors[i]
  // stays in range.
  const std::vector<ItemColor> preferred = colors;
  for (const ItemColor color : Utils::Unsort(std::vector(all.begin(), all.end()), &random))
    if (std::find(preferred.begin(), preferred.end(), color) == preferred.end()) colors.push_back(color);

  colorMask.clear();
  colorWeight.clear();
  // With colorCount 4 and preferred colours A, A, the first two design colours both become A and
  // the other two take the head of the shuffle. Both maps get the same keys in the same order,
  // which RandomColorValue and DebugColorWeight rely on.
  for (std::size_t i = 0; i < static_cast<std::size_t>(design.colorCount); ++i) {
    colorMask[all[i]] = colors[i];
    colorWeight[all[i]] = 1;
  }
}

// What tournaments and daily tasks ask for comes first. A colour may come twice, but not where goals
// tell colours apart.
std::vector<ItemColor> SessionInfo::PreferredColors() const {
  std::vector<ItemColor> preferred;
  const Core* core = Core::Instance();
  if (!core) return preferred;
  if (core->tournamentManager) {
    // Universal stands for "nothing asked". Each running tournament with a condition overwrites
    // the one before, so the last of them decides and at most one colour is added.
    ItemColor asked = ItemColor::Universal;
    for (const auto& tournament : core->tournamentManager->GetAllTournamentData())
      if (tournament->IsTournamentOnGoing() && tournament->myTournamentData)
        if (const auto* condition = tournament->FirstCondition())
          asked = Utilities::GetItemColorFromStatus(condition->Status());
    if (asked != ItemColor::Universal) preferred.push_back(asked);
  }
  const auto& tasks = SaveManager::privateData().taskData;
  if (!core->taskManager || !core->taskManager->Available() || !tasks) return preferred;

  // ColorCollectionGoal counts by real colour, so with such a goal in the design a repeated colour
  // is dropped; otherwise it is kept and takes a second place in the mask.
  const bool hasColorGoal = std::any_of(design.goals.begin(), design.goals.end(), [](const LevelGoalInfo& info) {
    return info.goal && info.goal->As<ColorCollectionGoal>();
  });
  for (const int status : tasks->randomColorsTask) {
    const ItemColor color = Utilities::GetItemColorFromStatus(static_cast<Status>(status));
    const bool isNew = std::find(preferred.begin(), preferred.end(), color) == preferred.end();
    if (isNew || !hasColorGoal) preferred.push_back(color);
  }
  return preferred;
}

// --- The chips of the start

namespace {

using Cells = std::unordered_map<int2, SlotSettings*>;

LevelRule::NearColors ColorsAround(const Cells& cells, int2 position) {
  // Sides without a slot, without content or without a matchable colour get no entry, so the rule
  // sees only neighbours that could form a group.
  LevelRule::NearColors colors;
  for (const Side side : Utils::allSides) {
    SlotSettings* near = Utils::Get(cells, position + side);
    SlotContent* content = near ? near->Current() : nullptr;
    if (!content) continue;
    if (const ItemColor color = (*content)["color"].ItemColor; ItemColorUtils::IsMatchableColor(color))
      colors[side] = color;
  }
  return colors;
}

// A lamp takes its colour by itself.
bool HasChipToColor(SlotSettings& slot) {
  const SlotContent* chip = slot.Chip();
  return chip && chip->name.find("LavaLamp") == std::string::npos;
}

// Like a chequered board: the odd cells, the even ones between them, then the odd ones once more.
void ColorInTurns(LevelRule& rule, std::vector<SlotSettings>& slots, const LevelRule::Colors& colors) {
  // The map points into `slots`, so that vector must not grow or shrink while the passes run.
  Cells cells;
  for (SlotSettings& slot : slots) cells[slot.position] = &slot;
  // Candidates for all open cells are worked out before the first is painted, so they reflect only
  // the colours that were there at the start. Only the current content of a slot is looked at
  // here; what lies beneath is left to ColorTheRest.
  std::vector<std::pair<SlotSettings*, std::optional<LevelRule::Colors>>> open;
  for (SlotSettings& slot : slots)
    if (SlotContent* content = slot.Current(); content && ItemColorUtils::IsUnknown((*content)["color"].ItemColor))
      open.emplace_back(&slot, rule.ColorGeneration(colors, ColorsAround(cells, slot.position),
                                                    LevelRule::GenerationType::AllUnkonwn));

  for (const int pass : {0, 1, 2})
    for (auto& [slot, candidates] : open) {
      // The cell (2, 3) has the sum 5 and is painted in passes 0 and 2, while (2, 2) is painted in
      // pass 1. Testing for != 0 also counts negative odd sums as odd, since their remainder is
      // -1.
      const bool isOdd = (slot->position.x + slot->position.y) % 2 != 0;
      if (isOdd == (pass == 1)) continue;
      const LevelRule::NearColors nears = ColorsAround(cells, slot->position);
      // By now the even cells have their colours, so the candidates are drawn afresh from the full
      // list against the real surroundings, and the first choice is replaced.
      if (pass == 2) candidates = rule.ColorGeneration(colors, nears, LevelRule::GenerationType::EvenFinal);
      // No value means that the cell is left alone, whereas an empty list means that no colour
      // fits and any will do. For a list that isn't empty the rule has to return at least one
      // colour, or value() or at(0) throws.
      if (!candidates || !HasChipToColor(*slot)) continue;
      const auto type = isOdd ? LevelRule::GenerationType::OddSlots : LevelRule::GenerationType::EvenSlots;
      (*slot->Current())["color"].ItemColor =
          candidates->empty() ? Utils::GetRandom(colors) : rule.ColorGeneration(*candidates, nears, type).value().at(0);
    }
}

// Below a block the chip is still open.
void ColorTheRest(SlotSettings& slot, const LevelRule::Colors& colors) {
  for (SlotContent& content : slot.content) {
    // The slot's chip is coloured even if it has no "color" parameter yet; other contents only if
    // they have one. Colours that are already known stay.
    const bool takesColor = &content == slot.Chip() || content.HasParameter("color");
    if (takesColor && ItemColorUtils::IsUnknown(content["color"].ItemColor))
      content["color"].ItemColor = Utils::GetRandom(colors);
  }
}

}  // namespace

// Needs colorMask and the rule, so Bake calls it after the rule is emitted. Until the last loop
// everything is in design colours, because the rule and the level file speak of those.
void SessionInfo::BakeColors() {
  LevelRule::Colors colors;
  for (const auto& [designColor, realColor] : colorMask) colors.push_back(designColor);
  ColorInTurns(*rule, design.slots, colors);
  for (SlotSettings& slot : design.slots) {
    const bool hasChip = HasChipToColor(slot);
    if (hasChip) ColorTheRest(slot, colors);
    // Each content may pass through the mask only once. With the mask 0:2,2:4 a chip of colour 0
    // becomes 2, and a second pass would make it 4. Colours that aren't physical have no real
    // counterpart and stay as they are.
    for (SlotContent* content : {hasChip ? slot.Chip() : nullptr, slot.Block()})
      if (content && ItemColorUtils::IsPhysicalColor((*content)["color"].ItemColor))
        (*content)["color"].ItemColor = Utils::Get(colorMask, (*content)["color"].ItemColor);
  }
}

// --- Help after lost attempts

// New chips take the goals' colours more often, or some others where no goal has a colour.
void SessionInfo::HelpColor() {
  // When goals ask for as many colours as the level has, there is none left to prefer over
  // another.
  if (colorTarget.size() == static_cast<std::size_t>(design.colorCount)) return;
  std::vector<ItemColor> favoured;
  for (const auto& [designColor, realColor] : colorMask)
    if (colorTarget.contains(realColor) || (colorTarget.empty() && favoured.size() < 3))
      favoured.push_back(designColor);
  if (favoured.empty()) return;
  Log::Debug("[SessionInfo] Color:" + std::to_string(favoured.size()));

  // Each helper level gives one raise of 0.2, dealt out in turn. With level 4 and three favoured
  // colours the first goes from 1 to 1.4 and the other two to 1.2. The clamp stops a colour at 2,
  // twice its normal weight.
  for (int i = 0; i < LevelData::Instance()->GetHelperLevel(); ++i) {
    float& weight = colorWeight[favoured[static_cast<std::size_t>(i) % favoured.size()]];
    weight = std::clamp(weight + 0.2f, 0.5f, 2.f);
  }
  DebugColorWeight();
}

void SessionInfo::DebugColorWeight() const {
  std::string line =
      "[SessionInfo] Helper level:" + std::to_string(LevelData::Instance()->GetHelperLevel()) + ";weight:";
  // at() throws for a missing key, so colorWeight must hold no design colour that colorMask lacks.
  for (const auto& [designColor, weight] : colorWeight)
    line += std::string(EnumName(colorMask.at(designColor))) + " = " + types::WriteNumber(weight) + ", ";
  Log::Debug(line);
}
