#include "session/rules/MatchThreeSwapRule.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "board/Project.h"
#include "board/Slot.h"
#include "board/SlotGenerator.h"
#include "board/bombs/IChipMix.h"
#include "board/effects/ScoreEffect.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Tween.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/EasingFunctions.h"
#include "session/FieldAssistant.h"
#include "session/SessionInfo.h"
#include "session/rules/ControlAssistant.h"
#include "session/view/Feedback.h"

static const Registered<MatchThreeSwapRule> registered;

void MatchThreeSwapRule::Describe(Fields& f) {
  LevelRule::Describe(f);
  f("combinations", combinations)("bombMixes", bombMixes)("squares", squares);
  f("swap_duration", swap_duration)("hint_delay", hint_delay)("hand", hand);
}

void MatchThreeSwapRule::Combination::Describe(Fields& f) { f("bomb", bomb)("type", type)("minCount", minCount); }

// --- Matches

namespace {

using Contents = std::vector<ISlotContent*>;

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

void AddOnce(Contents& to, const Contents& from) {
  for (ISlotContent* content : from)
    if (std::find(to.begin(), to.end(), content) == to.end()) to.push_back(content);
}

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
    if (square.size() == 3) AddOnce(all, square);
  }
  return all;
}

}  // namespace

std::optional<MatchThreeSwapRule::Solution> MatchThreeSwapRule::MatchAnaliz(Slot* slot) const {
  ISlotContent* content = slot ? slot->GetCurrentContent() : nullptr;
  IColored* colored = MatchingColor(content);
  if (!colored) return std::nullopt;
  if (ItemColorUtils::IsUniversalColor(colored->color)) return MatchAnyColor(slot, *colored);

  Solution solution{.position = slot->position, .color = colored->color, .contents = {content}};
  Contents horizontal = LineFrom(solution.position, Side::Right, solution.color);
  AddOnce(horizontal, LineFrom(solution.position, Side::Left, solution.color));
  Contents vertical = LineFrom(solution.position, Side::Top, solution.color);
  AddOnce(vertical, LineFrom(solution.position, Side::Bottom, solution.color));
  const Contents square = squares ? Squares(solution.position, solution.color) : Contents();
  solution.horizontal = horizontal.size() > 1;
  solution.vertical = vertical.size() > 1;
  solution.square = !square.empty();
  if (solution.horizontal) AddOnce(solution.contents, horizontal);
  if (solution.vertical) AddOnce(solution.contents, vertical);
  AddOnce(solution.contents, square);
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
    colored.color = nearColored->color;
    std::optional<Solution> solution = MatchAnaliz(slot);
    if (solution && (!best || solution->Count() > best->Count())) best = std::move(solution);
  }
  colored.color = ItemColor::Universal;
  return best;
}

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

  if (vertical && horizontal && candidates.size() == contents.size())
    for (const ISlotContent* crossing : candidates) {
      const int2 cell = crossing->slot->position;
      const auto isInLine = [cell](const ISlotContent* content) {
        return content->slot->x() == cell.x || content->slot->y() == cell.y;
      };
      if (std::all_of(contents.begin(), contents.end(), isInLine)) return crossing->slot;
    }
  const ISlotContent* middle = contents[contents.size() / 2];
  return isCandidate(middle) ? middle->slot : Utils::GetRandom(candidates)->slot;
}

// --- Moves

// What covers several slots stays where it is.
static bool HoldsChipToSwap(const Slot& slot) {
  return slot.chip && slot.GetCurrentContent() == slot.chip.Get() && !slot.chip->As<IMultiSlot>();
}

const BombMix* MatchThreeSwapRule::FindMix(const IChip& a, const IChip& b) const {
  const auto found =
      std::find_if(bombMixes.begin(), bombMixes.end(), [&](const BombMix& row) { return IsMixOf(row, a, b); });
  return found == bombMixes.end() ? nullptr : &*found;
}

std::vector<MatchThreeSwapRule::Move> MatchThreeSwapRule::FindMoves() const {
  std::vector<Move> moves;
  for (const Side side : {Side::Right, Side::Top})
    for (Slot* slot : *Slot::allActive) {
      Slot* near = (*slot)[side];
      if (!near || !near->isActiveSlot || !HoldsChipToSwap(*slot) || !HoldsChipToSwap(*near)) continue;
      Move move{.from = slot->position, .to = near->position};
      if (FindMix(*slot->chip, *near->chip)) {
        constexpr int worthOfMix = 1000;
        move.contents = {slot->chip, near->chip};
        move.potencial = worthOfMix;
        moves.push_back(std::move(move));
        continue;
      }
      if (slot->Color() == near->Color() && slot->chip->As<IColored>() && near->chip->As<IColored>()) continue;

      AnalizSwap(*slot, *near);
      const std::optional<Solution> here = MatchAnaliz(slot), there = MatchAnaliz(near);
      AnalizSwap(*slot, *near);
      if (!here && !there) continue;
      const Solution& better = !there || (here && here->Count() > there->Count()) ? *here : *there;
      move.contents = better.contents;
      move.potencial = (here ? here->Count() : 0) + (there ? there->Count() : 0);
      moves.push_back(std::move(move));
    }
  return moves;
}

