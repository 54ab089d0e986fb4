/*
 * Keeps in getHitBy the colour to come, while the number of layers tells whether the vase is still
 * white. A match has to pass IsDamagedBy; OnMatchBeside then chooses the colour and hits the cell,
 * and OnChangeLayer hands the colour to TakeColor.
 */
#include "board/blockers/Vase.h"

#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "engine/Classes.h"

template struct Registered<Vase>;

void Vase::Initialize() {
  LayeredBlocker::Initialize();
  getHitBy = SessionInfo::current->RandomColor();
}

void Vase::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  LayeredBlocker::OnSetupByContentInfo(at, info);
  Repaint(getHitBy);
}

// --- Matches

// A bomb that the player sets off changes the mind of every white vase, wherever it stands, and spares
// it for the rest of the match.
void Vase::OnContentDestroyed(ISlotContent* content) {
  if (content->hitReason == HitReason::Matching && content->As<IBomb>() && IsWhite()) {
    layerDecreasedDate = SessionInfo::current->MatchDate();
    getHitBy = SessionInfo::current->RandomColor();
  } else {
    DamagedBeside::OnContentDestroyed(content);
  }
}

bool Vase::IsDamagedBy(ISlotContent& matched) const {
  // White, it takes a match of any chip. Coloured, it needs a SimpleChip, so another kind of chip
  // in its colour does nothing.
  if (IsWhite()) return matched.As<IChip>();
  const auto* chip = matched.As<SimpleChip>();
  return chip && chip->color == color;
}

void Vase::OnMatchBeside(Slot& cell, ISlotContent& matched) {
  if (!IsWhite()) return cell.HitAndScore();
  const auto* colored = matched.As<IColored>();
  // Has to be set before the hit, since OnChangeLayer reads it. A matched content without a colour
  // gives a random one.
  getHitBy = colored ? colored->color : SessionInfo::current->RandomColor();
  cell.Hit(HitReason::Unknown);
}

// --- Looks

void Vase::OnChangeLayer(int newLayer) {
  if (sound) sound->Play(newLayer > 0 ? "LayerDown" : "Destroying");
  if (newLayer > 0)
    StartRoutine(TakeColor(newLayer, getHitBy));
  else
    ShowLayers(0);
}

// The colour comes as a copy, so a change of getHitBy during the animation doesn't alter what is
// painted at its end.
Routine<> Vase::TakeColor(int newLayer, ItemColor newColor) {
  if (animator) co_await animator->PlayAndWait("LayerDown");
  Repaint(newColor);
  ShowLayers(newLayer);
}
