// Which matches the swap rule sees on the board, and what they bring.

#include "session/rules/MatchThreeSwapRule.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/SlotGenerator.h"
#include "board/effects/ScoreEffect.h"
#include "engine/Tween.h"
#include "foundation/kit/Collections.h"
#include "session/rules/ControlAssistant.h"

namespace {

using Contents = std::vector<ISlotContent*>;

// A cell without an active slot and a slot without content both give null, so the walks below stop
// at the board's edge with no check of bounds.
ISlotContent* ContentAt(int2 cell) {
  const Slot* slot = Slot::allActive->At(cell);
  return slot ? slot->GetCurrentContent() : nullptr;
}

// The colour by which a content matches, or none. One that refuses to go would be matched for ever.
IColored* MatchingColor(ISlotContent* content) {
  const auto* destroyable = content ? content->As<IDestroyable>() : nullptr;
  return destroyable && !destroyable->CanDestroy() ? nullptr : content ? content->As<IColored>() : nullptr;
}

// The content of a cell if it is of a colour that matches.
ISlotContent* MatchAt(int2 cell, ItemColor color) {
  ISlotContent* content = ContentAt(cell);
  const IColored* colored = MatchingColor(content);
  return colored && ItemColorUtils::IsMatchWith(colored->color, color) ? content : nullptr;
}

// Keeps the order of first arrival and drops repeats, so that Count() counts contents and not the
// ways in which they were found.
void AddOnce(Contents& to, const Contents& from) {
  for (ISlotContent* content : from)
    if (std::find(to.begin(), to.end(), content) == to.end()) to.push_back(content);
}

// Steps before it looks, so the content of the starting cell isn't part of the line. With one
// colour at x = 2, 3 and 4, a walk to the right from 2 gives 3 and 4 and ends at 5.
Contents LineFrom(int2 cell, Side side, ItemColor color) {
  Contents line;
  while (ISlotContent* content = MatchAt(cell = cell + side, color)) line.push_back(content);
  return line;
}

// The squares that the cell is a corner of, without the cell itself.
Contents Squares(int2 cell, ItemColor color) {
  Contents all;
  for (const Side side : Utils::straightSides) {
    Contents square;
    for (const int turn : {0, 1, 2})
      if (ISlotContent* content = MatchAt(cell + Utils::RotateSide(side, turn), color)) square.push_back(content);
    // Two of three are no square. Two full squares that share a neighbour give 3 + 3 - 1 = 5
    // contents here, since the shared one is added once.
    if (square.size() == 3) AddOnce(all, square);
  }
  return all;
}

}  // namespace

// Reads the board as the slots hold it at this moment. FindMoves relies on that: it exchanges two
// chips in the slots, asks here, and changes them back.
std::optional<MatchThreeSwapRule::Solution> MatchThreeSwapRule::MatchAnaliz(Slot* slot) const {
  ISlotContent* content = slot ? slot->GetCurrentContent() : nullptr;
  IColored* colored = MatchingColor(content);
  if (!colored) return std::nullopt;
  // MatchAnyColor calls back into this method, but with a physical colour lent to the chip.
  if (ItemColorUtils::IsUniversalColor(colored->color)) return MatchAnyColor(slot, *colored);

  Solution solution{.position = slot->position, .color = colored->color, .contents = {content}};
  Contents horizontal = LineFrom(solution.position, Side::Right, solution.color);
  AddOnce(horizontal, LineFrom(solution.position, Side::Left, solution.color));
  Contents vertical = LineFrom(solution.position, Side::Top, solution.color);
  AddOnce(vertical, LineFrom(solution.position, Side::Bottom, solution.color));
  const Contents square = squares ? Squares(solution.position, solution.color) : Contents();
  // The slot's own content isn't counted in these lists, so two others are enough for a line of
  // three. One on the left and one on the right will do.
  solution.horizontal = horizontal.size() > 1;
  solution.vertical = vertical.size() > 1;
  solution.square = !square.empty();
  // A direction that is too short adds nothing: two above and one on the right make a match of
  // three, not of four.
  if (solution.horizontal) AddOnce(solution.contents, horizontal);
  if (solution.vertical) AddOnce(solution.contents, vertical);
  AddOnce(solution.contents, square);
  // The own content is in from the start, so a count of one means neither a line nor a square.
  if (solution.Count() < 2) return std::nullopt;
  return solution;
}