void MatchThreeSwapRule::AnalizSwap(Slot& a, Slot& b) {
  std::swap(a.chip, b.chip);
  std::swap(a.chip->slot, b.chip->slot);
}

std::optional<LevelRule::Colors> MatchThreeSwapRule::ColorGeneration(const Colors& colors, const NearColors& nears,
                                                                     GenerationType type) {
  if (type == GenerationType::AllUnkonwn || type == GenerationType::EvenFinal) return WithoutNear(colors, nears);
  const auto matches = [&nears](Side side, ItemColor color) {
    const auto near = nears.find(side);
    return near != nears.end() && ItemColorUtils::IsMatchWith(near->second, color);
  };
  // One between two of its colour would make a line.
  Colors free;
  for (const ItemColor color : colors)
    if (!(matches(Side::Left, color) && matches(Side::Right, color)) &&
        !(matches(Side::Top, color) && matches(Side::Bottom, color)))
      free.push_back(color);
  return Colors{Utils::GetRandom(free.empty() ? colors : free)};
}

// --- Swaps

void MatchThreeSwapRule::Control(bool isBegan, bool isPress, bool isOverUI, Vector2 point) {
  if (isBegan) {
    pressedSlot = nullptr;
    if (isOverUI) return;
    startPoint = point;
    const SceneObject* hit = ControlAssistant::ObjectAt(point);
    if (!hit) return;
    pressedSlot = hit->Get<Slot>();
  }
  if (!isPress && pressedSlot) {
    pressedSlot = nullptr;
    StartRoutine(ShowWay(0));
  }
  if (!isPress || !pressedSlot || isOverUI) return;
  const Vector2 way = point - startPoint;
  if (way.Length() <= Project::main->slot_offset / 2) return;
  for (const Side side : Utils::straightSides) {
    const float along = way.x * Utils::Cos(side) + way.y * Utils::Sin(side);
    const float across = std::abs(way.x * Utils::Sin(side)) + std::abs(way.y * Utils::Cos(side));
    if (along >= across) SwapByPlayer(pressedSlot, side);
  }
  pressedSlot = nullptr;
}

void MatchThreeSwapRule::SwapByPlayer(Slot* slot, Side side) {
  if (GetMode() == PlayingMode::Wait && slot && (*slot)[side]) StartRoutine(SwapByPlayerRoutine(slot, (*slot)[side]));
}

bool MatchThreeSwapRule::CanSwap(const Slot& a, const Slot& b) const {
  const auto isFree = [](const Slot& slot) {
    return slot.isActiveSlot && HoldsChipToSwap(slot) && Slot::IsInteractive(&slot);
  };
  const bool isPlacingBooster = FieldAssistant::main && FieldAssistant::main->isAddingHeadStartBooster;
  return !swaping && !isPlacingBooster && SessionInfo::current->isPlaying && !SessionInfo::current->OutOfLimit() &&
         &a != &b && isFree(a) && isFree(b);
}

Routine<> MatchThreeSwapRule::SwapByPlayerRoutine(Ref<Slot> a, Ref<Slot> b) {
  if (!CanSwap(*a, *b)) co_return;
  const Raised isSwaping(swaping);
  if (hand) hand->SetActive(false);
  const Ref<IChip> first = a->chip, second = b->chip;
  if (sound) sound->Play("SwapBegin");

  if (const BombMix* row = FindMix(*first, *second)) {
    SetMode(PlayingMode::Matching, false);
    co_await MixBombs(a, b, row->mix);
  } else {
    co_await Exchange(first, second);
    SwapChips(*a, *b);
    if (!MatchAnaliz(a) && !MatchAnaliz(b)) {
      if (sound) sound->Play("SwapFailed");
      co_await Exchange(second, first);
      SwapChips(*a, *b);
      co_return;
    }
  }
  Project::onSwapSuccess();
  SessionInfo::current->BurnMove();
  ++SessionInfo::current->swapEvent;
  *lastSwaped = {a, b};
  SetMode(PlayingMode::Matching, false);
}

// Two chips change places in small arcs around each other. They still lie below their own slots.
Routine<> MatchThreeSwapRule::Exchange(Ref<IChip> first, Ref<IChip> second) {
  constexpr float halfCircle = 3.14f, height = 0.2f;
  const Vector2 from = first->object->Position(), to = second->object->Position();
  const Vector2 aside = std::abs(to.x - from.x) < std::abs(to.y - from.y) ? Vector2{1, 0} : Vector2{0, 1};
  for (float time = 0; time < swap_duration; time += Clock::FrameTime()) {
    const float way = EasingFunctions::easeInOutQuad(time / swap_duration);
    const Vector2 arc = aside * std::sin(way * halfCircle) * height;
    first->object->SetPosition(Lerp(from, to, way) + arc);
    second->object->SetPosition(Lerp(to, from, way) - arc);
    co_await NextFrame();
  }
  first->object->SetPosition(to);
  second->object->SetPosition(from);
}

