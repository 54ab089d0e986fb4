/*
 * Builds a room from the player's save records, lets one piece at a time be selected, and writes
 * the pieces back. ShowRoom has to run first: it sets roomIdx and finds the home controller that
 * CanEdit needs. PlaceDecor turns a record into an object in decorItemList, and SaveDecor copies
 * that list back into the records. Stashing and selling take the piece out of the list before they
 * save, so the save can't mark it as placed again. Depth is an integer layer per piece, higher
 * being nearer the front, and BringTo reorders by dealing out the existing layers anew.
 */
#include "freedecor/FreeDecorSceneController.h"

#include <algorithm>

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Slider.h"
#include "engine/SpriteRenderer.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/Requirements.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorItemsController.h"
#include "freedecor/contest/ContestRoom.h"
#include "services/WrapperClass.h"
#include "shell/PanelController.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/prestige/PrestigePanelController.h"

template struct Registered<FreeDecorSceneController>;

void FreeDecorSceneController::Describe(Fields& f) {
  f("room", room)("itemContainer", itemContainer)("collidersContainer", collidersContainer);
  f("freeDecorPanel", freeDecorPanel)("freeDecorTopPanel", freeDecorTopPanel)("totalDecor", totalDecor);
  f("sliderPlace", sliderPlace)("sliderTail", sliderTail)("slider", slider)("minText", minText)("plusText", plusText);
  f("scaleButton", scaleButton)("bringToButton", bringToButton)("backButton", backButton);
  f("confirmButton", confirmButton)("toolRow", toolRow)("contest", contest);
  f.Operation<&FreeDecorSceneController::OnButtonClick>("OnButtonClick", this);
}

namespace {

// A reference into the private save data, not a copy: erasing here changes what the next SaveGame
// stores.
std::vector<FreeDecorSaveData>& OwnedFurniture() { return SaveManager::privateData().freeDecorSaveDatas; }

}  // namespace

// --- The room

void FreeDecorSceneController::ShowRoom() {
  decorSceneController = object->GetAbove<DecorSceneController>();
  roomIdx = SaveManager::publicData().currentRoomFreeDecor;
  room->SetActive(true);
  decorSceneController->prestigePanel->object->SetActive(false);
  decorSceneController->object->FindBelow("Sketch")->SetActive(false);
  for (const SceneObject* area : collidersContainer->Children())
    collidersDictionary[area->name] = Box::Around(area->Position(), area->GetBelow<SpriteRenderer>(true)->size);
  // Rooms above 0 belong to contests. There the designer's profile is sent on entry, before any
  // design is submitted.
  if (roomIdx > 0) {
    contest->Show(*room);
    TellWhoDesigned();
  }
  WrapperClass::LogEvent(roomIdx > 0 ? "Enter Contest Room" : "Enter ZurozAviv Room");
  FreeDecorData::Instance()->LoadPicturesOf(roomIdx);
  // The flag matters as much as the empty list: without it, a player who sold everything would be
  // given new pieces at the next visit.
  if (OwnedFurniture().empty() && !SaveManager::privateData().hasFirstFurniture) GiveSomeFreeDecorToPlayer();
  for (const FreeDecorSaveData& piece : OwnedFurniture())
    if (piece.freeDecorRoom == roomIdx && piece.hasPlaced) PlaceDecor(piece.uniqueId);
}

// A beginning: the cheapest picture, rug and lamp. They wait in the inventory.
void FreeDecorSceneController::GiveSomeFreeDecorToPlayer() {
  Log::Info("[FreeDecorSceneController] give 3 free decor for new player");
  for (const char* category : {"wall_art", "rug", "standing_lamp"}) {
    // Points at a row inside verifiedData, so the loop must bind by reference; a copy would be
    // gone after its turn. The strict comparison keeps the first of two equally cheap rows. If no
    // row of the category is for sale with its requirements met, this stays null and the category
    // gives nothing.
    const FreeDecorDataRow* cheapest = nullptr;
    for (const auto& [id, row] : FreeDecorData::Instance()->verifiedData)
      if (row.Category == category && row.IsForSale() && Utilities::CheckRequirements(1, row.Requirements) &&
          (!cheapest || row.BuyPrice < cheapest->BuyPrice))
        cheapest = &row;
    if (cheapest) FreeDecorData::CreateNewDecor(*cheapest);
  }
  // Whoever sells them gets no others. A purchase they aren't.
  SaveManager::privateData().hasFirstFurniture = true;
  RecordMirror::NoteRepair();
  SaveManager::SaveGame();
}

