/*
 * Keeps a colour for each lamp that is left, at the same index as its object in layerObjects.
 * Setup trims the objects to the starting layer, shifts them and fills in the colours. A match
 * then chooses a lamp by colour in OnMatchBeside, and OnChangeLayer removes object and colour
 * together until as many remain as the new layer says. Pieces counts the colours, so pieces are
 * announced only after that list has changed.
 */
#include "board/blockers/LavaLamp.h"

#include "board/SessionInfo.h"
#include "board/SetSpriteColor.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "board/levels/SlotSettings.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Random.h"
#include "foundation/kit/Collections.h"

template struct Registered<LavaLamp>;

void LavaLamp::Serialize(XmlElement element) const {
  LayeredBlocker::Serialize(element);
  element.Set("color", static_cast<int>(color));
}

void LavaLamp::Deserialize(XmlElement element, SlotContent& setting) {
  LayeredBlocker::Deserialize(element, setting);
  setting["color"].ItemColor = static_cast<ItemColor>(element.Get<int>("color"));
}

// --- Its start

void LavaLamp::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  LayeredBlocker::OnSetupByContentInfo(at, info);
  const ItemColor asked = info["color"].ItemColor;
  // The level's colour is translated through the session's mask. One that is not physical leaves
  // color as it was, and SetupLampColor mixes the lamps if that is not physical either.
  if (ItemColorUtils::IsPhysicalColor(asked)) color = Utils::Get(SessionInfo::current->colorMask, asked);
  // Both steps need layerObjects already cut down by the base setup.
  SetLampPosition();
  SetupLampColor();
  StartRoutine(PlayIdleAnimation());
  AnnouncePieces();
}

// Few lamps move together.
void LavaLamp::SetLampPosition() {
  if (layer > 4) return;
  float way = -0.1f;
  // Only the upper half of the list moves, to alternating sides: of 4 lamps, index 3 goes by -0.1
  // and index 2 by +0.1.
  for (int i = layer - 1; i >= layer / 2; --i, way = -way) {
    SceneObject& lamp = *layerObjects.at(static_cast<std::size_t>(i));
    lamp.SetPosition(lamp.Position() + Vector2{way, 0});
  }
}

// All in its own colour, or one in each that is in play.
void LavaLamp::SetupLampColor() {
  const std::vector<ItemColor> inPlay = SessionInfo::current->ColorsInPlay();
  const bool isMixed = !ItemColorUtils::IsPhysicalColor(color);
  for (std::size_t i = 0; i < layerObjects.size(); ++i) {
    // The colours repeat when there are more lamps than colours: with three in play, the lamp at
    // index 3 gets the first one again.
    lampColors.push_back(isMixed ? inPlay[i % inPlay.size()] : color);
    SetSpriteColor::SetColorBelow(*layerObjects[i], lampColors.back());
  }
}

Routine<> LavaLamp::PlayIdleAnimation() {
  // A copy, because hits erase from layerObjects while this routine waits between two lamps, which
  // would break a loop over the member.
  const std::vector<Ref<SceneObject>> lamps = layerObjects;
  for (const Ref<SceneObject>& lamp : lamps) {
    if (lamp) lamp->Get<ClipPlayer>()->Play("LavaLampIdle");
    co_await Seconds(Random::Range(1.f, 2.f));
  }
}

// --- Hits

bool LavaLamp::IsDamagedBy(ISlotContent& matched) const {
  // DamagedHowOften says Always here, so this date, stamped in OnChangeLayer, is what stops one
  // match from breaking a second lamp.
  const auto* chip = matched.As<SimpleChip>();
  return chip && layerDecreasedDate != SessionInfo::current->MatchDate() &&
         std::find(lampColors.begin(), lampColors.end(), chip->color) != lampColors.end();
}

void LavaLamp::OnMatchBeside(Slot& cell, ISlotContent& matched) {
  // IsDamagedBy has passed before this is called, so the chip is a plain one and its colour is in
  // the list. The index must be set before the hit, because ChooseLamp reads it.
  const auto lamp = std::find(lampColors.begin(), lampColors.end(), matched.As<SimpleChip>()->color);
  indexOfLayerObjects = static_cast<std::size_t>(lamp - lampColors.begin());
  cell.HitAndScore();
}

// Blasts take any but the last.
std::size_t LavaLamp::ChooseLamp() const {
  const int count = static_cast<int>(lampColors.size());
  // An index that no longer fits, such as 3 with three lamps left, is also replaced by a random
  // one.
  const bool isKnown = hitReason != HitReason::BombExplosion && indexOfLayerObjects < lampColors.size();
  return isKnown ? indexOfLayerObjects : static_cast<std::size_t>(Random::Range(0, count - 1));
}

void LavaLamp::OnChangeLayer(int newLayer) {
  layerDecreasedDate = SessionInfo::current->MatchDate();
  AnswerHit(newLayer);
  // Goes from 4 to 2 in two rounds, with a new choice in each. The object bursts before its entry
  // is erased, and both lists lose the same index, or later matches would break a lamp of another
  // colour.
  while (std::ssize(lampColors) > newLayer) {
    const auto lamp = static_cast<std::ptrdiff_t>(ChooseLamp());
    LoseLayer(layerObjects[static_cast<std::size_t>(lamp)]);
    layerObjects.erase(layerObjects.begin() + lamp);
    lampColors.erase(lampColors.begin() + lamp);
  }
  AnnouncePieces();
}

Routine<> LavaLamp::Destroying() {
  // Breaks all lamps that are left before the cue of the stand is played.
  OnChangeLayer(0);
  PlayCue("Destroying");
  co_return;
}
