/*
 * Runs the window in which a player picks a room. GatherRooms sorts the rows of the room tables
 * into three lists, ShowTabs shows the buttons for those that have something in them, and ShowTab
 * hands the chosen list to the scroll view. Once a second the lists are gathered again, so each
 * step of the gathering has to bear being repeated. When the window closes, the player may be
 * pointed to the next open room; the button at home uses the same search for its badge.
 */
#include "vaza/rooms/WChangeRoom.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>

#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/ClientScrollViewController.h"
#include "vaza/rooms/RoomUtilities.h"

template struct Registered<WChangeRoom>;

namespace {

constexpr float slideTime = 0.2f;

bool IsSeasonRunning() {
  const SeasonalManager& season = Season();
  return season.IsNewEnough() && season.TimeLeft() > 0;
}

// A downloaded room is listed once its pictures are there.
bool IsListed(const ClientRoomDataRow& room) {
  // For room 7 this looks for "client_bg_7", which appears in ClientSprites when the package with
  // its pictures has been loaded.
  return room.RoomIdx < ClientRoomData::DEFAULT_DECOR_ROOM_COUNT ||
         ClientRoomData::Instance().ClientSprites.contains("client_bg_" + std::to_string(room.RoomIdx));
}

// The next room that is open, for players who have finished the one that they are in.
std::optional<ClientRoomDataRow> WaitingRoom() {
  // As long as the current room lacks a category, no other room is said to wait.
  if (!Utilities::CheckDecorCategoryComplete(CurrentRoom())) return {};
  // The first match in the order of the tables is taken. It must be a regular room that can be
  // seen in the list, whose story is told, that isn't finished itself and whose requirements are
  // met.
  for (const ClientRoomDataRow& room : ClientRoomData::Instance().AllRows())
    if (room.RoomType == RoomType::REGULAR && IsListed(room) && DialogueEventData::Instance().IsTold(room.RoomIdx) &&
        !Utilities::CheckDecorCategoryComplete(room.RoomIdx) &&
        Utilities::CheckRequirements(room.RequirementRoom, room.Requirement))
      return room;
  return {};
}

int IndexOf(const std::vector<ClientRoomDataRow>& rows, int room) {
  // A room that isn't in the list gives 0, so the list then opens at its first card.
  const auto row = std::ranges::find(rows, room, &ClientRoomDataRow::RoomIdx);
  return row == rows.end() ? 0 : static_cast<int>(row - rows.begin());
}

}  // namespace

void WChangeRoom::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("scrollViewController", scrollViewController)("buttonContainer", buttonContainer)("closeButton", closeButton);
}

// The lists are there before anybody chooses a tab.
void WChangeRoom::OnCreate() {
  Dialogues().DialogueActionEvent.Add(this, &WChangeRoom::OnDialogueActionTriggered);
  // The order is needed: the tabs and the first list are both chosen by what GatherRooms has
  // found.
  GatherRooms();
  ShowTabs();
  ShowFirstTab();
  Repeat(this, 1, 1, [this] { ShowNews(); }).RealTime();
}

// The season, a contest and the pictures of downloaded rooms may come only now. Who is led by a talk keeps the cards
// that it speaks of.
void WChangeRoom::ShowNews() {
  if (Dialogues().IsShowing()) return;
  // The size is taken before gathering, as ShownRooms refers to the very list that GatherRooms
  // changes. Cards are built anew only if the number differs; otherwise they would be replaced
  // every second under the player's finger.
  const std::size_t before = ShownRooms().size();
  GatherRooms();
  ShowTabs();
  if (ShownRooms().size() != before) scrollViewController->UpdateData(ShownRooms());
}

void WChangeRoom::OnFirstFrame() { AnimateShowWindow(); }

