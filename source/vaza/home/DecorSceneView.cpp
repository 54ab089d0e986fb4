// Which buttons the home shows, and what its counters say.

#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/PriceButton.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/Button.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButtons.h"
#include "vaza/rooms/ClientRoomData.h"

// The house is seen from outside until the player has entered the first room.
bool DecorSceneController::IsRoomOpen() const {
  // Without any dialogue rows there is no opening to wait for, so the room is open from the start.
  const DialogueManager& dialogues = Dialogues();
  // While the opening is still showing, a counter of 3 leaves the house closed and 4 opens it.
  constexpr int lineInside = 4;
  return DialogueEventData::Instance().Rows.empty() || dialogues.IsDialogueShown(DialogueID::Game_Opening) ||
         (dialogues.IsDialogueShowing(DialogueID::Game_Opening) && dialogues.currentDialogueCounter >= lineInside);
}

void DecorSceneController::CheckUIRequirement() {
  buttons->Refresh();
  // Read before the objects are switched below, since it tells whether this call is the one that
  // opens the room.
  const bool wasOpen = decorShopManager->object->IsActive();
  // The furniture has one more condition than the shop: it also stays hidden while isFreeDecorRoom
  // is set.
  decorController->object->SetActive(IsRoomOpen() && !SaveManager::privateData().isFreeDecorRoom);
  decorShopManager->object->SetActive(IsRoomOpen());
  background->SetActive(!IsRoomOpen());
  // The marks are shown at the change from closed to open, not at further calls while the room
  // stays open.
  if (!wasOpen && IsRoomOpen()) ShowFurnitureMarks(true);
}

void DecorSceneController::UpdateView() {
  levelText->SetText(LevelData::Instance()->Title(BuildConfig::LevelType::Normal));
  buttons->Refresh();
  if (SaveManager::publicData().currentLevelPlayed == 1) CheckPlayButtonArrow();
}

// Red for levels that are harder than usual.
Routine<> DecorSceneController::TweenChangePlayButton() {
  // The look is swapped at scale 0, where the change can't be seen. Both halves together take a
  // second.
  co_await TweenScale(playButton, 0, 0.5f).Ease(Ease::InBack);
  PriceButton::SetLook(*playButton->Get<Button>(), "RedButton");
  co_await TweenScale(playButton, 1, 0.5f).Ease(Ease::OutBack);
}

// A seasonal room counts in coupons, other rooms in coins.
double DecorSceneController::CurrencyGetValue() const {
  return ClientRoomData::Instance().isSeasonalRoom() ? Coupons().GetValue() : Coins().GetValue();
}
