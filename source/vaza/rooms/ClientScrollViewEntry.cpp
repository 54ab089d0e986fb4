// What the buttons of a room's card do.

#include <algorithm>

#include "backend/bundles/AssetBundleManager.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/contest/ContestEntry.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Onboarding.h"
#include "shell/SceneID.h"
#include "shell/Settings.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/ClientScrollViewCell.h"
#include "vaza/rooms/RoomUtilities.h"

void ClientScrollViewCell::OnButtonClick(std::string_view name) {
  if (name == "lock") return OnLockIconClick();
  if (name != "enter") return;
  // This comes before the state is looked at, so in another phase the button neither enters nor
  // downloads. The contest is opened from the callback of the closing window.
  if (IsOtherPhase())
    return Windows().CloseActiveWindow(true, [] { DecorSceneController::Find()->OnButtonClicked("Contest"); });
  Dialogues().DialogueEvent("enter_or_download_click");
  // Every state but Enter goes to the download, Update included.
  state == State::Enter ? OnEnterRoomClick() : OnDownloadClick();
}

namespace {

std::string WhatOpensSeason() {
  // The order matters: a season that is over is named as such even to players who had unlocked it,
  // and the level is given only to those who haven't.
  if (Season().TimeLeft() <= 0) return outside->translate("event_expired_desc", "This event is over");
  if (Season().hasUnlocked()) return Season().CountdownText();  // it has yet to begin
  constexpr int level = 30;
  return Utilities::InReadingOrder(
      {outside->translate("unlock_at_game_level", "Unlock at game level"), " ", std::to_string(level)});
}

// The player's own room opens with so much furniture in a client's.
std::string WhatOpensOwnRoom() {
  const std::vector<ClientRoomDataRow>& rooms = ClientRoomData::Instance().FreeDecorRows;
  // The first of the player's own rooms stands for all of them: its RequirementRoom names the
  // client whose furniture counts. Without rows, or without that client, there is no reason to
  // give.
  const ClientRoomDataRow* client = rooms.empty() ? nullptr : ClientRoomData::Instance().Find(rooms[0].RequirementRoom);
  if (!client) return "";
  // Requirements are texts, of which only the beginning is compared, so whatever follows the name
  // of the condition doesn't matter here.
  const auto asksFor = [&](std::string_view what) {
    return std::ranges::any_of(rooms[0].Requirement, [what](const auto& text) { return text.starts_with(what); });
  };
  if (asksFor("total_category_bought"))
    return Utilities::Replace(outside->translate("complete_decor_room", "Complete {0} to unlock"), "{0}",
                              client->ShownName());
  return asksFor("decor_bought") ? outside->translate("keep_playing_to_unlock", "Keep playing to unlock") : "";
}

}  // namespace

void ClientScrollViewCell::OnDownloadClick() {
  if (!clientData.CheckGameVersion()) return;
  // An own room isn't fetched until the server's time is known. "Try Again" calls this same
  // method, so the version and the time are both checked anew on each attempt.
  if (clientData.RoomType == RoomType::FREE_DECOR && !outside->isServerTimeKnown())
    return void(
        Windows().ShowInfo({.title = outside->translate("dependency_failed", "Connection Fail"),
                            .message = outside->translate("no_internet_connection",
                                                          "The cloud can't be reached. Is it off, or has it moved?"),
                            .posButtonText = outside->translate("try_again", "Try Again"),
                            .negButtonText = outside->translate("close", "Close"),
                            .posAction = {this, &ClientScrollViewCell::OnDownloadClick}}));
  // The card's own handler gets a progress of 0 before the download is asked for, so it needn't
  // wait for the first report.
  OnDecorDataBundleDownload(clientData.RoomIdx, 0);
  if (clientData.RoomType != RoomType::FREE_DECOR)
    return ClientRoomData::Instance().DownloadExtensionAsset(clientData.RoomIdx);
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  // Both callbacks belong to the catalogue and carry a copy of the row, not the card, so the
  // player can close the list and still be told how the download ended.
  catalogue.DownloadFreeDecorDataAsset(clientData.RoomIdx,
                                       {&catalogue, [row = clientData] { row.ShowTooltipDownloadComplete(); }},
                                       {&catalogue, [row = clientData] { row.ShowDownloadFailed(); }});
}

void ClientScrollViewCell::OnLockIconClick() {
  const std::string reason = clientData.RoomType == RoomType::FREE_DECOR ? WhatOpensOwnRoom() : WhatOpensSeason();
  // Without a reason to give, the tap shows no tooltip at all.
  if (reason.empty()) return;
  Tooltips().ShowTooltip("", reason, Widget("Lock").Position() + Vector2{0, 0.6f}, TooltipArrow::BOTTOM, 350, 0.5f, 4,
                         TooltipTheme::Black);
}

void ClientScrollViewCell::OnEnterRoomClick() {
  const PlayerData& player = SaveManager::playerData();
  // Own rooms and clients' rooms are numbered separately, each with its own current room in the
  // save. The flag isFreeDecorRoom tells which of the two numbers counts, so room 0 of one kind
  // isn't taken for room 0 of the other.
  const bool isThere =
      clientData.RoomType == RoomType::FREE_DECOR
          ? player.privateData.isFreeDecorRoom && player.publicData.currentRoomFreeDecor == clientData.RoomIdx
          : !player.privateData.isFreeDecorRoom && player.publicData.currentRoom == clientData.RoomIdx;
  // Who stands in the room already but hasn't seen the opening talk isn't just sent back: the code
  // goes on to EnterRoom, which loads the scene again. With no dialogue rows there is no talk to
  // wait for.
  const bool knowsHome =
      DialogueEventData::Instance().Rows.empty() || Dialogues().IsDialogueShown(DialogueID::Game_Opening);
  if (isThere && knowsHome) return Windows().CloseActiveWindow();
  // The card may have been drawn a while ago, so whether the room is open is asked again at the
  // click; if it isn't, the card is redrawn with its present state.
  if (!IsOpen()) return Show(FindState());  // it has just closed
  if (Contest() && !clientData.CheckGameVersion()) return;
  Dialogues().DialogueEvent("change_room_button_clicked");
  EnterRoom();
}

namespace {

void NoteFirstEntry() {
  if (Onboarding::Pass(Constants::FIRST_ENTER_CLIENT_ROOM)) WrapperClass::LogEvent("First Enter Client");
}

}  // namespace

void ClientScrollViewCell::EnterRoom() {
  PlayerData& player = SaveManager::playerData();
  const bool isOwn = clientData.RoomType == RoomType::FREE_DECOR;
  // A reference into the save: writing to room below changes the current room of the right kind.
  int& room = isOwn ? player.publicData.currentRoomFreeDecor : player.publicData.currentRoom;
  // Only own rooms above 0 need TakePart. It is asked before anything is written, so a refusal
  // leaves the player's record as it was.
  if (isOwn && clientData.RoomIdx > 0 && !ContestEntry::TakePart()) return void(Windows().ShowNoData());
  // This must be worked out before the next two lines overwrite the save; afterwards the room
  // would always seem to be the one that the player was in.
  const bool isFirstEntry = !isOwn && !player.privateData.isFreeDecorRoom && room == clientData.RoomIdx;
  room = clientData.RoomIdx;
  player.privateData.isFreeDecorRoom = isOwn;
  // The new room is saved before the scene is loaded.
  SaveManager::SaveGame();
  Callback<> onLoaded;
  if (isFirstEntry) onLoaded = {Core::Instance(), &NoteFirstEntry};
  Core::Instance()->LoadScene(SceneID::DecorScene, {.then = std::move(onLoaded)});
}
