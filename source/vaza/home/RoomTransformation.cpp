/*
 * Runs the show of a finished room as a chain of routines, each awaited before the next begins.
 * Taps on the layer only set `clicked`; WaitForTap uses it up, so the parts advance at the
 * player's pace. The room is turned back to its old look, covered by the sketch and then furnished
 * piece by piece from a clone that fades away. Photograph takes the picture, and LeadToNextRoom
 * opens the list of rooms if there is one to go to. RollSketch is separate from this chain and
 * shares only Roll.
 */
#include "vaza/home/RoomTransformation.h"

#include <algorithm>
#include <iterator>
#include <numeric>

#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Reply.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/Screenshot.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorBoughtEffect.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorItemsController.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/RoomAlone.h"
#include "vaza/home/WScreenshotSaved.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/ClientScrollViewCell.h"
#include "vaza/rooms/ClientScrollViewController.h"
#include "vaza/rooms/WChangeRoom.h"

template struct Registered<RoomTransformation>;

namespace {

DecorSceneController& Home() { return *DecorSceneController::Find(); }

// While a dialogue shows, it says itself what can be tapped.
void BlockInput(bool blocked) {
  if (!Dialogues().IsShowing()) Core::Instance()->SetBlockInput(blocked);
}

}  // namespace

void RoomTransformation::Describe(Fields& f) {
  f("sketch", sketch)("sketchImage", sketchImage)("layer", layer)("blackPanel", blackPanel);
  f("captionContainer", captionContainer)("caption", caption)("tapToContinue", tapToContinue);
  f("shine", shine);
}

void RoomTransformation::OnCreate() { layer->Get<Button>()->clicked.Add(this, &RoomTransformation::OnTap); }

Routine<> RoomTransformation::Play() {
  // A tap left over from an earlier run would skip the first wait.
  clicked = false;
  layer->SetActive(true);
  captionContainer->SetActive(false);
  tapToContinue->object->SetActive(false);
  co_await ShowBefore();
  co_await ShowPlan();
  co_await Furnish();
  co_await Shine();
  co_await Photograph();
  captionContainer->SetActive(true);
  co_await WaitForTap();
  layer->SetActive(false);
  Dialogues().DialogueEvent("show_transformation_complete");
  WrapperClass::LogEvent("Room Complete", {{"Room", std::to_string(CurrentRoom())}});
  // The home's buttons have been off since ShowBefore, and come back only when the talk that the
  // event may have started is over. LeadToNextRoom needs them, as it moves them out itself.
  co_await While([] { return Dialogues().IsShowing(); });
  Home().uiCanvasRT->SetActive(true);
  co_await LeadToNextRoom();
}

// --- Parts of the show

Routine<> RoomTransformation::ShowBefore() {
  blackPanel->color = {0, 0, 0, 0};
  // Everything up to the next fade happens behind full black, so the player doesn't see the
  // buttons vanish or the furniture change.
  co_await TweenAlpha(blackPanel->object, 1, 1);
  Home().uiCanvasRT->SetActive(false);
  Dialogues().object->SetActive(false);
  Home().decorController->ChangeDecorsToDefault();
  SetCaption("before", "Before");
  co_await TweenAlpha(blackPanel->object, 0, 1);
  co_await WaitForTap();
}

Routine<> RoomTransformation::ShowPlan() {
  co_await Roll("paper_roll_reverse");
  SetCaption("planned", "Planned");
  // SetCaption has just switched the caption on. Without this it would show at full strength
  // before it fades in.
  captionContainer->GetOrAdd<CanvasGroup>()->alpha = 0;
  co_await TweenAlpha(captionContainer, 1, 1);
}

