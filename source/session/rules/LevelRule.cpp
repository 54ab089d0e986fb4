/*
 * Runs a level as a chain of modes. For each mode SessionPipeline runs a common opening, the
 * rule's own SessionModes and a common ending, and a co_yield names the mode that follows; the
 * lines after it are written for the case that it wasn't reached. A move usually goes from Wait
 * through Matching, Gravity and Reaction, round again while things fall, then through Shuffle and
 * TargetChecking back to Wait. Members such as reactors, hasDrop and matchDate carry what one mode
 * has to tell the next.
 */
#include "session/rules/LevelRule.h"

#include <algorithm>
#include <array>
#include <set>

#include "board/IBlock.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/SlotGenerator.h"
#include "board/SlotRenderer.h"
#include "board/SpriteHelper.h"
#include "board/Teleport.h"
#include "board/bombs/BombMix.h"
#include "board/effects/IEffect.h"
#include "developer/TestingManager.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Pair.h"
#include "foundation/kit/WaitWithDelay.h"
#include "session/FieldAssistant.h"
#include "session/boosters/BoosterAssistant.h"
#include "session/boosters/BoosterPanel.h"
#include "session/boosters/FieldBoosters.h"
#include "session/levelend/CompleteBonus.h"
#include "session/rules/GuideHand.h"
#include "shell/AudioAssistant.h"
#include "shell/UIAssistant.h"

void LevelRule::Describe(Fields& f) {
  f("scoreBonus", scoreBonus)("slotRenderer", slotRenderer)("birthEffect", birthEffect);
  f("soundTrack", soundTrack)("hand", hand)("howToPlay", howToPlay);
}

void LevelRule::Initialize() { sound = object->Get<ContentSound>(); }

// A routine keeps the memory of its object, so this one has to go first.
void LevelRule::OnDestroy() { currentSessionPipeline = {}; }

// --- What most rules decide alike

Routine<> LevelRule::SessionModes(PlayingMode) { co_return; }

// AllUnkonwn gets each colour that wouldn't match a straight neighbour, and EvenFinal gets no
// answer. Other types get a single colour: a random one of those given or, if there are none, one
// of the neighbours' colours.
std::optional<LevelRule::Colors> LevelRule::ColorGeneration(const Colors& colors, const NearColors& nears,
                                                            GenerationType type) {
  if (type == GenerationType::AllUnkonwn) return WithoutNear(colors, nears);
  if (type == GenerationType::EvenFinal) return std::nullopt;
  if (!colors.empty()) return Colors{Utils::GetRandom(colors)};
  // The set drops repeats, so a colour that lies around three times is no likelier than one that
  // lies there once.
  std::set<ItemColor> around;
  for (const auto& [side, color] : nears) around.insert(color);
  return Colors{Utils::GetRandom(Colors(around.begin(), around.end()))};
}

// Only straight neighbours rule a colour out; one that touches at a corner doesn't. The result can
// be empty.
LevelRule::Colors LevelRule::WithoutNear(const Colors& colors, const NearColors& nears) {
  Colors free;
  std::copy_if(colors.begin(), colors.end(), std::back_inserter(free), [&](ItemColor color) {
    return std::none_of(nears.begin(), nears.end(), [color](const auto& near) {
      return Utils::IsStraight(near.first) && ItemColorUtils::IsMatchWith(near.second, color);
    });
  });
  return free;
}

bool LevelRule::IsMixOf(const BombMix& row, const IChip& a, const IChip& b) {
  // Chips are told apart by the template they were copied from, since their own objects are all
  // different.
  const Pair<const SceneObject*> templates{row.firstBomb->object, row.secondBomb->object};
  return templates == Pair<const SceneObject*>{a.original, b.original};
}

// Each frame sets the contents anew between their own slot and the target, and passes over those
// that have gone or are doomed. At speed 4 the slide takes about a quarter of a second.
Routine<> LevelRule::SlideTogether(std::vector<Slide> slides, float speed) {
  for (float way = 0; way <= 1; way += Clock::FrameTime() * speed) {
    for (const auto& [content, to] : slides)
      if (content && !content->object->IsDoomed())
        content->object->SetPosition(Lerp(content->slot->object->Position(), to->object->Position(), way));
    co_await NextFrame();
  }
}

