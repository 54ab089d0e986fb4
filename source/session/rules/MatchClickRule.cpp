/*
 * Takes a tap on a group of matching chips or on a bomb, hits what it reaches and steers the modes
 * until the board is at rest. Control leads over Tap to Match, which sends bombs to TriggerBomb
 * and the rest to MatchGroup; both raise matchDate and set the mode to Matching. SessionModes
 * compares matchDate with settledDate to tell whether gravity still has to run for a match. After
 * that ShowHelpers shows on the chips what their group would make, and KeepMarks lays patches
 * under such groups. Preview and tap look up the same combinations.
 */
#include "session/rules/MatchClickRule.h"

#include <algorithm>
#include <climits>

#include "board/BoardContents.h"
#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "board/SlotGenerator.h"
#include "board/SlotRenderer.h"
#include "board/SpriteHelper.h"
#include "board/bombs/CrossExplosionMix.h"
#include "board/effects/ScoreEffect.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Random.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/EasingFunctions.h"
#include "foundation/kit/WaitWithDelay.h"
#include "session/FieldAssistant.h"
#include "session/boosters/BoosterAssistant.h"
#include "session/rules/ControlAssistant.h"
#include "session/view/Feedback.h"

template struct Registered<MatchClickRule>;

void MatchClickRule::Describe(Fields& f) {
  LevelRule::Describe(f);
  f("combinations", combinations)("bombMixes", bombMixes)("mark", mark);
}

void MatchClickRule::Combination::Describe(Fields& f) {
  f("bomb", bomb)("minCount", minCount)("minVCount", minVCount)("minHCount", minHCount)("helper", helper);
  f("vert", vert)("randomBetween", randomBetween)("bombToRandom", bombToRandom);
}

bool MatchClickRule::Combination::IsSuitable(const std::vector<ISlotContent*>& content) const {
  if (static_cast<int>(content.size()) < minCount) return false;
  int2 least{INT_MAX, INT_MAX}, greatest{INT_MIN, INT_MIN};
  for (const ISlotContent* part : content) {
    const int2 cell = part->slot->position;
    least = {std::min(least.x, cell.x), std::min(least.y, cell.y)};
    greatest = {std::max(greatest.x, cell.x), std::max(greatest.y, cell.y)};
  }
  // The distance between the outermost cells, not their number: five chips in a row have an
  // extent.x of 4, and minHCount is held against that.
  const int2 extent = greatest - least;
  if (extent.y < minVCount || extent.x < minHCount) return false;
  // Equal minimums leave the direction out of it. Otherwise vert asks for a shape at least as high
  // as wide: an extent of x 1 and y 3 suits only a row with vert set, x 3 and y 1 only one
  // without, and a square counts as high.
  return minVCount == minHCount || vert == (extent.y >= extent.x);
}

// --- Groups

namespace {

void AddGroup(MatchClickRule::Group& group, Slot* slot) {
  // Added before the search goes on, since the group is also the record of visited slots;
  // otherwise two neighbours would call each other without end.
  group.push_back(slot);
  ISlotContent* content = slot->GetCurrentContent();
  auto* matchable = content->As<IMatchable>();
  if (!matchable) return;
  for (const Side side : Utils::straightSides) {
    Slot* near = (*slot)[side];
    if (!near || !near->isActiveSlot || std::find(group.begin(), group.end(), near) != group.end()) continue;
    // Each slot asks with its own content, so the match is tested between neighbours and not
    // against the first slot.
    if (matchable->CanMatch(near->GetCurrentContent())) AddGroup(group, near);
  }
}

std::vector<ISlotContent*> ContentsOf(const MatchClickRule::Group& group) {
  std::vector<ISlotContent*> contents;
  for (const Slot* slot : group) contents.push_back(slot->GetCurrentContent());
  return contents;
}

}  // namespace

