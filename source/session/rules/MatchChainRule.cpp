/*
 * Lets a finger, or other code through the same three methods, string neighbouring slots of one
 * colour into slot_stack. Control feeds StartFillingStack, AddSlotToStack and ReleaseStack; each
 * change raises onStackCountChanged, whose handler presses or unpresses the slots outside the
 * chain. The release then hits all pressed slots or the chain alone, and longLineTrick carries the
 * count of long lines to the praise in SessionModes. filling marks the drawing, releasing the hits
 * after it, and no new chain starts while releasing is up.
 */
#include "session/rules/MatchChainRule.h"

#include <algorithm>
#include <utility>

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/RealColors.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "session/FieldAssistant.h"
#include "session/rules/ColoredBackground.h"
#include "session/rules/ControlAssistant.h"
#include "session/rules/GuideHand.h"
#include "session/rules/Line.h"
#include "session/view/Feedback.h"

template struct Registered<MatchChainRule>;

void MatchChainRule::Describe(Fields& f) {
  LevelRule::Describe(f);
  f("line", line)("maxStackSize", maxStackSize);
}

void MatchChainRule::Initialize() {
  LevelRule::Initialize();
  // AddSlotToStack counts on this handler: without it a slot that drops out of the chain would
  // stay pressed.
  Project::onStackCountChanged.Add(this, &MatchChainRule::OnStackSizeChanged);
  Project::onAllTargetsIsReached.Add(this, &MatchChainRule::OnAllTargetsIsReached);
}

void MatchChainRule::Serialize(XmlElement element) const { element.Set("longLineTrick", longLineTrick); }
void MatchChainRule::Deserialize(XmlElement element) { longLineTrick = element.Get<int>("longLineTrick"); }

// --- The finger

void MatchChainRule::Control(bool isBegan, bool isPress, bool isOverUI, Vector2 point) {
  if (isBegan) {
    if (hand) hand->Hide();
    if (isOverUI || !ControlAssistant::ObjectAt(point)) return;
    StartFillingStack();
  }
  if (!filling) return;
  // Comes before the test for the UI, so that a finger lifted over a button still ends the chain.
  if (!isPress) return ReleaseStack();
  if (isOverUI) return;
  // A quick finger still takes one slot after the other.
  if (!slot_stack.empty()) {
    // With slots 1 apart, the last one at (0,0) and the finger at (3,0), the place asked is (1,0);
    // later calls go on from there.
    const Vector2 last = slot_stack.back()->object->Position();
    const float step = Project::main->slot_offset;
    if ((point - last).Length() > step) point = last + (point - last).Normalized() * step;
  }
  if (const SceneObject* hit = ControlAssistant::ObjectAt(point)) AddSlotToStack(hit->Get<Slot>());
}

// --- The chain

void MatchChainRule::StartFillingStack() {
  if (!FieldAssistant::IsPlayersTurn() || releasing) return;
  slot_stack.clear();
  filling = true;
  stackColor = ItemColor::Unknown;
  if (line) {
    line->object->SetParent(*BoardContents::sceneFolder);  // drawn with the board, below its chips
    line->Clear();
  }
  Project::onStartFillingStack();
}

void MatchChainRule::AddSlotToStack(Slot* slot) {
  if (!filling || !slot || !slot->isActiveSlot || !Slot::IsInteractive(slot)) return;
  if (!ItemColorUtils::IsMatchableColor(slot->Color())) return;
  if (CanFollow(*slot)) {
    slot_stack.push_back(slot);
    // A chain that starts with a chip for every colour stays open until a slot with a real colour
    // binds it.
    if (!ItemColorUtils::IsPhysicalColor(stackColor)) stackColor = slot->Color();
    slot->OnPress();
  } else if (slot_stack.size() > 1 && slot_stack[slot_stack.size() - 2] == slot) {
    // The finger went back by one: in a chain A, B, C, touching B drops C, while touching A does
    // nothing. The colour is sought again, as C may have been the slot that set it.
    slot_stack.pop_back();
    stackColor = ColorOfStack();
  } else {
    return;
  }
  // The handler reads slot_stack and stackColor, so both have to be up to date here.
  Project::onStackCountChanged();
  ShowStack();
}

bool MatchChainRule::CanFollow(const Slot& slot) const {
  if (slot_stack.empty()) return true;
  const bool isNear = std::any_of(Utils::straightSides.begin(), Utils::straightSides.end(),
                                  [&](Side side) { return slot[side] == slot_stack.back().Get(); });
  return isNear && ItemColorUtils::IsMatchWith(slot.Color(), stackColor) && !IsInStack(&slot);
}

bool MatchChainRule::IsInStack(const Slot* slot) const {
  return std::find(slot_stack.begin(), slot_stack.end(), slot) != slot_stack.end();
}

// The first real colour, as some chips match every colour.
ItemColor MatchChainRule::ColorOfStack() const {
  for (const Slot* slot : slot_stack)
    if (!ItemColorUtils::IsUniversalColor(slot->Color())) return slot->Color();
  return ItemColor::Universal;
}

// Pressed slots are those that a release would take.
void MatchChainRule::OnStackSizeChanged() {
  // From this length on, the rest of the colour is pressed as well, and a step back below it lets
  // go of them again. ReleaseStackRoutine counts these pressed slots, not only the chain.
  const bool isLong = static_cast<int>(slot_stack.size()) >= maxStackSize;
  const auto isTaken = [this](const Slot& slot) {
    return ItemColorUtils::IsUniversalColor(stackColor) ? ItemColorUtils::IsColored(slot.Color())
                                                        : slot.Color() == stackColor;
  };
  for (Slot* slot : *Slot::allActive) {
    if (IsInStack(slot)) continue;
    if (isLong && isTaken(*slot))
      slot->OnPress();
    else
      slot->OnUnpress();
  }
}