namespace {

// Lifts all pictures of the content above the board until SetSorting is called on it again.
void PutOverAll(const ISlotContent& content) {
  constexpr int overAll = 100'000;
  for (SpriteHelper* picture : content.object->GetAllBelow<SpriteHelper>()) picture->SetSorting(overAll);
}

}  // namespace

Routine<> LevelRule::ShowBirth(Ref<ISlotContent> powerUp) {
  constexpr float springingUp = 0.1f, comingToRest = 0.25f;
  // The lock keeps EndMatching from taking the board for quiet while the power-up springs up.
  ISlotContent::gravityLockers->Add(powerUp);
  AudioAssistant::Shot("booster_generate");
  if (powerUp->animator) powerUp->animator->Play("Birth");
  PutOverAll(*powerUp);
  if (birthEffect) {
    IEffect* effect = Content::Emit(birthEffect);
    effect->object->SetPosition(powerUp->object->Position());
    effect->Play();
  }
  co_await Seconds(springingUp);
  // Released before the last wait, so that the board can go on while the picture comes to rest.
  ISlotContent::gravityLockers->Remove(powerUp);
  co_await Seconds(comingToRest);
  // The power-up may have been used or taken off its slot during the waits.
  if (powerUp && powerUp->slot) powerUp->SetSorting();
}

void LevelRule::PlayPop(std::size_t chips) {
  static constexpr std::array<std::size_t, 5> leastChips{2, 3, 4, 5, 7};
  // Counts the steps that the number of chips has reached: 2 chips give note 1, 5 and 6 give 4,
  // and 7 or more give 5. A single chip reaches none and is lifted to 1.
  const auto note = std::upper_bound(leastChips.begin(), leastChips.end(), chips) - leastChips.begin();
  AudioAssistant::Shot("pop_" + std::to_string(std::max<std::ptrdiff_t>(note, 1)));
}

// --- The modes

PlayingMode LevelRule::GetMode() const {
  // While a booster runs, the mode that it sets stands in for the stored one, so callers can get
  // something other than Booster.
  if (mode == PlayingMode::Booster && BoosterAssistant::main && BoosterAssistant::main->boosterMode)
    return *BoosterAssistant::main->boosterMode;
  return mode;
}

// With force the new mode begins at once, whatever is running. Without it the mode is only noted,
// and only during Wait: EndWait sees the change and moves on. At other times the request is
// dropped.
void LevelRule::SetMode(PlayingMode newMode, bool force) {
  if (force) {
    BeginMode(newMode);
    currentSessionPipeline.Step();
  } else if (GetMode() == PlayingMode::Wait) {
    mode = newMode;
  }
}

void LevelRule::Complete() {
  if (mode != PlayingMode::Wait) return;
  // EndWait notices the changed mode in its loop and passes it on; the same holds for Fail.
  mode = PlayingMode::YouWin;
  SessionInfo::current->completeWithCheat = true;
}

void LevelRule::Fail() {
  if (mode == PlayingMode::Wait) mode = PlayingMode::YouLose;
}

void LevelRule::BeginMode(PlayingMode playingMode) {
  mode = playingMode;
  // Assigning the new pipeline drops the old one, wherever it stood.
  currentSessionPipeline = SessionPipeline(playingMode);
}

Routine<> LevelRule::SessionPipeline(PlayingMode playingMode) {
  co_await PreSessionModes(playingMode);
  co_await SessionModes(playingMode);
  co_await PostSessionModes(playingMode);
}

Routine<> LevelRule::PreSessionModes(PlayingMode playingMode) {
  switch (playingMode) {
    case PlayingMode::Wait: return BeginWait();
    case PlayingMode::Matching: return BeginMatching();
    case PlayingMode::Reaction: return RunReaction();
    case PlayingMode::TargetChecking: return CheckTargets();
    case PlayingMode::Shuffle: return EnsureMove();
    case PlayingMode::Bonus: return RunBonus();
    case PlayingMode::YouWin: return YouWin();
    case PlayingMode::YouLose: return YouLose();
    case PlayingMode::Booster: return RunBooster();
    default: return {};
  }
}