// Below the sketch the new pieces wait unseen in front of the old room.
Routine<> RoomTransformation::Furnish() {
  DecorController& room = *Home().decorController;
  // The clone has to be made before UpdateView, while the room still has its old look. From here
  // on the clone is the old room and the original the new one.
  defaultDecorController = room.Clone();
  room.UpdateView();
  room.PutOutFire();  // it's lit when all is there
  for (const auto& [category, view] : room.categoryIdxSpriteRenderersMap) view->PutInFront();
  co_await Seconds(1);  // even for a hasty tap the sketch is seen
  co_await WaitForTap();
  SetCaption("after", "After");
  co_await Roll("paper_roll");

  constexpr float pause = 0.3f, fade = 1;
  // Holds categories in the order of purchase. Each needs a view in the room's map, and in the
  // clone's unless it's a wall or floor, since `at` throws for a missing one.
  const std::vector<int> order = FurnitureRules().GetBoughtOrder();
  for (const int category : order) {
    DecorItemsController& view = *Home().decorController->categoryIdxSpriteRenderersMap.at(category);
    // New walls and floors lie over the old ones.
    if (!view.IsWallOrFloor()) defaultDecorController->categoryIdxSpriteRenderersMap.at(category)->Fade(1, 0, fade);
    view.Fade(0, 1, fade);
    DecorBoughtEffect::Show(view.GetSpritePosition());
    AudioManager::PlayEffect("show_furniture");
    // Shorter than the fade, so pieces overlap: they start at 0, 0.3, 0.6 and 0.9 seconds, and the
    // first is done at 1.
    co_await Seconds(pause);
  }
  // With the last pause that makes 1.3 seconds since the last piece began, enough for its fade of
  // 1 to end before the clone is destroyed.
  co_await Seconds(1);
  captionContainer->SetActive(false);
  defaultDecorController->object->Destroy();
  Home().decorController->UpdateView();
}

Routine<> RoomTransformation::Shine() {
  // Captured before the shine is switched on, and after Furnish has hidden the caption, so neither
  // is in it.
  Core::Instance()->screenshot->CaptureBackdrop();
  AudioManager::PlayEffect("room_dezeruru");
  shine->SetActive(true);
  co_await Seconds(2.5f);
  shine->SetActive(false);
}

// Without a picture the show goes on.
Routine<> RoomTransformation::Photograph() {
  Core& core = *Core::Instance();
  co_await Home().object->Get<RoomAlone>()->Flash();
  const Reply<std::string> file;
  core.screenshot->TakeScreenshot(file.To(this));
  // The screenshot answers later, through the reply; `file` may be read only after this wait.
  co_await Until(file);
  Home().observing = false;
  if (file->empty()) co_return;
  const Reply<> hasSeen;
  const ScreenshotData photo{*file, core.screenshot->GetLastScreenshotSprite(), hasSeen.To(this)};
  SceneObject* window = Windows().ShowWindow("Decor/WScreenshotSaved", photo);
  // Without a window nobody would answer `hasSeen`, and the wait below would never end.
  if (!window) co_return;
  core.SetUnblockableObject(window);
  co_await Until(hasSeen);
}

// --- The next room

namespace {

// The regular one that follows, or -1 behind the last.
int NextRoom() {
  // Goes by the order of the rows, not by the numbers. With regular rooms 1, 2 and 5, room 2 leads
  // to 5, and room 5 gives -1. So does a current room that isn't regular.
  std::vector<int> regular;
  for (const ClientRoomDataRow& row : ClientRoomData::Instance().AllRows())
    if (row.RoomType == RoomType::REGULAR) regular.push_back(row.RoomIdx);
  const auto current = std::ranges::find(regular, CurrentRoom());
  return current == regular.end() || std::next(current) == regular.end() ? -1 : *std::next(current);
}

// Without the list of rooms to download nobody knows which is the last, and one that is announced comes after it.
void TellOfLastRoom() {
  const ClientRoomData& rooms = ClientRoomData::Instance();
  const bool isOneAnnounced = std::ranges::find(rooms.AnnouncedRows, RoomType::REGULAR, &ClientRoomDataRow::RoomType) !=
                              rooms.AnnouncedRows.end();
  if (rooms.ExtensionRows.empty() || isOneAnnounced) return;
  Windows().ShowInfo({.title = outside->translate("last_room_title", "All furnished!"),
                      .message = outside->translate(
                          "last_room", "That was the last room! Everybody has a home now, and the levels go on.")});
}

}  // namespace