void MatchChainRule::ShowStack() {
  if (slot_stack.empty())
    ColoredBackground::SetEmpty();
  else
    ColoredBackground::SetTargetColor(RealColors::Get(stackColor),
                                      static_cast<float>(slot_stack.size()) / static_cast<float>(maxStackSize));
  if (!line) return;
  line->Clear();
  for (const Slot* slot : slot_stack) line->AddPoint(slot->object->Position());
  if (auto* renderer = line->object->Get<MeshRenderer>()) renderer->color = RealColors::Get(stackColor);
}

// --- Letting go

void MatchChainRule::ReleaseStack() {
  Project::onReleaseStack({slot_stack.begin(), slot_stack.end()});
  StartRoutine(ReleaseStackRoutine());
}

void MatchChainRule::LetGo() {
  if (!std::exchange(filling, false)) return;
  for (Slot* slot : *Slot::allActive) slot->OnUnpress();
  ClearStack();
  if (hand) hand->Show();
}

Routine<> MatchChainRule::ReleaseStackRoutine() {
  if (slot_stack.size() < 2) {
    // filling must still be up here, otherwise LetGo would return at once and a single slot would
    // stay pressed.
    LetGo();
    co_return;
  }
  filling = false;
  if (!SessionInfo::current->BurnMove()) co_return;
  // Has to be up before SetMode, as SessionModes waits on it in Matching; else the board could
  // fall between two hits.
  const Raised isReleasing(releasing);
  ++matchDate;  // before its hits: what they damage notes the match that did it
  SetMode(PlayingMode::Matching, false);

  // Gathered before the first hit, since hits may change what is active or pressed. With a
  // maxStackSize of 7, a chain of 7 and 5 more slots of its colour make 12 hits at once.
  std::vector<Slot*> pressed;
  for (Slot* slot : *Slot::allActive)
    if (slot->isPressed) pressed.push_back(slot);
  if (static_cast<int>(pressed.size()) >= maxStackSize) {
    Project::onSuperMatch();
    for (Slot* slot : pressed) slot->HitAndScore(HitReason::Matching);
    PlayPop(pressed.size());
    ++longLineTrick;
  } else {
    // Goes from the end back to the start, 0.05 seconds for each slot, so four take 0.2 seconds.
    // The line is drawn anew before each hit and gets shorter with it.
    for (std::size_t chips = 1; !slot_stack.empty(); ++chips) {
      ShowStack();
      slot_stack.back()->HitAndScore(HitReason::Matching);
      PlayPop(chips);
      slot_stack.pop_back();
      co_await Seconds(0.05f);
    }
    longLineTrick = 0;
  }
  ClearStack();
}

void MatchChainRule::ClearStack() {
  slot_stack.clear();
  stackColor = ItemColor::Unknown;
  ShowStack();
}

// --- The rule

Routine<> MatchChainRule::SessionModes(PlayingMode playingMode) {
  // Nothing falls before the last slot of the chain was hit.
  if (playingMode == PlayingMode::Matching) co_await Until([this] { return !releasing; });
  if (playingMode != PlayingMode::Wait || longLineTrick < 1) co_return;
  constexpr int greatestPraise = 3;
  // Stored back, so a fourth long line in a row counts as 3 again and gets LongLine3.
  longLineTrick = std::min(longLineTrick, greatestPraise);
  Feedback::Play("LongLine" + std::to_string(longLineTrick));
}

bool MatchChainRule::IsThereAnyMoves() {
  // Two matching neighbours are enough, as that is the shortest chain ReleaseStackRoutine hits.
  return std::any_of(Slot::allActive->begin(), Slot::allActive->end(), [](const Slot* slot) {
    return std::any_of(Utils::straightSides.begin(), Utils::straightSides.end(), [slot](Side side) {
      const Slot* near = (*slot)[side];
      return near && near->isActiveSlot && ItemColorUtils::IsMatchWith(slot->Color(), near->Color());
    });
  });
}

// Through the first neighbours of one colour: the longest such way, as far as one learns from it.
std::vector<Vector2> MatchChainRule::FindEasyMove() const {
  constexpr std::size_t enough = 4;
  std::vector<Slot*> longest;
  for (Slot* start : *Slot::allActive) {
    std::vector<Slot*> way{start};
    const auto leadsOn = [&way](const Slot* next) {
      return next && next->isActiveSlot && Slot::IsInteractive(next) && next->Color() == way.front()->Color() &&
             std::ranges::find(way, next) == way.end();
    };
    // Takes the first side that leads on and tries no other. In a row A, B, C, D a way from B may
    // end at A with two slots; as every slot is a start, the one from A still finds all four.
    while (ItemColorUtils::IsPhysicalColor(start->Color()) && way.size() < enough) {
      const auto side = std::ranges::find_if(Utils::straightSides, [&](Side s) { return leadsOn((*way.back())[s]); });
      if (side == std::end(Utils::straightSides)) break;
      way.push_back((*way.back())[*side]);
    }
    if (way.size() > longest.size()) longest = std::move(way);
  }
  std::vector<Vector2> places;
  // A single slot is no move, so the result is then empty.
  if (longest.size() > 1)
    for (const Slot* slot : longest) places.push_back(slot->object->Position());
  return places;
}