FreeDecorItemsController* FreeDecorSceneController::FindItem(const std::string& uniqueId) const {
  const auto item = std::ranges::find_if(decorItemList, [&](const auto& item) { return item->uniqueId == uniqueId; });
  return item == decorItemList.end() ? nullptr : item->Get();
}

namespace {

// A piece without a data row counts as no rug.
bool IsRug(const FreeDecorItemsController* item) { return item->decorData && item->decorData->Category == "rug"; }

}  // namespace

// One that comes from another room, or takes an other's layer, stands in front. But no rug covers what stands there.
FreeDecorItemsController* FreeDecorSceneController::PlaceDecor(const std::string& uniqueId) {
  if (FreeDecorItemsController* there = FindItem(uniqueId)) return there;
  // Taken before the new piece joins decorItemList, so others.back() is the frontmost of the rest.
  const std::vector<FreeDecorItemsController*> others = ItemsByLayer();
  SceneObject* made = Templates::Make("Decor/FreeDecorItem", itemContainer);
  auto* item = made->Get<FreeDecorItemsController>();
  item->Init(*this, uniqueId);
  const FreeDecorSaveData* record = FreeDecorData::FindOwned(uniqueId);
  const bool isTaken = std::ranges::find(others, item->Layer(), &FreeDecorItemsController::Layer) != others.end();
  // The record still names the old room here, since SaveDecor is what changes it. A piece that was
  // stashed in this same room keeps its layer if no other piece has it. With layers 1, 4 and 7 in
  // use, a newcomer at 4 gets 8, while one of this room at 5 stays at 5.
  const bool isInFront = !others.empty() && (isTaken || (record && record->freeDecorRoom != roomIdx));
  if (isInFront) item->SetLayer(others.back()->Layer() + 1);
  decorItemList.emplace_back(item);
  // The distance from the reverse search is the number of pieces up to and including the frontmost
  // rug, which is the place just in front of it. For rug 1, rug 2, lamp 5 and table 7 it is 2: the
  // new rug, first put at 8, ends at 5, the lamp at 7 and the table at 8. Without another rug it
  // is 0, the very back. BringTo needs the piece in decorItemList, hence the emplace_back before.
  if (isInFront && IsRug(item))
    BringTo(*item, static_cast<int>(others.rend() - std::find_if(others.rbegin(), others.rend(), &IsRug)));
  return item;
}

void FreeDecorSceneController::RemoveItem(FreeDecorItemsController& item) {
  // Deselecting comes first, so that the tools close while the piece still exists. Callers should
  // read what they need from the item before this call, as StashItem does with its uniqueId.
  if (selected == &item) DeselectItem();
  std::erase_if(decorItemList, [&](const auto& other) { return other == &item; });
  item.object->Destroy();
}

// What isn't shown, because its picture or its row is missing, keeps its place.
void FreeDecorSceneController::SaveDecor() {
  for (const FreeDecorItemsController* item : decorItemList) {
    FreeDecorSaveData* record = FreeDecorData::FindOwned(item->uniqueId);
    // A record may be gone while the object is still there; such a piece is skipped.
    if (!record || !item->IsShown()) continue;
    item->WriteTo(*record);
    record->freeDecorRoom = roomIdx;
    record->hasPlaced = true;
  }
  SaveManager::SaveGame();
}

// --- Areas

const Box* FreeDecorSceneController::FindArea(const std::string& name) const {
  const auto area = collidersDictionary.find(name);
  // Null for an unknown name. Otherwise it points into the map, so it isn't the caller's to free.
  return area == collidersDictionary.end() ? nullptr : &area->second;
}

void FreeDecorSceneController::ShowArea(const FreeDecorItemsController& item, bool shown) const {
  if (!item.decorData) return;
  // Switches the area's first child and leaves the area itself as it is. Names without an area are
  // passed over.
  for (const std::string& name : item.decorData->Colliders)
    if (const SceneObject* area = collidersContainer->Find(name)) area->Children().at(0)->SetActive(shown);
}

namespace {

// Goes through the screen to world units with the main camera, so the result fits the camera's
// present view. It should be asked for anew once the camera has changed.
Box InWorld(const SceneObject& shown) {
  const Box onScreen = Camera::OnScreen(shown);
  return {Camera::Main()->ToWorld(onScreen.min), Camera::Main()->ToWorld(onScreen.max)};
}

}  // namespace

std::vector<Box> FreeDecorSceneController::CornerButtons() const {
  return {InWorld(*backButton), InWorld(*confirmButton)};
}

Box FreeDecorSceneController::ToolRow() const { return InWorld(*toolRow); }