void MatchThreeSwapRule::SwapChips(Slot& a, Slot& b) {
  IChip* first = a.chip;
  IChip* second = b.chip;
  a.SetChip(second);
  b.SetChip(first);
  for (IChip* chip : {first, second}) chip->SetSorting();
}

Routine<> MatchThreeSwapRule::MixBombs(Ref<Slot> a, Ref<Slot> b, Ref<IChipMix> mixTemplate) {
  const Ref<IChip> first = a->chip, second = b->chip;
  const Vector2 from = a->object->Position(), to = b->object->Position();
  for (float time = 0; time < swap_duration; time += Clock::FrameTime()) {
    first->object->SetPosition(Lerp(from, to, EasingFunctions::easeInOutQuad(time / swap_duration)));
    co_await NextFrame();
  }
  const Ref<IChipMix> mix = Content::Emit(mixTemplate);
  mix->object->SetPosition(second->object->Position());
  *lastSwaped = {a, b};
  ++matchDate;
  mix->Prepare(first, second);
  a->Hit(HitReason::Matching);
  b->Hit(HitReason::Matching);
  mix->Activate();
  first->Hide();
  second->Hide();
  mixTrick = true;
  ++matchTrick;
  co_await While([mix] { return mix.Get() != nullptr; });
}

// --- What a match brings

bool MatchThreeSwapRule::Fits(const Combination& row, const Solution& solution) const {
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
  if (!solution.bombSlot) {
    solution.bombSlot = solution.GetCenteredSlot();
    return;
  }
  for (const Combination& row : combinations)
    if (Fits(row, solution)) {
      solution.bomb = row.bomb;
      std::erase(*lastSwaped, Ref<Slot>(solution.bombSlot));
      return;
    }
}

Routine<> MatchThreeSwapRule::MatchSolutions() {
  std::vector<Solution> solutions = ChooseSolutions();
  if (solutions.empty() || !SessionInfo::current->isPlaying) co_return;
  ++matchDate;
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
  for (const Solution& solution : solutions)
    if (solution.bomb)
      if (ISlotContent* bomb = FieldAssistant::Add(solution.bomb, solution.bombSlot, solution.color)) {
        bomb->birthDate = matchDate;
        StartRoutine(ShowBirth(bomb));
      }
  constexpr float speed = 7;
  co_await SlideTogether(std::move(slides), speed);
}

// --- The modes

Routine<> MatchThreeSwapRule::SessionModes(PlayingMode playingMode) {
  if (playingMode == PlayingMode::Wait) {
    constexpr int manyMatches = 6, mostMatches = 10;
    if (matchTrick >= manyMatches) Feedback::Play(matchTrick >= mostMatches ? "Megamatch" : "Multimatch");
    matchTrick = 0;
    if (hint_delay > 0) StartRoutine(ShowHint());
    constexpr float timeToTry = 1.5f;
    if (!SessionInfo::current->swapEvent) StartRoutine(ShowWay(timeToTry));
  } else if (playingMode == PlayingMode::Matching) {
    co_await Until([this] { return !swaping; });  // bombs may still be mixing
    co_await MatchSolutions();
  } else if (playingMode == PlayingMode::Gravity) {
    co_await NextFrame();
    if (std::exchange(mixTrick, false)) Feedback::Play("Mix");
  }
}

Routine<> MatchThreeSwapRule::ShowHint() {
  if (*Slot::interactive || !SessionInfo::current->settings.showHints) co_return;
  for (const double end = Clock::Time() + hint_delay; Clock::Time() < end;) {
    co_await NextFrame();
    if (GetMode() != PlayingMode::Wait) co_return;
  }
  Utils::GetRandom(FindMoves()).Flash();
}

void MatchThreeSwapRule::Move::Flash() const {
  for (ISlotContent* content : contents)
    if (auto* chip = content->As<IChip>()) chip->Flashing();
}

Routine<> MatchThreeSwapRule::ShowWay(float delay) {
  co_await Seconds(delay);
  const auto isNeeded = [this] {
    return GetMode() == PlayingMode::Wait && !swaping && SessionInfo::current->settings.showHints;
  };
  if (!hand || hand->IsActive() || !isNeeded()) co_return;
  const std::vector<Move> moves = FindMoves();
  if (moves.empty()) co_return;
  const Move& best = *std::max_element(moves.begin(), moves.end(),
                                       [](const Move& a, const Move& b) { return a.potencial < b.potencial; });
  const Vector2 from = Slot::allActive->At(best.from)->object->Position(),
                to = Slot::allActive->At(best.to)->object->Position();
  best.Flash();
  hand->SetActive(true);
  for (int times = 3; times > 0 && isNeeded(); --times) {
    hand->SetPosition(from);
    co_await TweenScale(hand, 1, 0.2f).Ease(Ease::OutBack);
    co_await TweenWorldPosition(hand, to, 0.6f).Ease(Ease::InOutSine);
    co_await TweenScale(hand, 0, 0.2f).Delay(0.2f);
  }
  hand->SetActive(false);
}