MatchClickRule::Group MatchClickRule::Matcher(Slot* first) {
  Group group;
  ISlotContent* content = first->GetCurrentContent();
  // Without coloured content the group stays empty, and a lone coloured chip gives a group of one.
  // Callers therefore ask for at least two.
  if (content && content->As<IColored>()) AddGroup(group, first);
  return group;
}

std::vector<MatchClickRule::Group> MatchClickRule::FindMoves() const {
  std::vector<Group> groups;
  SlotGrid& active = *Slot::allActive;
  std::vector<const Slot*> seen;
  seen.reserve(active.Count());
  for (Slot* slot : active) {
    if (std::find(seen.begin(), seen.end(), slot) != seen.end()) continue;
    Group group = Matcher(slot);
    // Groups of one are noted too, though only larger ones are returned. A group of five is
    // searched once and not again from its other four slots.
    seen.insert(seen.end(), group.begin(), group.end());
    if (group.size() > 1) groups.push_back(std::move(group));
  }
  return groups;
}

// A bomb counts only where it can be tapped: not under a block and not outside a deep level's window.
bool MatchClickRule::IsThereAnyMoves() {
  return std::any_of(Slot::allActive->begin(), Slot::allActive->end(), [](Slot* slot) {
    ISlotContent* content = slot->GetCurrentContent();
    return content && (content->As<IBomb>() || Matcher(slot).size() > 1);
  });
}

// --- Taps

void MatchClickRule::Control(bool isBegan, bool, bool isOverUI, Vector2 point) {
  if (isOverUI || !isBegan) return;
  const SceneObject* hit = ControlAssistant::ObjectAt(point);
  if (Slot* slot = hit ? hit->Get<Slot>() : nullptr) Tap(slot);
}

void MatchClickRule::Tap(Slot* slot) { StartRoutine(Match(slot)); }

Routine<> MatchClickRule::Match(Ref<Slot> slot) {
  ISlotContent* content = slot->GetCurrentContent();
  // MatchGroup relies on this test for content, as it uses the content of the slot without asking
  // again.
  if (!FieldAssistant::IsPlayersTurn() || !slot->isActiveSlot || !Slot::IsInteractive(slot) || !content ||
      content->As<INonClickable>())
    co_return;
  if (content->As<IBomb>())
    co_await TriggerBomb(slot);
  else
    co_await MatchGroup(slot);
}

Routine<> MatchClickRule::MatchGroup(Ref<Slot> slot) {
  const Group area = Matcher(slot);
  if (area.size() < 2) {
    ISlotContent* alone = slot->GetCurrentContent();
    // A lone chip costs no move and leaves the mode as it is.
    if (auto* chip = alone->As<SimpleChip>()) chip->PlayCantMatchAnim();
    co_return;
  }
  // Raised before SetMode, because SessionModes waits for it to go down. It stays up over the
  // slide, the hits and the making of the power-up.
  const Raised isMatching(matching);
  ++matchDate;
  SetMode(PlayingMode::Matching, false);

  std::vector<ISlotContent*> content = ContentsOf(area);
  // Only contents equal to the main chip count towards a power-up and slide into it. area keeps
  // the others, so they are still hit: a group of six with one other part is judged as five.
  std::erase_if(content, [](const ISlotContent* part) { return !part->EqualContent(SlotGenerator::MainChip()); });
  // Read before the hits, as the tapped chip is among those hit and the power-up takes its colour
  // afterwards.
  const ItemColor color = slot->Color();
  const Ref<IChip> bomb = ChooseBomb(content, *slot);
  const std::vector<Ref<Slot>> hitSlots(area.begin(), area.end());
  if (bomb) {
    isGenerateBomb = true;
    std::vector<Slide> slides;
    for (ISlotContent* part : content) {
      slides.push_back({part, slot});
      part->destroyingEffect = nullptr;  // it goes into the power-up
    }
    constexpr float speed = 10;
    co_await SlideTogether(std::move(slides), speed);
  }
  // The hits have to come before the power-up is added: the tapped slot belongs to the group, so a
  // power-up already lying there would be hit with it.
  HitGroup({hitSlots.begin(), hitSlots.end()}, *slot);
  if (bomb) {
    if (ISlotContent* made = BoardContents::Add(bomb, slot, color, false, false)) StartRoutine(ShowBirth(made));
    CountForReports(bomb->object->name);
  }
  co_await NextFrame();
  SessionInfo::current->BurnMove();
  RaiseDialogueEvent("chip_matched");
}