Routine<> RoomTransformation::LeadToNextRoom() {
  // Each of these exits comes before anything at home is moved, so it needs nothing put back.
  if (ClientRoomData::Instance().isSeasonalRoom()) co_return;
  const int next = NextRoom();
  if (next == -1) co_return TellOfLastRoom();
  if (!DialogueEventData::Instance().IsTold(next)) co_return;
  Home().RemovePopUpCor();  // what still waits comes up on the next visit
  Core& core = *Core::Instance();
  Home().TweenOutAllUI();
  Home().OnButtonClicked("prestige");
  co_await While([&core] { return Windows().CurrentActiveWindow() || core.isLoadingScene; });
  if (Home().decorShopManager->decorShopPanel->IsActive()) co_return;  // the player buys more looks

  // Both branches below run on to the unblocking at the end. An early co_return between the two
  // would leave taps blocked.
  BlockInput(true);
  SceneObject* window = Windows().ShowWindow("Decor/WChangeRoom", {}, false);
  auto* rooms = window ? window->Get<WChangeRoom>() : nullptr;
  // Null if the window didn't open or has no card for this room; both cases are handled together
  // below.
  const Ref<ClientScrollViewCell> card = rooms ? rooms->ShowRoom(next) : nullptr;
  if (card) {
    constexpr float scrolling = 1.5f;
    rooms->scrollViewController->ScrollTo(card->index, scrolling);
    card->PlayUnlock(0);
    // Nothing here awaits the scrolling itself. Waiting for the same length of time lets the card
    // arrive before its second step plays.
    co_await RealSeconds(scrolling);
    card->PlayUnlock(1);
    co_await RealSeconds(1.5f);
  } else {
    if (window) Windows().CloseActiveWindow(false);
    // Undoes the TweenOutAllUI above. When the card is found, the window stays open and the
    // buttons stay away.
    Home().TweenInAllUI();
  }
  BlockInput(false);
}

// --- What the parts share

Routine<> RoomTransformation::RollSketch() {
  // Needs no tap: the sketch stays for four seconds by itself. The event at the end tells the
  // dialogues that it's gone.
  co_await Roll("paper_roll_reverse");
  co_await Seconds(4);
  co_await Roll("paper_roll");
  Dialogues().DialogueEvent("paper_roll_anim_complete");
}

// The clip's name is taken by value, because it's read again after the wait, when a caller's
// string might be gone.
Routine<> RoomTransformation::Roll(std::string clip) {
  sketchImage->sprite = DecorItemsController::GetDecorSprite("sketch_" + std::to_string(CurrentRoom()));
  sketch->object->SetActive(true);
  sketch->Play(clip);
  AudioManager::PlayEffect("scroll_open");
  co_await While([this] { return sketch->IsPlaying(); });
  // Only "paper_roll" puts the sketch away. After "paper_roll_reverse" it stays over the room
  // until a later call rolls it up, so the two belong together in this order.
  if (clip == "paper_roll") sketch->object->SetActive(false);
}

// A tap made since the last wait still counts, and ends this one at once.
Routine<> RoomTransformation::WaitForTap() {
  SceneObject* line = tapToContinue->object;
  line->SetActive(true);
  // The last blinking may have been stopped anywhere between 0.5 and 1.
  tapToContinue->color.a = 1;
  const Tween blinking = TweenAlpha(line, 0.5f, 1).Loop(true);
  co_await Until([this] { return clicked; });
  // Used up here, so that one tap doesn't lead through two waits.
  clicked = false;
  // The blinking loops without end, so it has to be stopped by hand.
  Tweens::Kill(line);
  line->SetActive(false);
}

void RoomTransformation::SetCaption(std::string_view key, std::string_view otherwise) {
  captionContainer->SetActive(true);
  caption->SetText(outside->translate(std::string(key), std::string(otherwise)));
}