Routine<> LevelRule::PostSessionModes(PlayingMode playingMode) {
  switch (playingMode) {
    case PlayingMode::Wait: return EndWait();
    case PlayingMode::Matching: return EndMatching();
    case PlayingMode::Gravity: return EndGravity();
    case PlayingMode::TargetChecking: return CompleteLevel();
    default: return {};
  }
}

Routine<> LevelRule::BeginWait() {
  // Looks at what lies on the board, so it runs at the first Wait, and only then. It must come
  // before reactors is filled, which holds plain pointers into reactions.
  if (!std::exchange(hasInit, true)) KeepReactionsOfLevel();
  if (std::exchange(isGenerateBomb, false)) RaiseDialogueEvent("generated_bomb_landing");
  Project::onStartWaitingNextMove();
  // The count to be expected after one paid move: with 20 left now, RunReaction takes 19 as a move
  // done. A free action leaves 20, and added moves give another number.
  eachMoveReaction = SessionInfo::current->GetMovesCount() - 1;
  reactors.clear();
  for (const auto& reaction : reactions) reactors.push_back(reaction.get());
  co_return;
}

// Those whose blocker is on the board, or whose goal is in the level.
void LevelRule::KeepReactionsOfLevel() {
  std::set<std::string> names;
  for (const ILiveContent* content : *ILiveContent::all)
    if (content) names.insert(content->object->name);
  // "CrateReaction" stays if an object named "Crate" or "CrateGoal" is there. A name without
  // "Reaction" is compared whole.
  std::erase_if(reactions, [&names](const auto& reaction) {
    const std::string blocker = reaction->name.substr(0, reaction->name.find("Reaction"));
    return !names.contains(blocker) && !names.contains(blocker + "Goal");
  });
  needToFilledChipList = GetNeedToFilledChips();
}

Routine<> LevelRule::EndWait() {
  // Three things end the wait: a reached target, a chosen booster, or a mode set from outside. A
  // booster goes before the mode.
  while (GetMode() == PlayingMode::Wait && !SessionInfo::current->mBooster) {
    if (!targetIsReached && SessionInfo::current->IsCompleteTarget()) co_yield PlayingMode::TargetChecking;
    co_await NextFrame();
  }
  co_yield SessionInfo::current->mBooster ? PlayingMode::Booster : GetMode();
}

Routine<> LevelRule::BeginMatching() {
  const int moves = SessionInfo::current->GetMovesCount();
  // A new move count opens a new round of reactions. If hasDrop stayed up from the last round,
  // RunReaction would go straight to Shuffle.
  if (std::exchange(lastReactionMove, moves) != moves) hasDrop = false;
  co_return;
}

Routine<> LevelRule::EndMatching() {
  constexpr float rest = 0.1f;
  bool wasBusy = false;
  // Waits until nothing has held the board for a little over 0.1 seconds on end; each busy frame
  // starts the count again.
  for (float quiet = 0; quiet <= rest; co_await NextFrame()) {
    const bool isBusy = !ISlotContent::gravityLockers->IsEmpty();
    wasBusy |= isBusy;
    quiet = isBusy ? 0 : quiet + Clock::FrameTime();
  }
  // Matches made since the last time here also call for falling, even if nothing held the board.
  // Only when neither happened is it the reactions' turn.
  const bool hasMatched = std::exchange(settledDate, matchDate) != matchDate;
  co_yield wasBusy || hasMatched ? PlayingMode::Gravity : PlayingMode::Reaction;
}

Routine<> LevelRule::EndGravity() {
  // IsSettled knows a falling chip only by its flag, so the chips get a frame to start.
  co_await NextFrame();
  co_await WaitWithDelay(IsSettled, 0);
  co_yield PlayingMode::Matching;
}