// A chip that matches every colour takes the one of its neighbours that makes the largest match.
std::optional<MatchThreeSwapRule::Solution> MatchThreeSwapRule::MatchAnyColor(Slot* slot, IColored& colored) const {
  std::optional<Solution> best;
  for (const Side side : Utils::straightSides) {
    ISlotContent* near = ContentAt(slot->position + side);
    const IColored* nearColored = near ? near->As<IColored>() : nullptr;
    if (!nearColored || !ItemColorUtils::IsPhysicalColor(nearColored->color)) continue;
    // MatchAnaliz takes the colour from the chip itself, so the chip has to wear the neighbour's
    // colour during the trial. The solution keeps that colour for its score and its bomb.
    colored.color = nearColored->color;
    std::optional<Solution> solution = MatchAnaliz(slot);
    // Between matches of equal size the first side tried wins.
    if (solution && (!best || solution->Count() > best->Count())) best = std::move(solution);
  }
  // Must be reached after the trials, or the chip would stay an ordinary one of the last colour
  // tried.
  colored.color = ItemColor::Universal;
  return best;
}

// A match turns up once for each slot that sees it: a plain line of three gives three solutions
// with the same contents. ChooseSolutions sorts that out.
std::vector<MatchThreeSwapRule::Solution> MatchThreeSwapRule::FindSolutions() const {
  std::vector<Solution> solutions;
  for (Slot* slot : *Slot::allActive)
    if (std::optional<Solution> solution = MatchAnaliz(slot)) solutions.push_back(std::move(*solution));
  return solutions;
}

// The player's last swap decides, then the middle of the match.
Slot* MatchThreeSwapRule::Solution::GetCenteredSlot(const std::function<bool(ISlotContent*)>& condition) const {
  Contents candidates;
  std::copy_if(contents.begin(), contents.end(), std::back_inserter(candidates),
               [&condition](ISlotContent* content) { return !condition || condition(content); });
  if (candidates.empty()) return nullptr;
  const auto isCandidate = [&candidates](const ISlotContent* content) {
    return std::find(candidates.begin(), candidates.end(), content) != candidates.end();
  };
  for (const ISlotContent* content : candidates)
    if (std::find(lastSwaped->begin(), lastSwaped->end(), content->slot) != lastSwaped->end()) return content->slot;
  if (square) return isCandidate(contents.front()) ? contents.front()->slot : Utils::GetRandom(candidates)->slot;

  // The crossing is the content that shares a row or a column with all the others. In an L of
  // (1,1), (2,1), (3,1), (1,2) and (1,3) only (1,1) passes, because (2,1) shares neither with
  // (1,2).
  if (vertical && horizontal && candidates.size() == contents.size())
    for (const ISlotContent* crossing : candidates) {
      const int2 cell = crossing->slot->position;
      const auto isInLine = [cell](const ISlotContent* content) {
        return content->slot->x() == cell.x || content->slot->y() == cell.y;
      };
      if (std::all_of(contents.begin(), contents.end(), isInLine)) return crossing->slot;
    }
  // The index counts places in the list, which starts with the slot's own content. For a line of
  // three found from its left end, 3 / 2 = 1 is the middle chip.
  const ISlotContent* middle = contents[contents.size() / 2];
  return isCandidate(middle) ? middle->slot : Utils::GetRandom(candidates)->slot;
}

// --- What a match brings

