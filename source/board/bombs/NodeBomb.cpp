/*
 * Picks a colour, finds the slots that match it, sends a strike to each and hits them all once the
 * strikes are over. Destroying uses the same routine as a mix, only with no second chip. With
 * another bomb, the targets first turn into copies of that bomb's template, so the final hit sets
 * those off. Mixing reads what it needs of both chips before its first wait, because they may be
 * gone later.
 */
#include "board/bombs/NodeBomb.h"

#include "board/BoardContents.h"
#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "board/bombs/Blast.h"
#include "board/effects/StrikeEffect.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Random.h"
#include "foundation/kit/Content.h"

template struct Registered<NodeBomb>;

void NodeBomb::Describe(Fields& f) {
  IChip::Describe(f);
  f("mixingPriority", mixingPriority)("rocketEffect", rocketEffect);
}

void NodeBomb::Explode() { slot->HitAndScore(); }

Routine<> NodeBomb::Destroying() {
  Blast::CountBomb();
  co_await Mixing(nullptr);
  co_await While([this] { return animator && animator->IsPlaying(); });
}

ItemColor NodeBomb::ColorWith(IChip* secondChip) {
  // Its own colour comes before the other chip's; a chip that is null or has no physical colour is
  // passed over.
  for (IChip* chip : std::initializer_list<IChip*>{this, secondChip})
    if (const auto* colored = chip ? chip->As<IColored>() : nullptr)
      if (ItemColorUtils::IsPhysicalColor(colored->color)) return colored->color;
  return SessionInfo::current->RandomColor();
}

Ref<IChip> NodeBomb::TemplateOf(IChip* secondChip) {
  // Null means that the targets are hit as they are.
  if (!secondChip || !secondChip->As<IBomb>() || !secondChip->original) return nullptr;
  const Ref<IChip> bomb = secondChip->original->Get<IChip>();
  // Written into the template, because Mixing reads the other form from there and not from the
  // chip.
  if (const auto* random = secondChip->As<IRandomBomb>())
    bomb->As<IRandomBomb>()->alternativeBomb = random->alternativeBomb;
  return bomb;
}

Routine<> NodeBomb::Mixing(Ref<IChip> secondChip) {
  PlayCue("Destroying");
  targetColor = ColorWith(secondChip);
  // Alone it has shown its effect already.
  if (secondChip) EmitDestroyingEffect(targetColor);
  const Ref<IChip> bomb = TemplateOf(secondChip);

  std::vector<Slot*> found = GetTargets(secondChip);
  // The slots of the two bombs themselves are no targets.
  std::erase_if(found,
                [&](const Slot* target) { return target == slot || (secondChip && target == secondChip->slot); });
  // Held as references, since the waits below may outlast a slot; each is tested again before its
  // hit.
  const std::vector<Ref<Slot>> targets(found.begin(), found.end());
  std::vector<Ref<StrikeEffect>> strikes;
  for (Slot* target : targets) {
    Ref<IChip> made = bomb;
    // Drawn anew for each target, so one mix can leave both forms on the board.
    if (bomb && bomb->As<IRandomBomb>() && Random::Range(0, 2) == 1) made = bomb->As<IRandomBomb>()->alternativeBomb;
    // Without a strike template the chips change at once, and the hits follow after the one frame
    // waited below.
    if (!rocketEffect) {
      if (made) TurnIntoBomb(*target, *made);
      continue;
    }
    StrikeEffect* strike = Content::Emit(rocketEffect);
    strike->object->SetPosition(object->Position());
    strike->Repaint(targetColor);
    strike->SetTarget(target->object);
    // The chip changes only when its strike arrives, not when it sets out.
    if (made) strike->onReachRoutine = EmitBomb(target, made);
    strike->Play();
    strikes.push_back(strike);
  }
  // Waiting for them in turn takes as long as the slowest, since one that is over or gone passes
  // at once.
  for (const Ref<StrikeEffect>& strike : strikes) co_await Until([strike] { return !strike || strike->IsComplete(); });
  co_await NextFrame();
  for (Slot* target : targets)
    if (target) HitTarget(*target, bomb != nullptr);
}

void NodeBomb::HitTarget(Slot& target, bool withBombs) {
  if (!withBombs) return target.HitAndScore();
  ISlotContent* content = target.GetCurrentContent();
  // An empty slot or content of another kind is hit in any case. A plain chip is hit only if it
  // can be destroyed and isn't being destroyed already.
  const bool isPlain = content && content->As<IChip>() && content->As<IDefaultSlotContent>();
  if (!isPlain || (content->As<IDestroyable>() && !content->destroying)) target.HitAndScore(HitReason::Matching);
}

std::vector<Slot*> NodeBomb::GetTargets(IChip* secondChip) {
  // Mixed with another of its kind it takes every active slot with destroyable content, whatever
  // the colour.
  const bool takesAll = secondChip && secondChip->As<NodeBomb>();
  std::vector<Slot*> targets;
  for (Slot* target : *Slot::allActive) {
    ISlotContent* content = target->GetCurrentContent();
    if (takesAll ? content && content->As<IDestroyable>() : target->Color() == targetColor) targets.push_back(target);
  }
  return targets;
}

Routine<> NodeBomb::EmitBomb(Ref<Slot> at, Ref<IChip> bombTemplate) {
  TurnIntoBomb(*at, *bombTemplate);
  co_await NextFrame();
}

void NodeBomb::TurnIntoBomb(Slot& at, IChip& bombTemplate) {
  ISlotContent* content = at.GetCurrentContent();
  // Only default chips give way to a bomb; other contents stay and just take the hit.
  if (!content || !content->As<IChip>() || !content->As<IDefaultSlotContent>()) return;
  // The chip is replaced and not destroyed, so it is counted here, as long as the session's target
  // is not reached.
  if (content->As<SimpleChip>() && !SessionInfo::current->IsTargetReached())
    GameStatus::Instance().AddTile(targetColor);
  BoardContents::Add(&bombTemplate, &at, targetColor);
}