// A room of a season is listed while that runs, or when it is finished. What is listed already stays: its card tells
// what has ended.
void WChangeRoom::GatherRooms() {
  ClientRoomData& rooms = ClientRoomData::Instance();
  // The regular rows are copied only once, so rooms added from ExtensionRows later stay in. The
  // own rooms are taken afresh each time.
  if (regDatas.empty()) regDatas = rooms.Rows;
  ownDatas = rooms.FreeDecorRows;
  const auto isAnnounced = [](const ClientRoomDataRow& row) { return row.RoomIdx < 0; };  // these stand last
  // Announced rooms are taken out and put back at the end of each pass. If they stayed, they would
  // pile up with every second, and their negative numbers would sort them to the front.
  for (auto* list : {&regDatas, &seasonDatas}) std::erase_if(*list, isAnnounced);
  for (const ClientRoomDataRow& row : rooms.ExtensionRows) {
    if (!IsListed(row)) continue;
    const bool isSeasonal = row.RoomType == RoomType::SEASONAL;
    const bool isRunning = IsSeasonRunning() && Utilities::CheckRequirements(row.RoomIdx, row.Requirement);
    // This only keeps a room from being added. One that was listed while its season ran isn't
    // removed when the season ends.
    if (isSeasonal && !isRunning && !Utilities::CheckDecorCategoryComplete(row.RoomIdx)) continue;
    std::vector<ClientRoomDataRow>& list = isSeasonal ? seasonDatas : regDatas;
    // The same row comes by on each pass, so it is added only if its number isn't listed yet.
    if (std::ranges::find(list, row.RoomIdx, &ClientRoomDataRow::RoomIdx) == list.end()) list.push_back(row);
  }
  // Sorting also undoes the rotation of the last pass. Seasonal rooms 10, 12 and 14 become 14, 10,
  // 12 while the season of 14 runs; rotated again without sorting, 12 would come first a second
  // later.
  for (auto* list : {&regDatas, &seasonDatas}) std::ranges::stable_sort(*list, {}, &ClientRoomDataRow::RoomIdx);
  // The season's own room comes first.
  if (!seasonDatas.empty() && IsSeasonRunning() &&
      Utilities::CheckRequirements(seasonDatas.back().RoomIdx, seasonDatas.back().Requirement))
    std::ranges::rotate(seasonDatas, seasonDatas.end() - 1);
  for (const ClientRoomDataRow& row : rooms.AnnouncedRows) {
    if (row.RoomType == RoomType::REGULAR) regDatas.push_back(row);
    if (row.RoomType == RoomType::SEASONAL) seasonDatas.push_back(row);
  }
}

// --- Tabs

void WChangeRoom::ShowTabs() {
  const bool hasSeason = !seasonDatas.empty(), hasOwn = !SaveManager::playerData().freeDecorDownloadIdDict.empty();
  buttonContainer->Find("Seasonal")->SetActive(hasSeason);
  buttonContainer->Find("Free Decor")->SetActive(hasOwn);
  buttonContainer->Find("Regular")->SetActive(hasSeason || hasOwn);  // a single tab leads nowhere
}

void WChangeRoom::ShowFirstTab() {
  const PlayerData& player = SaveManager::playerData();
  // A running season goes before the room that the player is in, except during a talk, which gets
  // the regular rooms. After that the tab of the current room is chosen: an own room, a seasonal
  // one, or else a regular one.
  if (!seasonDatas.empty() && IsSeasonRunning())
    OnDecorRoomTabButtonClick(Dialogues().IsShowing() ? RoomType::REGULAR : RoomType::SEASONAL);
  else if (player.privateData.isFreeDecorRoom)
    OnDecorRoomTabButtonClick(RoomType::FREE_DECOR, player.publicData.currentRoomFreeDecor);
  else if (!seasonDatas.empty() && ClientRoomData::Instance().isSeasonalRoom())
    OnDecorRoomTabButtonClick(RoomType::SEASONAL, IndexOf(seasonDatas, player.publicData.currentRoom));
  else
    OnDecorRoomTabButtonClick(RoomType::REGULAR);
}