const MatchClickRule::Combination* MatchClickRule::CombinationOf(const std::vector<ISlotContent*>& content) const {
  // The first suitable row wins, so the order of combinations matters. With a minCount of 5 ahead
  // of one of 7 and all else equal, a group of eight would get the row for 5.
  const auto row = std::find_if(combinations.begin(), combinations.end(),
                                [&content](const Combination& combination) { return combination.IsSuitable(content); });
  return row == combinations.end() ? nullptr : &*row;
}

// A random row makes what the tapped chip shows.
IChip* MatchClickRule::ChooseBomb(const std::vector<ISlotContent*>& content, const Slot& slot) const {
  const Combination* row = CombinationOf(content);
  if (!row) return nullptr;
  if (!row->randomBetween) return row->bomb;
  const SpriteHelper* preview = slot.GetCurrentContent()->object->GetBelow<SpriteHelper>();
  const ::Sprite* shown = preview && preview->renderer ? preview->renderer->sprite : nullptr;
  // A preview with "right" in its sprite name gives bomb; anything else, a missing preview
  // included, gives bombToRandom. The one not chosen goes along as alternativeBomb.
  const bool isFirst = shown && shown->name.find("right") != std::string::npos;
  IChip* made = isFirst ? row->bomb : row->bombToRandom;
  made->As<IRandomBomb>()->alternativeBomb = isFirst ? row->bombToRandom : row->bomb;
  return made;
}

void MatchClickRule::HitGroup(const Group& group, Slot& slot) {
  // Colour and place are read before the loop, which hits this slot as well.
  const ItemColor color = slot.Color();
  const Vector2 place = slot.object->Position();
  int score = 0;
  for (Slot* part : group) score += part->Hit(HitReason::Matching);
  PlayPop(group.size());
  ScoreEffect::ShowScore(place, score, color);
  IChip::Explode(place, 3, -20 * static_cast<float>(group.size()));
}

// Tasks and tournaments have theirs counted where it comes onto the board (BoardContents::Add).
void MatchClickRule::CountForReports(const std::string& madeBomb) {
  // The first part found in the name decides, so Bomb has to stand last: BatteryBomb contains it
  // too, but counts as Battery. A name with none of the three is not counted.
  static constexpr std::pair<std::string_view, LevelSpendingType> kinds[]{
      {"Battery", LevelSpendingType::GenerateBattery},
      {"Rocket", LevelSpendingType::GenerateDrill},
      {"Bomb", LevelSpendingType::GenerateBomb},
  };
  for (const auto& [part, type] : kinds)
    if (madeBomb.find(part) != std::string::npos) return LevelData::Instance()->AddLevelSpendingData(type, 1);
}

// --- Bombs

Routine<> MatchClickRule::TriggerBomb(Ref<Slot> slot) {
  const std::vector<IChip*> chain = FindChain(*slot);
  ++matchDate;
  // Has to be sought before any hit, while the bombs still lie in their slots.
  const std::optional<Mix> mix = FindMix(*slot, chain);
  SessionInfo::current->BurnMove();
  if (!mix) {
    slot->HitAndScore(HitReason::Matching);
    SetMode(PlayingMode::Matching, false);
    RaiseDialogueEvent("bomb_triggered");
    co_return;
  }

  GameStatus::Instance().Add(Status::destroy_power_up, static_cast<int>(chain.size()));
  RaiseDialogueEvent("bomb_mix_triggered");
  const Raised isMatching(matching);
  SetMode(PlayingMode::Matching, false);
  // Keeps the names and not the bombs, as PraiseMix asks for them only after the bombs were hit.
  mixedBomb = {mix->first->object->name, mix->second->object->name};
  EnlargeMix(*mix->row, chain);
  co_await MixBombs(slot, {chain.begin(), chain.end()}, mix->first, mix->second, mix->row->mix);
  RaiseDialogueEvent("bomb_triggered");
}