bool LevelRule::IsSettled() {
  return std::none_of(Slot::all->begin(), Slot::all->end(), [](const Slot* slot) {
    // Three things keep the board unsettled: a falling chip, a busy teleport, and an empty
    // generator slot, which still has a chip to bring. A generator under a block has none to bring
    // and doesn't count.
    if (slot->chip && slot->chip->falling) return true;
    if (const Teleport* way = slot->GetModifier<Teleport>(); way && way->IsBusy()) return true;
    return !slot->chip && !slot->block && slot->GetModifier<SlotGenerator>();
  });
}

namespace {
Routine<> RunAndNote(Routine<> part, std::shared_ptr<bool> hasEnded) {
  co_await std::move(part);
  *hasEnded = true;
}
}  // namespace

Routine<bool> LevelRule::RunApart(Routine<> part) {
  // Both routines hold the flag, so it lasts whichever goes first. It's raised only after the part
  // has run to its end, so one that was broken off gives false and the caller can go on.
  const auto hasEnded = std::make_shared<bool>(false);
  co_await StartRoutine(RunAndNote(std::move(part), hasEnded));
  co_return *hasEnded;
}

// The result goes through a member, as RunApart only tells whether the part ended.
Routine<> LevelRule::React() { reactionResult = co_await reactors.front()->React(); }

// After a move all reactions have their turn, each followed by falling if it moved something. An
// action that cost no move starts none; where moves were added, those of type Move are left out.
Routine<> LevelRule::RunReaction() {
  const bool isMoveDone = eachMoveReaction == SessionInfo::current->GetMovesCount();
  std::erase_if(reactors, [isMoveDone](const Reaction* reaction) {
    return reaction->GetReactionType() == ReactionType::Move && !isMoveDone;
  });
  // All reactions have had their turn and the last fall is over.
  if (hasDrop) co_yield PlayingMode::Shuffle;
  if (!reactors.empty()) {
    const bool hasReacted = co_await RunApart(React());
    // A reaction that broke off counts as complete; otherwise an old result could keep it at the
    // front and run it again.
    if (!hasReacted) reactionResult = ReactionResult::Complete;
    // With GravityAndRepeate the reaction stays at the front and is asked again after the fall.
    // With Complete the next one follows at once, without a fall. Other results remove it and let
    // things fall.
    if (reactionResult != ReactionResult::GravityAndRepeate) reactors.erase(reactors.begin());
    if (reactionResult == ReactionResult::Complete) co_yield PlayingMode::Reaction;
  }
  // With the list empty, one more fall follows, and then the next visit goes on to Shuffle.
  hasDrop = reactors.empty();
  co_yield PlayingMode::Gravity;
}

Routine<> LevelRule::EnsureMove() {
  if (IsThereAnyMoves()) {
    SessionInfo::current->Save(false);
    co_yield PlayingMode::TargetChecking;
  }
  // Goals still on their way are let arrive before the chips change places.
  co_await Until([] { return ISlotContent::targetCollectionLockers->IsEmpty(); });
  AudioAssistant::Shot("board_shuffle");
  if (Shuffle(false)) co_yield PlayingMode::Matching;
  // No try gave a board with a move, so the level ends here: towards a win if the targets are
  // reached, else lost.
  co_yield SessionInfo::current->IsCompleteTarget() ? PlayingMode::TargetChecking : PlayingMode::YouLose;
}

Routine<> LevelRule::CheckTargets() {
  // The counters are only final once the last collected goals have arrived.
  co_await Until([] { return ISlotContent::targetCollectionLockers->IsEmpty(); });
  if (SessionInfo::current->IsCompleteTarget()) {
    Project::onAllTargetsIsReached();
    SessionInfo::current->Save(false);
    // Ending without a next mode lets the pipeline run on to CompleteLevel in PostSessionModes.
    co_return;
  }
  // Comes after the targets, so that a last move that reaches them still wins.
  if (SessionInfo::current->OutOfLimit()) co_yield PlayingMode::YouLose;
  if (SessionInfo::current->DeepIndexUpdate(false)) {
    needToFilledChipList = GetNeedToFilledChips();  // some may have come into the window
    co_yield PlayingMode::Gravity;
  }
  constexpr int fewMoves = 5;
  // Equal, not at most: the hint comes when exactly 5 moves are left, not at 4 or 3.
  if (SessionInfo::current->GetMovesCount() == fewMoves) {
    const FieldAssistant* field = FieldAssistant::main;
    if (field->boosterPanel) field->boosterPanel->TweenAllBoosters();
    if (field->boosters) field->boosters->ShowBoosterAdsButton();
  }
  co_yield PlayingMode::Wait;
}

