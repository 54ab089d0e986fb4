/*
 * Takes content from a hit to its removal. Hit decides at once whether the hit counts, takes off
 * layers and returns the score, while _Destroying runs on as a routine: it tells the listeners,
 * holds gravity, gives the content to a container or starts its own Destroying, and then detaches
 * it. What a content can do is asked through As for its interfaces, so one path serves chips,
 * blocks and modifiers. The rest places, colours and sorts content and names its cues.
 */
#include "board/ISlotContent.h"

#include <algorithm>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/SetSpriteColor.h"
#include "board/Slot.h"
#include "board/SpriteHelper.h"
#include "board/blockers/DamagedBeside.h"
#include "board/effects/IEffect.h"
#include "engine/Fields.h"
#include "foundation/kit/Content.h"
#include "session/rules/LevelRule.h"

void ISlotContent::Describe(Fields& f) { f("shortName", shortName)("destroyingEffect", destroyingEffect); }

void ISlotContent::Initialize() {
  animator = object->Get<ContentAnimator>();
  sound = object->Get<ContentSound>();
  if (sound) sound->Play("Awake");
  if (auto* blocker = As<DamagedBeside>()) blocker->Watch();
}

void ISlotContent::OnKill() {
  gravityLockers->Remove(this);
  // Until the frame ends it could still hear of a match next to it, and would hit what took its place.
  Project::onSlotContentPrepareToDestroy.Remove(this);
  Project::onSlotContentDestroyed.Remove(this);
}

// --- Its life in a slot

bool ISlotContent::IsActiveContent() const { return slot && slot->isActiveSlot; }

// The slot is set before AttachContent, and position and scale are reset after the change of
// parent, so the content lies exactly on its slot whatever it had before.
void ISlotContent::Setup(Slot* newSlot) {
  object->SetParent(newSlot->object, SceneObject::Keeping::Local);
  object->SetLocalPosition({});
  object->SetLocalScale(1);
  slot = newSlot;
  newSlot->AttachContent(this);
}

// Content without IColored is left as it is. The field and the sprites change together here;
// setting the colour alone would leave the old one on the screen.
void ISlotContent::Repaint(ItemColor color) {
  auto* colored = As<IColored>();
  if (!colored) return;
  colored->color = color;
  SetSpriteColor::SetColorBelow(*object, color);
}

// Needs a slot: the order is read from it without a check.
void ISlotContent::SetSorting() {
  const int order = slot->SortingOrder();
  object->ForEachBelow([order](const SceneObject& part) {
    if (auto* holder = part.Get<SpriteHelper>()) holder->SetSorting(order);
  });
}

// --- Hits

int ISlotContent::Hit(HitReason reason) {
  // Content made in match 5 has birthDate 5 and is spared while MatchDate is 5; from match 6 on it
  // can be hit. The default of -1 lets hits through from match 0.
  if (!IsActiveContent() || birthDate >= SessionInfo::current->MatchDate()) return 0;
  auto* destroyable = As<IDestroyable>();
  const auto* collects = As<IHitCollectDestroyable>();
  if (!destroyable || (collects && collects->CanCollect())) Project::onUndestroyableContentHit(this);

  // A vacuum takes also what refuses, but not a container such as itself.
  if (destroyable && (destroying || !destroyable->CanDestroy())) {
    if (reason != HitReason::Vacuum || As<INeedToFilled>()) return 0;
    StartRoutine(_Destroying(true));
    return destroyable->DestroyReward();
  }
  // Set before the routine starts, so that the steps of the destruction can read it.
  hitReason = reason;

  int layers = 1;
  if (auto* layered = As<ILayered>()) {
    // A chip that covers several slots can forbid the change of layer, and then the hit does
    // nothing and scores 0.
    const auto* large = slot->chip ? slot->chip->As<IMultiSlot>() : nullptr;
    if (large && !large->CanChangeLayer()) return 0;
    if (reason == HitReason::Vacuum) {
      // A vacuum takes all layers in one hit: with 3 layers, the layer becomes 0 and the reward
      // below counts three times.
      layers = std::exchange(layered->layer, 0);
      layered->OnChangeLayer(0);
    } else if (reason != HitReason::Matching && --layered->layer > 0) {
      // With 3 layers the hit leaves 2 and ends here with the reward of a layer. With 1 layer the
      // count reaches 0 and the content goes on to its destruction, as it does for a Matching hit,
      // which doesn't touch the count here.
      layered->OnChangeLayer(layered->layer);
      return layered->DestroyLayerReward();
    }
  }
  if (!destroyable) return 0;
  StartRoutine(_Destroying(false));
  return layers * destroyable->DestroyReward();
}

