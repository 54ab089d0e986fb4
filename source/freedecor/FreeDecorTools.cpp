// The tools for the chosen piece, and the offers of single pieces.

#include <algorithm>

#include "economy/currencies/GemsManager.h"
#include "engine/Image.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorItemsController.h"
#include "freedecor/FreeDecorPrices.h"
#include "freedecor/FreeDecorSceneController.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

void FreeDecorSceneController::OnFirstFrame() { slider->changed.Add(this, &FreeDecorSceneController::OnValueChange); }

// The first two names work with no piece chosen, and the furniture button on the home screen
// relies on this when it passes "shop_inventory". The names below the check on selected all act on
// the chosen piece, so a new tool for a piece belongs there.
void FreeDecorSceneController::OnButtonClick(std::string_view name) {
  WindowManager& windows = Windows();
  if (name == "help") return void(windows.ShowWindow("Decor/WFreeDecorHelp"));
  if (name == "shop_inventory") {
    windows.ShowWindow("Decor/WFreeDecorShop/WFreeDecorShop");
    return WrapperClass::LogEvent("Open Catalogue");
  }
  if (!selected) return;
  if (name == "store_item") return StashItem(*selected);
  if (name == "sell_item") return SellItemDecor(selected->uniqueId);
  if (name == "flip") return selected->FlipHorizontal();
  if (name == "scale") return Toggle(SliderState::Scale);
  if (name == "bring_to") return Toggle(SliderState::Bring_To);
  if (name == "slider_min") return Step(-1);
  if (name == "slider_plus") return Step(1);
  if (name == "back_customize_decor") return OnBackClick();
  if (name != "confirm_customize_decor") return;
  SaveDecor();
  DeselectItem();
}

// To go back is to give up what was moved.
void FreeDecorSceneController::OnFrame() {
  // The order matters: Escape is claimed only while a piece is chosen, so at other times it is
  // left to whoever asks for it next.
  if (selected && Windows().ClaimEscape()) OnBackClick();
}

// --- Panels

// They take the place of the home's.
void FreeDecorSceneController::ShowTools(bool shown) {
  if (!shown) {
    // The tools start closed for the next piece, since Toggle compares with this state. Only the
    // state changes here; UpdateSlider is what moves the slider itself.
    sliderState = SliderState::None;
    freeDecorPanel->TweenOut();
    freeDecorTopPanel->TweenOut();
    return decorSceneController->TweenInAllPanel();
  }
  decorSceneController->observing = false;
  decorSceneController->TweenOutAllUI();
  freeDecorPanel->TweenIn();
  freeDecorTopPanel->TweenIn();
  totalDecor->SetText(
      Utilities::WithValue(outside->translate("total", "Total"),
                           std::to_string(decorItemList.size()) + "/" + std::to_string(MAX_FREE_DECOR_ITEM)));
}

void FreeDecorSceneController::OnBackClick() {
  // Nothing is given up yet. Discard runs only from the positive button, so Cancel leaves the
  // piece chosen and where it was moved to.
  Windows().ShowInfo(
      {.message = outside->translate("cancel_freedecor_confirmation",
                                     "Are you sure to leave without saving? Any changes will be discarded"),
       .posButtonText = outside->translate("ok", "Ok"),
       .negButtonText = outside->translate("cancel", "Cancel"),
       .posAction = {this, &FreeDecorSceneController::Discard}});
}

// Pieces that came since the last save wait in the inventory again.
void FreeDecorSceneController::Discard() {
  // The loop runs over a copy, because RemoveItem may change decorItemList while its pieces are
  // still being visited.
  for (const Ref<FreeDecorItemsController>& item : std::vector(decorItemList)) {
    const FreeDecorSaveData* record = FreeDecorData::FindOwned(item->uniqueId);
    // The saved record decides. A piece saved as standing in this room goes back to its saved
    // state; one that was in the inventory, or in another room, is only taken out here. For
    // example, a piece recorded in room 2 and tried out in room 0 disappears from room 0, and its
    // record still says room 2.
    record && record->hasPlaced && record->freeDecorRoom == roomIdx ? item->UpdateFromPlayerData() : RemoveItem(*item);
  }
  DeselectItem();
}

// --- The slider, for the size or for the layer

void FreeDecorSceneController::Toggle(SliderState state) {
  // A second tap on the same tool closes the slider, while a tap on the other tool switches over
  // without closing it first.
  sliderState = sliderState == state ? SliderState::None : state;
  UpdateSlider();
}

