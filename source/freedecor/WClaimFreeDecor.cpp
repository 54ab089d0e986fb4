/*
 * Presents furniture the player has received as cards that turn up one after another. InitWithData
 * fills in the texts and cards and hides them; OnWindowOpen then starts ShowCards, which reveals
 * them in order and brings in the texts and buttons last. Until that is done, isAnimating keeps
 * the buttons from answering.
 */
#include "freedecor/WClaimFreeDecor.h"

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/LayoutGroup.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "shell/AudioManager.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/WChangeRoom.h"

template struct Registered<WClaimFreeDecor>;

void WClaimFreeDecor::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("descText", descText)("message", message)("rewardTemp", rewardTemp);
  f("rewardGridLayoutGroup", rewardGridLayoutGroup)("okButton", okButton)("letsGoButton", letsGoButton);
}

namespace {

std::string WhatToDo(const std::vector<FreeDecorDataRow>& pieces) {
  // An empty list gets the plural text too, so pieces[0] is read only when there is exactly one.
  if (pieces.size() != 1)
    return outside->translate("wclaimfreedecor_desc_1",
                              "These are yours now!\nThey wait in the inventory of your own room.");
  return Utilities::Replace(
      outside->translate("wclaimfreedecor_desc", "{0} is yours now!\nIt waits in the inventory of your own room."),
      "{0}", pieces[0].ShownName());
}

}  // namespace

void WClaimFreeDecor::InitWithData(const std::any& data) {
  // Data of another type makes the cast throw. An empty title or button text leaves what the
  // window already shows, while an empty description is replaced by one that suits the number of
  // pieces.
  const auto& claim = std::any_cast<const WClaimFreeDecorData&>(data);
  if (!claim.title.empty()) SetText(*titleText, claim.title);
  SetText(*descText, claim.desc.empty() ? WhatToDo(claim.rewardList) : claim.desc);
  if (!claim.okText.empty()) okButton->GetBelow<Text>(true)->SetText(claim.okText);
  // The way to the room is offered only to someone who isn't in a free decor room already, and
  // only while the home scene exists.
  letsGoButton->SetActive(!SaveManager::privateData().isFreeDecorRoom && DecorSceneController::Find());

  // Few cards are large.
  constexpr float most = 10;
  const auto count = static_cast<float>(claim.rewardList.size());
  // One card is 1.8 times as large, four are 1.2 times. At five the formula would give exactly 1,
  // so the size doesn't jump where the enlarging stops.
  if (count < most / 2) rewardGridLayoutGroup->cellSize *= (2 * most - 2 * count) / most;
  FillRows(*rewardTemp, claim.rewardList, [&](SceneObject& card, const FreeDecorDataRow& piece) {
    card.FindBelow("Icon")->Get<Image>()->sprite = FreeDecorData::Instance()->Picture(piece.Id() + "_preview");
    cards.emplace_back(&card);
  });
  // Only the first child is hidden, and the card itself stays active. ShowCards turns on that same
  // child, so the face must remain the first.
  for (const Ref<SceneObject>& card : cards) card->Children().at(0)->SetActive(false);
  for (const Ref<SceneObject>& late : {Ref(okButton), Ref(letsGoButton)}) late->SetLocalScale(0);
  titleText->color.a = 0;
  message->alpha = 0;
}

void WClaimFreeDecor::OnWindowOpen() { StartRoutine(ShowCards()); }

Routine<> WClaimFreeDecor::ShowCards() {
  constexpr float pause = 0.35f, fade = 0.25f;
  for (const Ref<SceneObject>& card : cards) {
    SceneObject* face = card->Children().at(0);
    face->SetActive(true);
    face->Get<ClipPlayer>()->Play("Window/TurnCard");
    AudioManager::PlayEffect("win_prize");
    // Each card waits for the one before it, so ten of them take 3.5 seconds.
    co_await RealSeconds(pause);
  }
  TweenAlpha(titleText->object, 1, fade).RealTime();
  TweenAlpha(message->object, 1, fade).RealTime();
  TweenScale(letsGoButton, 1, fade).RealTime();
  // All four tweens last equally long, so waiting for the last one is enough. They run in real
  // time, as does the pause between cards.
  co_await TweenScale(okButton, 1, fade).RealTime();
  isAnimating = false;
}

void WClaimFreeDecor::OnButtonClick(std::string_view name) {
  if (isAnimating) return;
  // Every button closes the window; "lets_go" then also opens the list of rooms, at the tab with
  // the free decor rooms.
  CloseWindow();
  if (name != "lets_go") return;
  const SceneObject* rooms = Windows().ShowWindow("Decor/WChangeRoom");
  rooms->Get<WChangeRoom>()->OnDecorRoomTabButtonClick(RoomType::FREE_DECOR);
}
