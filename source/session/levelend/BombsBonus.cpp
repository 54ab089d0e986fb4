/*
 * Spends the moves left in a won level by turning them into bombs on the board, wave by wave.
 * Logic is one wave: it picks slots, burns a move and sends a bomb for each, waits for them to
 * land and then sets off the bombs on the board. The field flying joins the two halves: Logic sets
 * it, and Land counts it down when a flight arrives. IsComplete tells whether another wave is
 * needed, partly from foundNothing, which the last wave left behind. Coins run on their own beside
 * the wave, and Logic doesn't wait for them.
 */
#include "session/levelend/BombsBonus.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "board/BoardContents.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/effects/CollectionEffect.h"
#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SpriteRenderer.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/kit/Collections.h"
#include "session/FieldAssistant.h"
#include "session/rules/LevelRule.h"

template struct Registered<BombsBonus>;

void BombsBonus::Describe(Fields& f) { f("bombsCount", bombsCount)("bombTypes", bombTypes)("nodeEffect", nodeEffect); }

void BombsBonus::OnDestroy() {
  // The list is never trimmed, so it also holds coins that were destroyed on arrival; the check
  // passes over those.
  for (const Ref<SceneObject>& coin : coinParticles)
    if (coin) coin->Destroy();
}

bool BombsBonus::IsComplete() {
  const SessionInfo& session = *SessionInfo::current;
  // foundNothing ends the bonus while moves are still left: with no slot to fill and no bomb to
  // explode, another wave would burn nothing.
  if (session.bonusSkipped || bombTypes.empty() || foundNothing) return true;
  return session.OutOfLimit() && FindPowerups().empty();
}

Routine<> BombsBonus::Logic() {
  const std::vector<Ref<Slot>> slots = ChooseSlots();
  foundNothing = slots.empty() && FindPowerups().empty();
  // Has to be set before the first Send: without a flight effect, Send calls Land at once, and
  // that already counts down.
  flying = static_cast<int>(slots.size());
  if (const CanvasGroup* coins = FieldAssistant::main->coinContainer)
    coinBonusText = coins->object->GetBelow<Text>(true);
  for (const Ref<Slot>& slot : slots) {
    SessionInfo::current->BurnMove();
    Send(*slot);
    co_await Seconds(0.05f);
  }
  // A skip ends the wait while bombs are still in the air.
  co_await While([this] { return flying > 0 && !SessionInfo::current->bonusSkipped; });
  ++SessionInfo::current->rule->matchDate;
  co_await Seconds(0.1f);
  if (!SessionInfo::current->bonusSkipped) co_await CollapseAllPowerups();
}

// --- Bombs

std::vector<Ref<Slot>> BombsBonus::ChooseSlots() const {
  std::vector<Ref<Slot>> slots;
  for (Slot* slot : *Slot::allActive)
    if (!slot->block && slot->chip && slot->chip->As<IDefaultSlotContent>()) slots.emplace_back(slot);
  // Shuffled before the cut, so that the slots kept are a random choice. With 12 moves left and
  // bombsCount 8, a wave takes at most 8; with 3 moves left, at most 3.
  slots = Utils::Unsort(std::move(slots));
  const int most = std::min(SessionInfo::current->GetMovesCount(), bombsCount);
  if (slots.size() > static_cast<std::size_t>(most)) slots.resize(static_cast<std::size_t>(most));
  return slots;
}

void BombsBonus::Send(Slot& slot) {
  IChip* bomb = Utils::GetRandom(bombTypes);
  const SceneObject* counter = FieldAssistant::main->movesCounter;
  // With nothing to fly or nowhere to fly from, the bomb is placed at once, and no coin comes out.
  if (!nodeEffect || !counter) return Land(slot, *bomb);
  CollectionEffect* flight = Content::Emit(nodeEffect);
  flight->object->SetPosition(Camera::Main()->PlaceOf(*counter));
  flight->SetTarget(slot.object);
  flight->SetItem(*bomb, slot.Color());
  flight->onReach.Add(this, [this, to = Ref(&slot), bomb = Ref(bomb)] {
    Land(*to, *bomb);
    SendCoin(*to);
  });
  flight->Play();
}

// Each Send must lead to one Land, or Logic keeps waiting for flying to reach 0.
void BombsBonus::Land(Slot& slot, IChip& bomb) {
  --flying;
  BoardContents::Add(&bomb, &slot);
}

// Finds bombs that were on the board before the bonus as well as those sent by it.
std::vector<ISlotContent*> BombsBonus::FindPowerups() {
  return ILiveContent::GetAll<ISlotContent>(
      [](ISlotContent* content) { return content->IsActiveContent() && content->As<IBomb>(); });
}

Routine<> BombsBonus::CollapseAllPowerups() {
  // Searched anew after each explosion, since one blast can change which bombs are left.
  for (std::vector<ISlotContent*> bombs = FindPowerups(); !bombs.empty(); bombs = FindPowerups()) {
    // Bombs already being destroyed aren't set off twice. If no others are left, the round only
    // waits until they are gone.
    std::erase_if(bombs, [](const ISlotContent* bomb) { return bomb->destroying; });
    if (ISlotContent* bomb = Utils::GetRandom(bombs)) bomb->As<IBomb>()->Explode();
    co_await Seconds(0.2f);
  }
  co_await Seconds(0.2f);
}

// --- Coins

void BombsBonus::SendCoin(const Slot& slot) {
  const CanvasGroup* coins = FieldAssistant::main->coinContainer;
  const Image* icon = coins ? coins->object->GetBelow<Image>(true) : nullptr;
  if (!icon) return;
  const Ref<SceneObject> coin = Templates::Make("Effects/Coin Particle");
  coin->SetPosition(slot.object->Position());
  coinParticles.push_back(coin);
  StartRoutine(TweenGO(coin, Camera::Main()->PlaceOf(*icon->object), {this, [coin] { coin->Destroy(); }}));
}

// Almost straight, a little bent outwards.
Routine<> BombsBonus::TweenGO(Ref<SceneObject> coin, Vector2 destination, Callback<> onArrived) {
  constexpr float speed = 120, bend = 0.1f, near = 0.001f;
  const Vector2 start = coin->Position();
  const float wholeWay = Distance(start, destination);
  const Vector2 out{start.x < destination.x ? bend : -bend, start.y > destination.y ? -bend : bend};
  while (coin && Distance(coin->Position(), destination) > near) {
    // part falls from 1 at the start towards 0, and the sideways push with it: halfway the angle
    // is a quarter of pi, so the push is 0.1 * 0.71 = 0.07 on each axis. A way of length 0 never
    // enters the loop, so it isn't divided by.
    const float part = Distance(coin->Position(), destination) / wholeWay;
    const float angle = part * std::numbers::pi_v<float> / 2;
    const Vector2 next = MoveTowards(coin->Position(), destination, speed * Clock::FrameTime());
    coin->SetPosition(next + out * std::sin(angle));
    co_await NextFrame();
  }
  // Made invisible at once, as the object itself lives on for another second, until onArrived
  // destroys it.
  if (auto* picture = coin ? coin->Get<SpriteRenderer>() : nullptr) picture->color.a = 0;
  ++count;
  if (coinBonusText) coinBonusText->SetText(std::to_string(LevelRule::defaultBonusCoins + count));
  co_await Seconds(1);
  onArrived();
}