Routine<> LevelRule::RunBonus() {
  if (TestingManager::TESTING_BUILD()) co_return TestingManager::WinLevel();
  SessionInfo::current->Save(false);
  const Ref<CompleteBonus> original = SessionInfo::current->design.bonus;
  if (givesCoins && original) {
    // Kept between visits, as the mode can be entered again after falling; IsComplete tells when
    // the bonus has nothing left.
    if (!bonus) bonus = Content::Emit(original);
    if (!bonus->IsComplete()) {
      if (UIAssistant::main) UIAssistant::main->ShowPage("SkipBonus");
      const bool hasRun = co_await RunApart(bonus->Logic());
      // A skipped or broken bonus goes straight to the win, so that it can't hold up the level.
      co_yield SessionInfo::current->bonusSkipped || !hasRun ? PlayingMode::YouWin : PlayingMode::Gravity;
    }
  }
  co_yield PlayingMode::YouWin;
}

Routine<> LevelRule::RunBooster() {
  const Ref<IBooster> booster = SessionInfo::current->mBooster;
  if (booster) co_await RunApart(BoosterAssistant::main->Run(booster));
  // Cleared even when the booster broke off, or EndWait would start it again at once.
  SessionInfo::current->mBooster = nullptr;
  co_yield PlayingMode::Gravity;
}

// --- Shuffling

bool LevelRule::Shuffle(bool immediate) {
  std::vector<IChip*> chips;
  std::vector<Slot*> slots;
  for (Slot* slot : *Slot::allActive) {
    // Takes part only if the chip is the slot's current content, has a physical colour and may be
    // shuffled. The slots are noted alongside, and each of them gets a chip back.
    const ISlotContent* current = slot->GetCurrentContent();
    if (!current || current != slot->chip.Get() || !ItemColorUtils::IsPhysicalColor(slot->Color()) ||
        !slot->chip->As<IShuffled>())
      continue;
    chips.push_back(slot->chip);
    slots.push_back(slot);
  }

  bool hasMove = false;
  for (int tries = 0; tries < 100 && !hasMove; ++tries) {
    // All chips leave before the first is set, so that no slot still holds its old chip when it
    // gets a new one.
    for (IChip* chip : chips) chip->ParentRemove();
    chips = Utils::Unsort(std::move(chips));
    for (std::size_t i = 0; i < chips.size(); ++i) slots[i]->SetChip(chips[i]);
    // A good board has no match lying ready but at least one move. After 100 tries the last order
    // stays.
    hasMove = !IsThereAnySolutions() && IsThereAnyMoves();
  }
  // Needed after a failed shuffle too, since the chips have changed slots all the same.
  for (IChip* chip : chips) {
    chip->SetSorting();
    if (immediate)
      chip->object->SetLocalPosition({});
    else
      chip->StartRoutine(CrossBoard(chip));
  }
  return hasMove;
}

// The upper edge, which cuts chips that come in, doesn't cut those that come from elsewhere.
Routine<> LevelRule::CrossBoard(Ref<IChip> chip) {
  PutOverAll(*chip);
  // The chip is moved from elsewhere; this only waits until it lies at the centre of its parent.
  co_await While([chip] { return chip->object->LocalPosition() != Vector2(); });
  if (chip->slot) chip->SetSorting();
}

std::vector<Ref<INeedToFilled>> LevelRule::GetNeedToFilledChips() const {
  std::vector<Ref<INeedToFilled>> found;
  const auto add = [&found](ISlotContent* content) {
    auto* container = content ? content->As<INeedToFilled>() : nullptr;
    // Something that lies on several slots would be met several times, so it's added only once.
    if (container && std::find(found.begin(), found.end(), container) == found.end()) found.push_back(container);
  };
  for (const Slot* slot : *Slot::allActive) {
    add(slot->chip);
    add(slot->block);
  }
  return found;
}