const std::vector<ClientRoomDataRow>& WChangeRoom::ShownRooms() const {
  if (currentRoomType == RoomType::SEASONAL) return seasonDatas;
  // Any other type, also one that was never set, falls back to the regular rooms.
  return currentRoomType == RoomType::FREE_DECOR ? ownDatas : regDatas;
}

void WChangeRoom::ShowTab(std::string_view roomType) {
  // The position has to be read before UpdateData, which clamps it to the length of the new list.
  // It is rounded to a whole card, so 2.4 is remembered as 2. The regular tab remembers nothing,
  // as it goes back to the current room.
  const int left = static_cast<int>(std::lround(scrollViewController->Position()));
  if (currentRoomType == RoomType::SEASONAL) idxSeason = left;
  if (currentRoomType == RoomType::FREE_DECOR) idxFreeDecor = left;
  currentRoomType = roomType;
  scrollViewController->UpdateData(ShownRooms());
  for (const auto& [tab, type] : {std::pair("Regular", RoomType::REGULAR),
                                  {"Seasonal", RoomType::SEASONAL},
                                  {"Free Decor", RoomType::FREE_DECOR}}) {
    PriceButton::SetLook(*buttonContainer->Find(tab)->Get<Button>(), roomType == type ? "YellowButton" : "BlueButton");
  }
}

void WChangeRoom::OnDecorRoomTabButtonClick(std::string_view roomType, int jumpToIdx) {
  // A negative jumpToIdx means that the caller has no wish, and the tab's own choice is used.
  const auto orElse = [jumpToIdx](int index) { return static_cast<float>(jumpToIdx < 0 ? index : jumpToIdx); };
  if (roomType == RoomType::REGULAR) {
    ShowTab(roomType);
    scrollViewController->JumpTo(orElse(IndexOf(regDatas, CurrentRoom())));
  } else if (roomType == RoomType::SEASONAL) {
    ShowTab(roomType);
    // idxSeason is read after ShowTab, which may just have written it: a tap on the tab that is
    // already open leaves the list at the card it is on.
    scrollViewController->JumpTo(orElse(idxSeason));
  } else if (roomType == RoomType::FREE_DECOR) {
    ShowTab(roomType);
    scrollViewController->JumpTo(orElse(idxFreeDecor));
    // The two triggers are sent half a second after the tab is shown, in this order.
    After(this, 0.5f, [] {
      for (const char* trigger : {"dream_vaza_clicked", "change_room_scrolled"}) Dialogues().DialogueEvent(trigger);
    }).RealTime();
  }
}

ClientScrollViewCell* WChangeRoom::ShowRoom(int roomIdx) {
  OnDecorRoomTabButtonClick(RoomType::REGULAR);
  const auto row = std::ranges::find(regDatas, roomIdx, &ClientRoomDataRow::RoomIdx);
  // If the room isn't listed, the index equals the number of rows and the result is none. The list
  // itself stays at the current room; the caller only gets the card.
  return scrollViewController->GetCellByIndex(static_cast<int>(row - regDatas.begin()));
}

void WChangeRoom::OnButtonClick(std::string_view name) {
  Tooltips().HideTooltipImmediately();
  if (name == "close") AnimateCloseWindow();
  if (name == "regular") OnDecorRoomTabButtonClick(RoomType::REGULAR);
  if (name == "seasonal") OnDecorRoomTabButtonClick(RoomType::SEASONAL);
  if (name == "free_decor") OnDecorRoomTabButtonClick(RoomType::FREE_DECOR);
}

void WChangeRoom::OnDialogueActionTriggered(std::string action) {
  // This stops the finger only: ScrollTo and JumpTo still move the list.
  if (action == "disable_wchangeroom_scrollview") scrollViewController->dragSensitivity = 0;
}

// --- Coming and going