// Brings the slider, its labels and the two buttons in line with selected and sliderState. It has
// to run after either of them changes, as neither does so by itself.
void FreeDecorSceneController::UpdateSlider() {
  constexpr float shownAt = 278, hiddenAt = -300, seconds = 0.3f;
  const bool isShown = selected && sliderState != SliderState::None;
  const bool isLayer = sliderState == SliderState::Bring_To;
  // A slide that is still under way is stopped first, or two tweens would pull the slider to
  // different heights.
  Tweens::Kill(sliderPlace);
  TweenAnchoredY(sliderPlace, isShown ? shownAt : hiddenAt, seconds).Ease(Ease::OutQuad);
  const auto light = [](const SceneObject& button, bool isOn) {
    button.Find("Face")->Get<Image>()->sprite = Core::Instance()->WindowSprite(isOn ? "yellow_button" : "blue_button");
  };
  light(*scaleButton, isShown && !isLayer);
  light(*bringToButton, isShown && isLayer);
  // When it closes, labels, range and value stay as they were, so nothing jumps while the slider
  // moves out of sight.
  if (!isShown) return;

  const auto label = [](Text& text, const char* key) {
    text.SetText(Utilities::ToSentenceCase(outside->translate(key, key)));
  };
  label(*minText, isLayer ? "back" : "small");
  label(*plusText, isLayer ? "front" : "big");
  sliderTail->SetPosition({(isLayer ? bringToButton : scaleButton)->Position().x, sliderTail->Position().y});
  const std::vector<FreeDecorItemsController*> items = ItemsByLayer();
  // Setting the value reports a change just as a finger does. Without this flag OnValueChange
  // would take it for a wish of the player and scale or reorder the piece.
  isUpdatingSlider = true;
  slider->wholeNumbers = isLayer;
  // For layers the value is the index in ItemsByLayer. With five pieces the range is 0 to 4, and
  // the piece third in that list stands at 2. For the size the value is the scale itself.
  slider->low = isLayer ? 0 : FreeDecorItemsController::MIN_SCALE;
  slider->high = isLayer ? static_cast<float>(items.size() - 1) : FreeDecorItemsController::MAX_SCALE;
  slider->SetValue(isLayer ? static_cast<float>(std::ranges::find(items, selected.Get()) - items.begin())
                           : selected->Scale());
  isUpdatingSlider = false;
}

void FreeDecorSceneController::OnValueChange(float value) {
  if (isUpdatingSlider || !selected || sliderState == SliderState::None) return;
  // The value counts places in the layer order here, so it is turned into a whole index.
  if (sliderState == SliderState::Bring_To) return BringTo(*selected, static_cast<int>(value));
  selected->SetScale(value);
  // Another size moves the edges of the piece though its centre stays, so its place has to be
  // checked again.
  selected->ConstrainColliders();
}

// Layers and sizes go opposite ways. A layer step moves the slider, and OnValueChange then calls
// BringTo; a size step changes the piece first, and UpdateSlider lets the slider follow.
// OnButtonClick has already made sure that a piece is chosen.
void FreeDecorSceneController::Step(int direction) {
  if (sliderState == SliderState::Bring_To) return slider->SetValue(slider->Value() + static_cast<float>(direction));
  if (sliderState != SliderState::Scale) return;
  direction > 0 ? selected->SetScaleUp() : selected->SetScaleDown();
  selected->ConstrainColliders();
  UpdateSlider();
}

// --- Offers

namespace {

// The dearer, the likelier.
const FreeDecorDataRow* ChooseOffer() {
  const int gems = static_cast<int>(Gems().GetValue());
  std::vector<const FreeDecorDataRow*> offers;
  // Offered is only what belongs to the "Shop" class, costs no more than the gems at hand and has
  // its requirements met.
  for (const auto& [id, row] : FreeDecorData::Instance()->verifiedData)
    if (row.Class == "Shop" && row.BuyPrice <= static_cast<float>(gems) &&
        Utilities::CheckRequirements(1, row.Requirements))
      offers.push_back(&row);
  if (offers.empty()) return nullptr;
  // The chance follows the rank and not the price. Offers at 10, 20 and 40 gems get the chances 1,
  // 2 and 3, so the dearest counts three times as much as the cheapest.
  std::ranges::stable_sort(offers, {}, &FreeDecorDataRow::BuyPrice);
  std::vector<float> chances;
  for (std::size_t i = 0; i < offers.size(); ++i) chances.push_back(static_cast<float>(i + 1));
  return Utilities::GetRandomElementWithChancesFromList(offers, chances);
}

}  // namespace

void FreeDecorSceneController::TryShowFreeDecorPromoWindow() {
  if (!canShowFreeDecorPromo || !WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::FreeDecorPromo)) return;
  // The saved time must have passed; until then nothing is started and canShowFreeDecorPromo stays
  // as it is.
  if (SaveManager::privateData().timeToShowFreeDecorPromo >= outside->now()) return;
  StartRoutine(ShowPromo());
}

Routine<> FreeDecorSceneController::ShowPromo() {
  // The offer points into the catalogue's own rows and is used again after the waits below, so
  // those rows must stay in place meanwhile.
  const FreeDecorDataRow* offer = FreeDecorPrices::HasRoom() ? ChooseOffer() : nullptr;
  if (!offer) co_return;
  // Lowered before the first wait, so that another call during the wait can't start a second
  // promo. Without an offer it stays up, and a later call may try again.
  canShowFreeDecorPromo = false;
  co_await Seconds(1);
  // The window waits until no piece is chosen, the panel stands still and no other window is open,
  // so it doesn't interrupt the player's work.
  co_await While([this] { return selected || freeDecorPanel->IsTweening() || Windows().CurrentActiveWindow(); });
  Windows().ShowWindow("Decor/WFreeDecorShop/WFreeDecorPromo", *offer);
}
