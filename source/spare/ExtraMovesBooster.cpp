/*
 * Adds moves to the running session one by one, each at the end of a flight from the "BottomDeep"
 * object to the "MovesCounter" object. Logic launches the flights, and AddMove counts each
 * arrival. The shared number pending ties them together: Logic ends only when it is back at zero.
 */
#include "spare/ExtraMovesBooster.h"

#include "board/BoardContents.h"
#include "board/SessionInfo.h"
#include "board/effects/NodeEffect.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/World.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/Utils.h"

template struct Registered<ExtraMovesBooster>;

void ExtraMovesBooster::Describe(Fields& f) {
  ISingleUseBooster::Describe(f);
  f("movesCount", movesCount)("effect", effect);
}

Routine<> ExtraMovesBooster::Logic() {
  const Ref<SceneObject> emitter = World::FindByTag("BottomDeep");
  const Ref<SceneObject> counter = World::FindByTag("MovesCounter");
  co_await Seconds(0.1f);
  // Set before the first launch, since SendMove can call AddMove at once.
  pending = movesCount;
  for (int sent = 0; sent < movesCount; ++sent) {
    SendMove(emitter, counter);
    co_await Seconds(0.2f);
  }
  co_await While([this] { return pending > 0; });
}

void ExtraMovesBooster::SendMove(const SceneObject* from, SceneObject* to) {
  // Without an effect or one of its ends the move is given directly. It has to be counted all the
  // same, or Logic would wait forever.
  if (!effect || !from || !to) return AddMove();
  NodeEffect* flight = Content::Emit(effect);
  flight->object->SetParent(*BoardContents::sceneFolder);
  Utils::Reset(flight->object);
  flight->object->SetPosition(from->Position());
  flight->SetTarget(to);
  // The listener is added before Play, so that an arrival can't be missed.
  flight->onReach.Add(this, &ExtraMovesBooster::AddMove);
  flight->Play();
}

void ExtraMovesBooster::AddMove() {
  SessionInfo::current->AddMove();
  --pending;
}
