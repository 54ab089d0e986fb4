// How furniture is bought in the shop, and comes into the room.

#include <algorithm>

#include "economy/currencies/GemsManager.h"
#include "engine/Image.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorItemsController.h"
#include "freedecor/FreeDecorPrices.h"
#include "freedecor/WFreeDecorShop.h"
#include "services/WrapperClass.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

// --- Buying

void WFreeDecorShop::AskToBuy(const FreeDecorDataRow& row) {
  // This is about room in the inventory. Whether the room itself can take another piece is looked
  // at later, in Buy.
  if (!FreeDecorPrices::HasRoom()) return TellFull();
  const FreeDecorPrices::Price price = FreeDecorPrices::PriceOf(row);
  if (!price.CanPay()) return;
  // An amount of 0 marks a present, which gets its own question and a button to collect instead of
  // one to buy.
  const std::string question = price.amount > 0
                                   ? outside->translate("buy_decor_confirmation", "Buy this item for {0}?")
                                   : outside->translate("take_decor_confirmation", "This one is a present for you!");
  const SceneObject* window = Windows().ShowWindow(
      "AllScene/WBuyFreeDecorConfirmation",
      WInfoData{.title = row.ShownName(),
                .message = Utilities::Replace(question, "{0}", price.Text()),
                .posButtonText =
                    price.amount > 0 ? outside->translate("buy", "Buy") : outside->translate("collect", "Collect"),
                .negButtonText = outside->translate("cancel", "Cancel"),
                .posAction = {this,
                              [this, row] {
                                // The picture is fetched before anything is paid, so a failed
                                // download costs nothing. The row is copied into these callbacks,
                                // because they run after this method has returned and its
                                // reference may no longer hold.
                                FreeDecorData::Instance()->DownloadFreeDecorImage(
                                    row.CategoryIdx, row.VariantIdx, {this, [this, row] { Buy(row); }},
                                    {this, [] { Windows().ShowNoData(); }});
                              }},
                .closeableByPressingBack = false});
  window->Find("Picture")->Get<Image>()->sprite = FreeDecorData::Instance()->Picture(row.Id() + "_preview");
}

// The piece, its place and its price are saved as one, so that none can be lost alone.
void WFreeDecorShop::Buy(const FreeDecorDataRow& row) {
  // The price is worked out anew, since gems and presents may have changed while the question was
  // open and the picture was loading.
  const FreeDecorPrices::Price price = FreeDecorPrices::PriceOf(row);
  if (!price.CanPay()) return;
  const SaveManager::Together together;
  if (price.amount > 0) Utilities::SubtractRegular(price.AsRegular(), "buy_free_decor");
  // One entry for each category, with its index as the key: a present from category 3 sets "3".
  if (FreeDecorPrices::IsFree(row))
    SaveManager::privateData().hasBoughtFreeDecorFreeItem[std::to_string(row.CategoryIdx)] = true;
  const std::string piece = FreeDecorData::CreateNewDecor(row);
  // A full room doesn't stop the purchase. The piece is created and saved all the same, but it
  // isn't put in the room, and the player is told so below.
  const bool hasRoom = std::ssize(Editor().decorItemList) < FreeDecorSceneController::MAX_FREE_DECOR_ITEM;
  if (hasRoom) PutInRoom(piece);
  Editor().SaveDecor();
  WrapperClass::LogEvent("Buy Free Decor");
  CloseWindow();
  if (!hasRoom)
    Windows().ShowInfo(
        {.title = outside->translate("freedecor_full_title", "Well furnished!"),
         .message = outside->translate("freedecor_full_info",
                                       "So much stands here already!\nThe new piece waits in your inventory.")});
  // The exchange sets the flag and returns its old value, so the help opens after the first
  // purchase and not after later ones.
  if (std::exchange(SaveManager::privateData().hasBoughtFreeDecorFirstItem, true)) return;
  Windows().ShowWindow("Decor/WFreeDecorHelp");
}

// --- Placing