// --- The chosen piece

bool FreeDecorSceneController::CanEdit() const {
  // Before ShowRoom there is no home controller, and the answer is no.
  return decorSceneController && !decorSceneController->isVisitFreeDecor && !blockEditFreeDecor;
}

void FreeDecorSceneController::SelectDecorItem(FreeDecorItemsController* item) {
  if (selected == item) return;
  // Read before selected changes. Going from one piece to another leaves the tools open; they are
  // switched when the selection goes from none to one or back. ShowTools and UpdateSlider run
  // last, so they find the new selection in place.
  const bool wasOpen = selected;
  if (selected) selected->ShowSelected(false);
  selected = item;
  if (item) item->ShowSelected(true);
  if (wasOpen != (item != nullptr)) ShowTools(item != nullptr);
  UpdateSlider();
}

void FreeDecorSceneController::StashItem(FreeDecorItemsController& item) {
  // Cleared before SaveDecor, which marks the pieces in decorItemList as placed. Were the item
  // still in that list, the save would undo this line.
  if (FreeDecorSaveData* record = FreeDecorData::FindOwned(item.uniqueId)) record->hasPlaced = false;
  RemoveItem(item);
  SaveDecor();
}

void FreeDecorSceneController::SellItemDecor(const std::string& uniqueId, Callback<> onSold) {
  // The part of uniqueId before the first underscore is the id of the row: "12_5" leads to row
  // "12". Without a row there is no price, so no question is asked.
  const FreeDecorDataRow* row = FreeDecorData::Instance()->Find(Utilities::Split(uniqueId, "_")[0]);
  if (!row) return;
  const std::string amount = types::WriteNumber(row->SellPrice);
  const std::vector<RegularData> price = Utilities::ParseRegular(amount + " " + row->Currency);
  const std::string question = outside->translate("sell_decor_confirmation", "Are you sure to sell this item for {0}?");
  Windows().ShowInfo({.message = Utilities::Replace(question, "{0}", amount + " " + Utilities::GetIcon(row->Currency)),
                      .posButtonText = outside->translate("ok", "Ok"),
                      .negButtonText = outside->translate("cancel", "Cancel"),
                      .posAction = {this, [=, this] {
                                      // The answer comes after SellItemDecor has returned, so the
                                      // id and the price are captured as copies.
                                      Sell(uniqueId, price);
                                      onSold();
                                    }}});
}

void FreeDecorSceneController::Sell(const std::string& uniqueId, const std::vector<RegularData>& price) {
  const SaveManager::Together together;
  // The piece may have left the player's possession while the question was open. This check keeps
  // a second yes from paying twice.
  if (!FreeDecorData::FindOwned(uniqueId)) return;
  std::erase_if(OwnedFurniture(), [&](const FreeDecorSaveData& piece) { return piece.uniqueId == uniqueId; });
  // A piece sold from the inventory has no object in the room, and then there is nothing to
  // remove.
  if (FreeDecorItemsController* item = FindItem(uniqueId)) RemoveItem(*item);
  // A price of 0 is not paid out, but the sale still goes through.
  if (price[0].amount > 0) Utilities::AddRegular(price, true, {}, {.actionType = "sell_freedecor"});
  SaveDecor();
  WrapperClass::LogEvent("Sell Free Decor");
}

std::vector<FreeDecorItemsController*> FreeDecorSceneController::ItemsByLayer() const {
  std::vector<FreeDecorItemsController*> items(decorItemList.begin(), decorItemList.end());
  // Stable, so pieces that share a layer keep their order in decorItemList.
  std::ranges::stable_sort(items, {}, &FreeDecorItemsController::Layer);
  return items;
}

// The layers stay the same, and the pieces between move up.
void FreeDecorSceneController::BringTo(FreeDecorItemsController& item, int place) {
  // The piece must already be in decorItemList; otherwise items would end up longer than layers.
  std::vector<FreeDecorItemsController*> items = ItemsByLayer();
  std::vector<int> layers;
  for (const FreeDecorItemsController* each : items) layers.push_back(each->Layer());
  std::erase(items, &item);
  // The place counts among the others, because the piece was taken out first, and it is clamped to
  // their number. With A, B and C at 2, 4 and 9, bringing A to place 2 gives B 2, C 4 and A 9;
  // place 99 does the same.
  items.insert(items.begin() + std::clamp<std::ptrdiff_t>(place, 0, std::ssize(items)), &item);
  for (std::size_t i = 0; i < items.size(); ++i) items[i]->SetLayer(layers[i]);
}