// Hit doesn't wait for this routine, so the score is known before the content has gone. A second
// call while destroying is set ends at once, even when forced.
Routine<> ISlotContent::_Destroying(bool force) {
  auto* destroyable = As<IDestroyable>();
  if (!destroyable || destroying || !(destroyable->CanDestroy() || force)) co_return;
  if (slot) slot->OnUnpress();
  // Set before anyone is told, so that a hit caused by a listener can't start the destruction
  // again.
  destroying = true;
  Project::onChipCrush();
  OnStartDestroying();
  co_await NextFrame();

  Project::onSlotContentPrepareToDestroy(this);
  // From here to the matching Remove nothing falls, so the slot isn't refilled under a content
  // that is still going.
  gravityLockers->Add(this);
  ISlotContent* container = FindContainer();
  if (container) {
    container->StartRoutine(container->As<INeedToFilled>()->Fill(this));
  } else {
    const auto* colored = As<IColored>();
    EmitDestroyingEffect(colored ? colored->color : ItemColor::Unknown);
    const RunningRoutine own = StartRoutine(destroyable->Destroying());
    // Bombs and containers hold gravity until their own Destroying has finished. For the others it
    // is only started, and they leave their slot without waiting for it.
    if (As<IBomb>() || As<INeedToFilled>()) co_await own;
  }

  gravityLockers->Remove(this);
  OnEndDestroying();
  // Detached before the events below, so that listeners find the slot without it.
  if (slot) slot->DetachContent(this);
  Project::onSlotContentDestroyed(this);
  Project::onSomeContentDestroyed();
  // Fill was started with this content and not waited for, so a swallowed content isn't killed
  // here.
  if (!container) Kill();
}

void ISlotContent::EmitEffect(const Ref<IEffect>& effectTemplate, const SceneObject& part, ItemColor color) {
  if (!effectTemplate) return;
  IEffect* effect = Content::Emit(effectTemplate);
  effect->object->SetPosition(part.Position());
  // A colour such as Unknown leaves the effect as its template has it.
  if (ItemColorUtils::IsPhysicalColor(color)) effect->Repaint(color);
  if (SceneObject* remains = leavesWhole ? effect->object->FindBelow("Remains") : nullptr) remains->SetActive(false);
  // Called before Play, so that a class can still adjust the effect.
  OnCreateDestroyingEffect(effect);
  effect->Play();
}

// The lowest priority is served first, and then the fullest.
ISlotContent* ISlotContent::FindContainer() {
  std::vector<INeedToFilled*> containers;
  for (INeedToFilled* container : SessionInfo::current->rule->needToFilledChipList)
    if (container) containers.push_back(container);
  // At equal priority, fills of 2 and 5 put the 5 first. Where both are equal the sort is stable
  // and the order of the rule's list decides.
  std::stable_sort(containers.begin(), containers.end(), [](const INeedToFilled* a, const INeedToFilled* b) {
    return a->Priority != b->Priority ? a->Priority < b->Priority : a->CurrentFill > b->CurrentFill;
  });
  // The first in this order that accepts the content gets it, so a full or unfitting one is passed
  // over.
  for (INeedToFilled* container : containers)
    if (container->CanFill(this)) return dynamic_cast<ISlotContent*>(container);
  return nullptr;
}

// --- Moves

void ISlotContent::OnGameMoveChanged() {
  if (As<IGameMoveDependable>()) StartRoutine(ChangeState(SessionInfo::current->GetMovesCount() - 1));
}

// Needs IGameMoveDependable, which OnGameMoveChanged checks before. IsChangingState stays true for
// as long as the content takes over its change.
Routine<> ISlotContent::ChangeState(int moves) {
  IsChangingState = true;
  co_await As<IGameMoveDependable>()->OnGameMovesChanged(moves);
  IsChangingState = false;
}

// --- Cues

void ISlotContent::PlayCue(std::string_view name) {
  if (sound) sound->Play(name);
  if (animator) animator->Play(name);
}

void ISlotContent::OnPress() { PlayCue("Press"); }
void ISlotContent::OnUnpress() { PlayCue("Unpress"); }

std::vector<std::string> ISlotContent::GetSoundNames() const {
  auto& self = const_cast<ISlotContent&>(*this);
  std::vector<std::string> names{"Awake"};
  if (self.As<IChip>()) names.push_back("Landing");
  names.push_back("Flashing");
  if (self.As<IDestroyable>()) names.push_back("Destroying");
  if (self.As<IDestroyable>() && self.As<ILayered>()) names.push_back("LayerDown");
  // Press has to stay the last name: GetAnimationNames looks there to decide whether to add
  // Pressed.
  if (const auto* colored = self.As<IColored>(); colored && ItemColorUtils::IsColored(colored->color))
    names.insert(names.end(), {"Unpress", "Press"});
  return names;
}

std::vector<std::string> ISlotContent::GetAnimationNames() const {
  std::vector<std::string> names = GetSoundNames();
  // Relies on GetSoundNames always giving Flashing; without it the position would lie past the
  // end. Awake, Flashing, Unpress, Press becomes Awake, Flashing, Idle, Unpress, Press, Pressed.
  names.insert(std::find(names.begin(), names.end(), "Flashing") + 1, "Idle");
  if (names.back() == "Press") names.push_back("Pressed");
  return names;
}
