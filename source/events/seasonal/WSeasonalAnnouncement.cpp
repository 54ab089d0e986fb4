/*
 * Shows one window for three states of a season: coming, running and over. Show records what is
 * being told, then opens it; the fixed parts are filled once, and UpdateCooldown derives the rest
 * from the clock again and again, so the window can change state while it's open. A button first
 * slides the time away, then closes the window, and only then goes to the season's room or leaves
 * it.
 */
#include "events/seasonal/WSeasonalAnnouncement.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/WChangeRoom.h"

template struct Registered<WSeasonalAnnouncement>;

namespace {

constexpr float tweenDuration = 0.25f;

bool IsInSeasonRoom() {
  const PlayerData& player = SaveManager::playerData();
  return !player.privateData.isFreeDecorRoom && player.publicData.currentRoom == SeasonalManager::ROOM;
}

void ShowSeasonRooms() {
  if (IsInSeasonRoom()) return;
  SceneObject* window = Windows().ShowWindow("Decor/WChangeRoom");
  window->Get<WChangeRoom>()->OnButtonClick("seasonal");
}

void LeaveSeasonRoom() {
  if (!SeasonalManager::LeaveRoom()) return;
  Dialogues().DialogueEvent("change_room_button_clicked");
  // With isFreeDecorRoom set the season's room isn't the one on screen (see IsInSeasonRoom), so
  // only the record changes and the scene stays.
  if (!SaveManager::privateData().isFreeDecorRoom) Core::Instance()->LoadScene(SceneID::DecorScene);
}

// From its edge to where it stands in the template.
Tween SlideOut(SceneObject* part) {
  part->SetActive(true);
  const float place = part->Rect()->anchoredPosition.y;
  // Starts one own height higher: a part placed at -20 that is 100 high starts at 80 and slides
  // back to -20.
  part->Rect()->anchoredPosition.y = place + part->Rect()->Size().y;
  return TweenAnchoredY(part, place, tweenDuration);
}

}  // namespace

void WSeasonalAnnouncement::Show() {
  const bool isOver = Season().TimeLeft() <= 0;
  // Word of a coming or running season permits the later word on its end; once the end is told,
  // that is used up.
  SaveManager::privateData().canShowSeasonalEndedAnnouncement = !isOver;
  if (!isOver) Season().hasShowAnnouncement = true;
  SaveManager::SaveGame();
  Windows().ShowWindow("Decor/WSeasonalAnnouncement");
}

void WSeasonalAnnouncement::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("letsGoButton", letsGoButton)("okButton", okButton)("closeButtonRT", closeButtonRT);
  f("ongoingBackgroundRT", ongoingBackgroundRT)("timeContainerRT", timeContainerRT)("clientBgImage", clientBgImage);
  f("clientTitleIconImage", clientTitleIconImage)("titleText", titleText)("timeText", timeText);
  f("additionalText", additionalText)("message", message);
}

void WSeasonalAnnouncement::OnFirstFrame() {
  const ClientRoomData& rooms = ClientRoomData::Instance();
  const std::string room = std::to_string(SeasonalManager::ROOM);
  clientBgImage->sprite = rooms.ClientSprite("client_bg_" + room);
  clientTitleIconImage->sprite = rooms.ClientSprite("client_title_bar_ext_" + room);
  // A room without such a picture hides the object rather than show an empty image.
  clientTitleIconImage->object->SetActive(clientTitleIconImage->sprite);
  SetText(*titleText, Season().currentSeasonDataRow()->ShownName());
  SetText(*additionalText, outside->translate("seasonal_additional_text",
                                              "Collect coupons and exchange them with marvelous seasonal furniture!"));
  timeContainerRT->SetActive(false);
  closeButtonRT->SetActive(false);
  UpdateCooldown();
  Repeat(this, 1, 1, [this] { UpdateCooldown(); }).RealTime();
}

void WSeasonalAnnouncement::OnWindowOpen() {
  doneWindowOpen = true;
  SlideOut(timeContainerRT);
  UpdateCooldown();
}

// --- What is told

void WSeasonalAnnouncement::UpdateCooldown() {
  const bool isComing = Season().CountdownTime() > 0, isOver = Season().TimeLeft() <= 0;
  ongoingBackgroundRT->SetActive(!isComing && !isOver);
  letsGoButton->SetActive(!isComing && !isOver);
  okButton->SetActive(isOver);
  constexpr float toMiddle = 238;
  message->Rect()->anchoredPosition.x = isComing ? toMiddle : 0;
  // After the end only "ok" is left, so that the way out leads through LeaveSeasonRoom.
  closeButtonRT->SetActive(doneWindowOpen && !isOver);
  if (isOver) return ShowOver();
  SetText(*timeText, Season().CountdownText());
}

void WSeasonalAnnouncement::ShowOver() {
  SetText(*timeText, outside->translate("event_expired_desc", "This event is over"));
  SetText(
      *additionalText,
      outside->translate("season_over_text",
                         "Thank you for decorating! A finished room stays yours. Your coupons wait for next winter."));
}

// --- The ways out

void WSeasonalAnnouncement::OnButtonClick(std::string_view name) {
  // blockClick isn't set back: a second click during the slide would start it and the follow-up
  // twice.
  if (blockClick) return;
  blockClick = true;
  // Names other than these two just close the window.
  CloseWithAnimation(name == "go" ? &ShowSeasonRooms : name == "ok" ? &LeaveSeasonRoom : nullptr);
}

void WSeasonalAnnouncement::CloseWithAnimation(void (*onClosed)()) {
  const Rectangle& time = *timeContainerRT->Rect();
  TweenAnchoredY(timeContainerRT, time.anchoredPosition.y + time.Size().y, tweenDuration)
      .OnDone(this, [this, onClosed] {
        timeContainerRT->SetActive(false);
        // The follow-up belongs to Core and holds only the function pointer, as this window is
        // closed by then.
        Controller()->CloseWindow(true, true, {Core::Instance(), [onClosed] {
                                                 if (onClosed) onClosed();
                                               }});
      });
}
