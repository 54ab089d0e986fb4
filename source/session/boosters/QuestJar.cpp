/*
 * Raises a jar, sends pictures of its rewards along a curve and applies each reward when its
 * picture lands. Open starts the flights through SendMoves and SendBoosters, which both use Send,
 * and then awaits them from the shared flights list. Boosters go to slots that the placement hands
 * out.
 */
#include "session/boosters/QuestJar.h"

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/levels/LevelData.h"
#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rows.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "foundation/DataTexts.h"
#include "session/FieldAssistant.h"
#include "session/boosters/BoosterPlacement.h"

template struct Registered<QuestJar>;

void QuestJar::Describe(Fields& f) { f("reward", reward); }

Routine<> QuestJar::Open(std::vector<std::string> rewards, std::shared_ptr<BoosterPlacement> placement) {
  constexpr float height = 2.4f;
  object->SetPosition(Camera::Main()->ToWorld(Screen::Size() * Vector2{0.35f, -0.5f}) - Vector2{0, height / 2});
  co_await TweenWorldY(object, object->Position().y + height, 0.5f);
  for (const std::string& text : rewards) {
    const std::vector<std::string> parts = Utilities::Split(text, ":");
    const int count = Utilities::ParseNumber(parts.back());
    // A name that Find doesn't know counts as moves, whatever it says.
    if (BoosterPlacement::Find(parts.front()))
      SendBoosters(parts.front(), count, placement);
    else
      SendMoves(count);
  }
  for (const Tween& flight : std::vector(flights)) co_await flight;
  TweenWorldY(object, object->Position().y - height, 1).Delay(0.5f).OnDone(this, [this] { object->Destroy(); });
}

void QuestJar::SendMoves(int count) {
  const SceneObject* counter = FieldAssistant::main->movesCounter;
  Send("moves_" + std::to_string(count) + "_icon", Camera::Main()->PlaceOf(*counter)).OnDone(this, [count] {
    SessionInfo::current->AddMoves(count);
  });
}

void QuestJar::SendBoosters(std::string_view name, int count, const std::shared_ptr<BoosterPlacement>& placement) {
  const BoosterPlacement::Kind& kind = *BoosterPlacement::Find(name);
  LevelData::Instance()->AddLevelSpendingData(kind.bonus, 1);
  const std::string chip = BoosterPlacement::ChipOf(kind);
  for (; count > 0; --count) {
    const Ref<Slot> slot = placement->TakeSlot();
    // With no slot left the rest of this reward is dropped.
    if (!slot) return;
    Send(kind.name, slot->object->Position()).OnDone(this, [slot, chip, placement] {
      placement->Announce(*slot);
      BoosterPlacement::Put(*slot, chip);
    });
  }
}

// In a bow, coming from above.
Tween& QuestJar::Send(std::string_view picture, Vector2 to) {
  SceneObject* icon = CopyRow(*reward);
  icon->Get<SpriteRenderer>()->sprite = Sprite::Find(picture);
  icon->SetActive(true);
  // Two nested Lerps make the curve: halfway it is at a quarter of from, half of over and a
  // quarter of to.
  const Vector2 from = icon->Position(), over = to + Vector2{1.25f, 1.5f};
  flights.push_back(Tweens::Make(icon, 1, [icon, from, over, to](float part) {
    icon->SetPosition(Lerp(Lerp(from, over, part), Lerp(over, to, part), part));
    if (part >= 1) icon->SetActive(false);
  }));
  // The new flight is already counted, so the first waits 0.6 seconds and the second 0.7. The
  // reference points into the vector: chain on it at once, as the next Send may move it.
  return flights.back().Delay(0.5f + 0.1f * static_cast<float>(flights.size()));
}