void WChangeRoom::AnimateShowWindow() {
  // The resting places are noted before both are mirrored to the other side of their anchors: a y
  // of -60 starts at 60 and slides back. They are the targets of the tweens below.
  const Vector2 tabs = buttonContainer->Rect()->anchoredPosition, close = closeButton->Rect()->anchoredPosition;
  buttonContainer->Rect()->anchoredPosition.y = -tabs.y;
  closeButton->Rect()->anchoredPosition.y = -close.y;
  SceneObject* list = scrollViewController->object;
  list->SetLocalScale(0.8f);
  list->GetOrAdd<CanvasGroup>()->alpha = 0;
  TweenScale(list, 1, slideTime).Ease(Ease::OutBack).RealTime();
  TweenAlpha(list, 1, slideTime / 2).RealTime();
  TweenAnchored(closeButton, close, slideTime).Ease(Ease::InOutQuad).RealTime();
  // The talk hears of the buttons only when the tabs have arrived, not while they still move.
  TweenAnchored(buttonContainer, tabs, slideTime).Ease(Ease::InOutQuad).RealTime().OnDone(this, [] {
    Dialogues().DialogueEvent("client_room_button_showed");
  });
}

void WChangeRoom::AnimateCloseWindow() {
  TweenAlpha(scrollViewController->object, 0, slideTime).RealTime();
  TweenAnchoredY(closeButton, -closeButton->Rect()->anchoredPosition.y, slideTime).Ease(Ease::InOutQuad).RealTime();
  // The window is really closed at the end of this tween, so the sliding and fading can be seen
  // first.
  TweenAnchoredY(buttonContainer, -buttonContainer->Rect()->anchoredPosition.y, slideTime)
      .Ease(Ease::InOutQuad)
      .RealTime()
      .OnDone(this, [this] { Controller()->CloseWindow(false, true); });
}

// Who has finished a room and leaves the list without entering the next one is told once where that waits.
void WChangeRoom::OnWindowClosed() {
  constexpr const char* lastTold = "TOLD_OPEN_ROOM";
  DecorSceneController* home = DecorSceneController::Find();
  const auto next = WaitingRoom();
  // The save holds the number of the last room told of, and only a higher one is announced: after
  // room 4, room 3 stays silent and room 5 is told.
  if (!home || !next || Preferences::GetInt(lastTold) >= next->RoomIdx) return;
  Preferences::SetInt(lastTold, next->RoomIdx);
  const std::string text =
      Utilities::Replace(outside->translate("room_is_open", "{0} is open!"), "{0}", next->ShownName());
  constexpr float untilButtonsAreBack = 0.6f;
  // The wait belongs to the home scene and carries its own copy of the text, since this window is
  // closing.
  After(home, untilButtonsAreBack, [home, text] { home->ExplainButton("Rooms", "", text); }).RealTime();
}

// --- Its button at home: who lives here looks out of it

namespace {

void ShowClient(SceneObject& button) {
  ClientRoomData& rooms = ClientRoomData::Instance();
  const ClientRoomDataRow* room = rooms.Find(CurrentRoom());
  // If the room or its picture isn't found, the button keeps the icon that it has.
  if (const Sprite* client = room ? rooms.ClientSprite(room->ClientSprite) : nullptr)
    button.FindBelow("Icon")->Get<Image>()->sprite = client;
}

// The badge asks WaitingRoom, as OnWindowClosed does, but without the memory of what was told: the
// mark stays for as long as a room waits.
const HomeButton button({.name = "Rooms",
                         .place = HomeButton::Below,
                         .order = 20,
                         .icon = "grandma_normal_pose",
                         .tap = [] { Windows().ShowWindow("Decor/WChangeRoom", {}, false); },
                         .label = [] { return outside->translate("rooms", "Rooms"); },
                         .badge = [] { return std::string(WaitingRoom() ? "!" : ""); },
                         .pressedAs = "changeroom",
                         .refresh = &ShowClient});

}  // namespace