// All bombs that touch the tapped one, directly or over others; it is among them then.
std::vector<IChip*> MatchClickRule::FindChain(const Slot& slot) {
  // Both the waiting list and the record of visited slots. The tapped slot is not put in at the
  // start but comes in as a neighbour of its neighbour, so a bomb alone gives an empty chain and
  // two side by side give a chain of two.
  std::vector<const Slot*> queue;
  std::vector<IChip*> chain;
  const auto isNew = [&queue](const Slot* near) {
    return near && near->isActiveSlot && near->chip && std::find(queue.begin(), queue.end(), near) == queue.end();
  };
  for (const Side side : Utils::straightSides)
    if (const Slot* near = slot[side]; isNew(near) && near->chip->As<IBomb>()) queue.push_back(near);
  // Runs by index, because the loop itself adds to queue and that would break iterators.
  for (std::size_t i = 0; i < queue.size(); ++i) {
    chain.push_back(queue[i]->chip);
    for (const Side side : Utils::straightSides)
      if (const Slot* near = (*queue[i])[side]; isNew(near) && near->GetCurrentContent()->As<IBomb>())
        queue.push_back(near);
  }
  return chain;
}

// The tapped bomb and its neighbours are asked first, then any two of the chain.
std::optional<MatchClickRule::Mix> MatchClickRule::FindMix(const Slot& slot, const std::vector<IChip*>& chain) {
  std::vector<std::pair<IChip*, IChip*>> pairs;
  for (const Side side : Utils::straightSides) {
    const Slot* near = slot[side];
    ISlotContent* content = near && near->isActiveSlot ? near->GetCurrentContent() : nullptr;
    if (content && near->chip && content->As<IBomb>()) pairs.emplace_back(slot.chip, near->chip);
  }
  // Each two bombs come in both orders, so a chain of three adds six pairs.
  for (IChip* first : chain)
    for (IChip* second : chain)
      if (first != second) pairs.emplace_back(first, second);

  // Rows go before pairs: an earlier row wins even with two bombs far from the tapped one. Only
  // within one row do the pairs of the tapped bomb come first.
  for (BombMix& row : bombMixes)
    for (const auto& [first, second] : pairs)
      if (IsMixOf(row, *first, *second)) return Mix{&row, first, second};
  return std::nullopt;
}

// Several rockets and a bomb make a larger cross, from then on in this level.
void MatchClickRule::EnlargeMix(BombMix& row, const std::vector<IChip*>& chain) {
  const auto count = [&chain](const auto& isKind) {
    return Utils::Count(chain, [&](const IChip* bomb) { return isKind(bomb->object->name); });
  };
  // Compares the whole name, as a BatteryBomb would otherwise count as well. Two rockets with one
  // bomb pass the test below, two rockets with two bombs don't.
  const int bombs = count([](const std::string& name) { return name == "Bomb"; });
  const int rockets = count([](const std::string& name) { return name.find("Rocket") != std::string::npos; });
  if (rockets > 1 && bombs == 1 && row.mix->As<CrossExplosionMix>())
    row.mix = Content::GetTemplate<IChipMix>("CrossBigExplosionMix");
}

static constexpr float timeToMeet = 0.2f;  // of the bombs of a mix

