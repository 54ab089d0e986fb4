/*
 * Turns moves left over into rockets. Each run of Logic picks random active slots, launches a
 * rocket at each and waits until the rockets are gone; a rocket that reaches its slot calls Hit,
 * which burns a move and scores the damage. IsComplete tells when the session has run out.
 */
#include "session/levelend/AirstrikeBonus.h"

#include <algorithm>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/effects/RocketEffect.h"
#include "board/effects/ScoreEffect.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"
#include "session/rules/LevelRule.h"

template struct Registered<AirstrikeBonus>;

void AirstrikeBonus::Describe(Fields& f) { f("bombsCount", bombsCount)("rocketEffect", rocketEffect); }

bool AirstrikeBonus::IsComplete() { return SessionInfo::current->OutOfLimit(); }

// From the upper right to the lower left.
Routine<> AirstrikeBonus::Logic() {
  std::vector<Ref<Slot>> slots =
      Utils::Unsort(std::vector<Ref<Slot>>(Slot::allActive->begin(), Slot::allActive->end()));
  // With 3 moves left and a bombsCount of 8 at most three slots are kept; with 20 moves it is
  // eight.
  const int most = std::min(SessionInfo::current->GetMovesCount(), bombsCount);
  if (slots.size() > static_cast<std::size_t>(most)) slots.resize(static_cast<std::size_t>(most));
  // Descending x + y: a slot at 5, 7 gets its rocket before one at 1, 2.
  std::ranges::sort(slots, std::greater(), [](const Ref<Slot>& slot) { return slot->x() + slot->y(); });

  std::vector<Ref<RocketEffect>> rockets;
  for (const Ref<Slot>& slot : slots) {
    rockets.emplace_back(Launch(*slot));
    co_await Seconds(0.1f);
  }
  ++SessionInfo::current->rule->matchDate;
  // A Ref to a destroyed rocket gives null, which ends the wait.
  while (Utils::Contains(rockets, [](const Ref<RocketEffect>& rocket) { return rocket.Get() != nullptr; }))
    co_await Seconds(0.3f);
}

RocketEffect* AirstrikeBonus::Launch(Slot& slot) {
  constexpr Vector2 sky{4, 12};
  RocketEffect* rocket = Content::Emit(rocketEffect);
  rocket->object->SetPosition(slot.object->Position() + sky * Project::main->slot_offset);
  rocket->SetTarget(slot.object);
  rocket->onReach.Add(this, [hit = Ref(&slot)] { Hit(*hit); });
  rocket->Play();
  return rocket;
}

void AirstrikeBonus::Hit(Slot& slot) {
  SessionInfo::current->BurnMove();
  const Vector2 place = slot.object->Position();
  IChip::Explode(place, 3, 100);
  int score = slot.Hit(HitReason::BombExplosion);
  // Neighbours that don't exist come back null and are skipped, as are slots out of play.
  for (const Side side : Utils::allSides)
    if (Slot* near = slot[side]; near && near->isActiveSlot) score += near->Hit(HitReason::BombExplosion);
  ScoreEffect::ShowScore(place, score, slot.Color(), 2);
}