void WFreeDecorShop::AskToPlace(const FreeDecorSaveData& piece) {
  // A piece from the inventory is placed without a question; only one that already stands
  // somewhere needs consent.
  if (!piece.hasPlaced) return Place(piece.uniqueId);
  Windows().ShowInfo({.message = outside->translate("furniture_place_warning",
                                                    "This furniture is currently placed in another room. Are you sure "
                                                    "you want to place this furniture?"),
                      .posButtonText = outside->translate("place", "Place"),
                      .negButtonText = outside->translate("cancel", "Cancel"),
                      .posAction = {this, [this, id = piece.uniqueId] { Place(id); }}});
}

// It leaves the other room once this one is saved.
void WFreeDecorShop::Place(const std::string& uniqueId) {
  // The id is taken apart in two steps: "3-12_7" gives "3-12", and that gives category 3 and
  // variant 12. An id without the "-" makes at(1) throw.
  const std::vector<std::string> numbers = Utilities::Split(Utilities::Split(uniqueId, "_")[0], "-");
  FreeDecorData::Instance()->DownloadFreeDecorImage(
      Utilities::ParseNumber(numbers.at(0)), Utilities::ParseNumber(numbers.at(1)),
      {this,
       [=, this] {
         // The piece comes into the room only once its picture is there. If the download fails,
         // the shop stays open and the room unchanged.
         PutInRoom(uniqueId);
         CloseWindow();
       }},
      {this, [] { Windows().ShowInfo({.message = outside->translate("download_error", "Download Error")}); }});
}

void WFreeDecorShop::PutInRoom(const std::string& uniqueId) {
  FreeDecorItemsController* item = Editor().PlaceDecor(uniqueId);
  // Choosing the piece is handed on as a callback to ConstrainColliders instead of being called
  // right here.
  item->ConstrainColliders({item, &FreeDecorItemsController::SelectItem});
}

// --- Room for more

void WFreeDecorShop::TellFull() {
  // No next step means that the inventory can't grow any more, which calls for another text.
  const char* text = FreeDecorPrices::NextStep() ? "inventory_full_desc" : "inventory_full_for_good";
  Windows().ShowInfo({.title = outside->translate("inventory_full", "Inventory Full"),
                      .message = outside->translate(text, "Your inventory is full!"),
                      .posButtonText = outside->translate("manage", "Manage"),
                      .posAction = {this, [this] {
                                      // Category and filter are cleared before the tab opens, or
                                      // an earlier choice could hide pieces that the player wants
                                      // to manage.
                                      Choice() = {.category = "all"};
                                      SelectTab(ShopTab::Inventory);
                                    }}});
}

void WFreeDecorShop::ExpandSlot() {
  const FreeDecorPrices::Step* step = FreeDecorPrices::NextStep();
  if (!step) return;
  const std::string question =
      outside->translate("expand_inventory_confirmation", "Do you want to expand your inventory to {0} slot?");
  const auto expand = [this, step] {
    const SaveManager::Together together;
    // The answer may come late or twice, so the step must still be the next one. This is checked
    // before the gems are taken, so an outdated question costs nothing, and too few gems leave the
    // capacity as it was.
    if (FreeDecorPrices::NextStep() != step ||
        !Gems().TrySubtract(step->gems, GemSpending::ExpandFreeDecor, true, "expand_free_decor"))
      return;
    // The capacity is the new total and not an addition: a step with capacity 40 makes it 40,
    // whatever it was before.
    SaveManager::privateData().totalAvailableFreeDecorInventory = step->capacity;
    SaveManager::SaveGame();
    WrapperClass::LogEvent("Expand Free Decor");
    ListAnew();
  };
  Windows().ShowInfo({.message = Utilities::Replace(question, "{0}", std::to_string(step->capacity)),
                      .posButtonText = std::to_string(step->gems) + " " + Utilities::GetIcon("gem"),
                      .negButtonText = outside->translate("cancel", "Cancel"),
                      .posAction = {this, expand}});
}