Routine<> MatchClickRule::MixBombs(Ref<Slot> slot, std::vector<Ref<IChip>> chain, Ref<IChip> first, Ref<IChip> second,
                                   Ref<IChipMix> mixTemplate) {
  const Ref<IChip> tapped = slot->chip;
  for (IChip* bomb : chain)
    if (bomb != tapped) StartRoutine(TweenInChip(bomb, tapped));
  // As long as TweenInChip takes, so the bombs have met when the mix appears.
  co_await Seconds(timeToMeet);

  const Ref<IChipMix> mix = Content::Emit(mixTemplate);
  mix->object->SetPosition(tapped->object->Position());
  mix->Prepare(second, first);
  mix->SetEmitPosition(slot->position);
  for (IChip* bomb : chain) {
    // A bomb may be gone after the wait or through an earlier hit, and its Ref is then null.
    if (!bomb) continue;
    bomb->slot->Hit(HitReason::Matching);
    bomb->Hide();
  }
  mix->Activate();
  // TriggerBomb waits for this routine and keeps matching raised meanwhile, so SessionModes goes
  // on to Gravity only when the mix is gone.
  co_await While([mix] { return mix.Get() != nullptr; });
}

Routine<> MatchClickRule::TweenInChip(Ref<IChip> chained, Ref<IChip> target) {
  for (float time = 0; time < timeToMeet && chained && target; time += Clock::FrameTime()) {
    const float way = EasingFunctions::easeInOutQuad(time / timeToMeet);
    // Starts from where the bomb is now, not from where it began, so the steps build on each
    // other: at 0.1 of 0.2 seconds way is 0.5, and the bomb covers half of the distance that is
    // left.
    chained->object->SetPosition(Lerp(chained->object->Position(), target->object->Position(), way));
    co_await NextFrame();
  }
}

// --- The modes

Routine<> MatchClickRule::SessionModes(PlayingMode playingMode) {
  if (playingMode == PlayingMode::Wait) StartRoutine(KeepMarks());
  if (playingMode == PlayingMode::Gravity && !mixedBomb.a.empty()) {
    co_await NextFrame();
    PraiseMix();
  }
  if (playingMode != PlayingMode::Matching) co_return;

  HideHelpers();
  const auto isAtRest = [this] { return !matching && ISlotContent::gravityLockers->IsEmpty(); };
  // With matchDate 5 and settledDate 4 this waits for rest, notes the 5 and yields Gravity. When
  // Matching comes again with the same date and nothing moving, it is skipped and the helpers are
  // shown. The date is noted before the yield, or Gravity would be asked for again each time.
  if (!isAtRest() || settledDate != matchDate) {
    co_await WaitWithDelay(isAtRest, 0);
    settledDate = matchDate;
    co_yield PlayingMode::Gravity;
  }
  ShowHelpers();
  const bool letGo = DestroyNeedToFilledChip();
  const bool isAnyGoing =
      std::any_of(needToFilledChipList.begin(), needToFilledChipList.end(),
                  [](INeedToFilled* container) { return dynamic_cast<ISlotContent*>(container)->destroying; });
  // A container still being destroyed asks for Matching again. Failing that, one just set off asks
  // for Gravity, and with neither the turn goes on to Reaction.
  if (isAnyGoing) co_yield PlayingMode::Matching;
  co_yield letGo ? PlayingMode::Gravity : PlayingMode::Reaction;
}

void MatchClickRule::PraiseMix() {
  // The exchange empties mixedBomb, so one mix is praised once, however often Gravity comes.
  const auto [first, second] = std::exchange(mixedBomb, {});
  if (first == "BatteryBomb" || second == "BatteryBomb")
    Feedback::Play("BatteryMix");
  else
    Feedback::Play(first == "Bomb" && second == "Bomb" ? "BombMix" : "RocketMix");
}

