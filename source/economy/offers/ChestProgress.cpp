/*
 * Draws the state of the active treasure chest once, on the first frame: the fill, the heap of
 * gems, the two marks, the advice and the button. Without an active offer everything stays as the
 * template has it.
 */
#include "economy/offers/ChestProgress.h"

#include <algorithm>

#include "economy/offers/IAPChest.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "shell/language/RightToLeft.h"

template struct Registered<ChestProgress>;

void ChestProgress::Describe(Fields& f) {
  f("progressFill", progressFill)("gems", gems)("minText", minText)("maxText", maxText);
  f("minCheck", minCheck)("maxCheck", maxCheck)("infoText", infoText)("buyButton", buyButton);
}

void ChestProgress::OnFirstFrame() {
  const IAPChest& chest = IAPChest::Instance();
  if (!chest.HasActiveOffer()) return;
  const int target = chest.Target();
  // Progress can go past the target, as gems are added without a cap, so the part is held at 1.
  // With 250 of 1000 gems it is 0.25.
  const float part =
      std::clamp(static_cast<float>(chest.CurrentOfferProgress()) / static_cast<float>(target), 0.f, 1.f);
  // This scales the height it finds, so it must run only once for an object; a second pass would
  // shrink the fill again.
  progressFill->Rect()->sizeDelta.y *= part;
  constexpr float heap = 130;
  // At a part of 0.25 the heap sinks by 130 * 0.75 = 97.5; at 1 it stays where it is.
  gems->SetLocalPosition(gems->LocalPosition() - Vector2{0, heap * (1 - part)});

  const std::string icon = Utilities::GetIcon("gem") + " ";
  minText->SetText(icon + std::to_string(target / 2));
  maxText->SetText(icon + std::to_string(target));
  minCheck->SetActive(chest.CanOpen());
  maxCheck->SetActive(chest.IsFull());
  buyButton->SetInteractable(chest.CanOpen());
  infoText->SetText(
      !chest.CanOpen()
          ? outside->translate("treasure_chest_notenough2", "Collect gems to buy them at a great discount!")
      : chest.IsFull() ? outside->translate("treasure_chest_max",
                                            "Treasure Chest is full! Open it to get all the gems you collected!")
                       : outside->translate("treasure_chest_min",
                                            "You can open this chest now or collect more gems until it's full!"));
  Utilities::CheckArabicMultiline(infoText);
}