bool MatchThreeSwapRule::Fits(const Combination& row, const Solution& solution) const {
  // The count includes the slot's own content. Types without a case below ask for nothing more.
  if (solution.Count() < row.minCount) return false;
  switch (row.type) {
    case Combination::Type::Horizontal: return solution.horizontal && !solution.vertical;
    case Combination::Type::Vertical: return solution.vertical && !solution.horizontal;
    case Combination::Type::Cross: return solution.horizontal && solution.vertical;
    case Combination::Type::Square: return squares && solution.square;
    default: return true;
  }
}

// The largest matches first; none may share a slot with another.
std::vector<MatchThreeSwapRule::Solution> MatchThreeSwapRule::ChooseSolutions() const {
  std::vector<Solution> solutions = FindSolutions();
  // A cross of two lines of three counts 5 from its crossing but 3 from its ends. Sorted by size,
  // the whole cross comes first and its single lines then fall out as taken. Equal ones keep the
  // order of the board.
  std::stable_sort(solutions.begin(), solutions.end(),
                   [](const Solution& a, const Solution& b) { return a.Count() > b.Count(); });
  std::set<const ISlotContent*> taken;
  std::erase_if(solutions, [&taken](const Solution& solution) {
    const auto isTaken = [&taken](const ISlotContent* content) { return taken.contains(content); };
    if (std::any_of(solution.contents.begin(), solution.contents.end(), isTaken)) return true;
    taken.insert(solution.contents.begin(), solution.contents.end());
    return false;
  });
  return solutions;
}

void MatchThreeSwapRule::ChooseBomb(Solution& solution) const {
  const auto isPlain = [](const ISlotContent* content) { return content->EqualContent(SlotGenerator::MainChip()); };
  solution.bombSlot = solution.GetCenteredSlot(isPlain);
  // With no plain chip in the match there is no bomb, but the score and the slides still need a
  // slot. Without a condition all contents are candidates, so one is found.
  if (!solution.bombSlot) {
    solution.bombSlot = solution.GetCenteredSlot();
    return;
  }
  // The first fitting row wins, so a special shape has to stand above a more general one.
  for (const Combination& row : combinations)
    if (Fits(row, solution)) {
      solution.bomb = row.bomb;
      // A swapped slot that got its bomb no longer draws later matches to itself. The other one
      // stays in the list.
      std::erase(*lastSwaped, Ref<Slot>(solution.bombSlot));
      return;
    }
}

Routine<> MatchThreeSwapRule::MatchSolutions() {
  std::vector<Solution> solutions = ChooseSolutions();
  if (solutions.empty() || !SessionInfo::current->isPlaying) co_return;
  ++matchDate;
  // All bomb slots are chosen before the first hit, while the contents still lie as they were
  // matched.
  for (Solution& solution : solutions) ChooseBomb(solution);
  std::vector<Slide> slides;
  for (const Solution& solution : solutions) {
    int score = 0;
    for (ISlotContent* content : solution.contents) {
      content->birthDate = -1;
      score += content->slot->Hit(HitReason::Matching);
      if (content->EqualContent(SlotGenerator::MainChip())) slides.push_back({content, solution.bombSlot});
    }
    ++matchTrick;
    PlayPop(solution.contents.size());
    ScoreEffect::ShowScore(solution.bombSlot->object->Position(), score, solution.color);
  }
  // The new bombs come after the hits of all matches, so this round's hits are over before a bomb
  // lies in its slot.
  for (const Solution& solution : solutions)
    if (solution.bomb)
      if (ISlotContent* bomb = BoardContents::Add(solution.bomb, solution.bombSlot, solution.color)) {
        bomb->birthDate = matchDate;
        StartRoutine(ShowBirth(bomb));
      }
  constexpr float speed = 7;
  // Only the slides are waited for; the births of the bombs run beside them.
  co_await SlideTogether(std::move(slides), speed);
}