bool MatchClickRule::DestroyNeedToFilledChip() {
  // Containers that are gone are taken out first, as the loop below and SessionModes use the rest
  // without asking.
  std::erase_if(needToFilledChipList, [](const Ref<INeedToFilled>& container) { return !container; });
  bool letGo = false;
  for (INeedToFilled* container : needToFilledChipList)
    if (container->CurrentFill == container->MaxFill) {
      auto* content = dynamic_cast<ISlotContent*>(container);
      content->StartRoutine(content->_Destroying(false));
      letGo = true;
    }
  return letGo;
}

// --- Chips show which bomb their group would make

void MatchClickRule::ShowHelpers() {
  for (const Group& group : FindMoves()) {
    const std::vector<ISlotContent*> contents = ContentsOf(group);
    const Combination* row = CombinationOf(contents);
    if (!row || !row->helper) continue;
    Direction direction = Direction::Bottom;
    // Bottom stands for no direction, and DrawDirection passes over it when it looks through
    // helpedBefore.
    if (row->helper->name.find("rocket") != std::string::npos) direction = DrawDirection(contents);
    for (ISlotContent* content : contents) {
      ShowHelper(content, row->helper, direction);
      helped.emplace_back(content, direction);
    }
  }
}

// Once for a group: it is shown anew each time the board has come to rest.
Direction MatchClickRule::DrawDirection(const std::vector<ISlotContent*>& group) const {
  // One chip that had a direction is enough for the whole group, so a group that has grown since
  // keeps the old one.
  for (const auto& [content, direction] : helpedBefore)
    if (direction != Direction::Bottom && std::find(group.begin(), group.end(), content.Get()) != group.end())
      return direction;
  return Random::Range(0, 2) == 0 ? Direction::Top : Direction::Right;
}

void MatchClickRule::HideHelpers() {
  // When Matching comes a second time in one match, helped is already empty. The test then saves
  // helpedBefore from being wiped, and DrawDirection still finds the earlier directions.
  if (!helped.empty()) helpedBefore = std::exchange(helped, {});
  for (const auto& [content, direction] : helpedBefore)
    if (content) ShowHelper(content, nullptr, Direction::Bottom);
}

void MatchClickRule::ShowHelper(ISlotContent* chip, const ::Sprite* texture, Direction direction) {
  for (SpriteHelper* holder : chip->object->GetAllBelow<SpriteHelper>()) holder->SetTexture(*chip, texture, direction);
  // The sprite helpers are set before this, so content without an animator still gets or loses its
  // preview.
  if (!chip->animator) return;
  if (texture)
    chip->animator->CompleteAndPlay("Idle");
  else
    chip->animator->Complete("Idle");
}

// --- Their groups lie on patches of light

// From when the board has come to rest until something happens to it.
Routine<> MatchClickRule::KeepMarks() {
  if (!mark || targetIsReached) co_return;  // the bombs of the bonus leave nothing of a group
  for (const Group& group : FindMoves())
    if (const Combination* row = CombinationOf(ContentsOf(group)); row && row->helper) ShowMark(group);
  // Choosing a booster leaves the marks in place; they go once its logic plays or another mode
  // begins.
  co_await While([this] {
    const BoosterAssistant* boosters = BoosterAssistant::main;
    return mode == PlayingMode::Wait || (mode == PlayingMode::Booster && boosters && !boosters->logicIsPlaying);
  });
  HideMarks();
}

void MatchClickRule::ShowMark(const Group& group) {
  std::vector<int2> cells;
  for (const Slot* slot : group) cells.push_back(slot->position);
  SlotRenderer* patch = Content::Emit(mark);
  patch->object->SetParent(*BoardContents::sceneFolder, SceneObject::Keeping::Local);
  patch->Rebuild(std::move(cells));
  marks.push_back(patch);
}

void MatchClickRule::HideMarks() {
  // The list is emptied before the first patch is killed, and patches that are already gone are
  // passed over.
  for (SlotRenderer* patch : std::exchange(marks, {}))
    if (patch) patch->Kill();
}
