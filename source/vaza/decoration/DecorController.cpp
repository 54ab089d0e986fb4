/*
 * Builds the room of the home screen and changes its pieces. InitDecors makes one view per
 * category and keeps it in a map, through which looks, outlines and animations are reached; it
 * must run before calls that need a category to be there. The fire hangs below the fireplace's
 * view, so hiding that piece hides the fire too, and UpdateFireplaceLight brings it back.
 */
#include "vaza/decoration/DecorController.h"

#include <utility>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/SpriteRenderer.h"
#include "engine/Templates.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/AudioManager.h"
#include "vaza/decoration/DecorBoughtEffect.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorItemsController.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<DecorController>;

void DecorController::Describe(Fields& f) {
  f("sceneController", sceneController)("decorShopManager", decorShopManager);
}

void DecorController::OnCreate() {
  Dialogues().DialogueActionEvent.Add(this, &DecorController::OnDialogueActionTriggered);
}

void DecorController::InitDecors(DecorSceneController* newSceneController) {
  sceneController = newSceneController;
  decorShopManager = sceneController->decorShopManager;
  const int room = CurrentRoom();
  for (int category = 0; category < DecorData::Instance().CategoryCount(room); ++category) {
    const DecorDataRow* row = DecorData::Instance().First(room, category);
    // The count is the last index plus one, so an index in between may have no row. Such a
    // category gets no view, and lookups in the map must allow for that.
    if (!row) continue;
    auto* view = SceneObject::Make(row->Prefix(), object)->Add<DecorItemsController>();
    categoryIdxSpriteRenderersMap[category] = view;
  }
  UpdateView();
}

void DecorController::UpdateView() {
  for (const auto& [category, view] : categoryIdxSpriteRenderersMap) {
    view->SetData(category, FurnitureRules().GetVariantInUse(category));
    view->UpdateView();
    view->object->SetActive(true);
  }
  // Comes after the views are drawn, because the fire takes its sorting order from the fireplace's
  // first picture. The second call is needed for a fire that already exists:
  // LightUpChristmasFireplace leaves that one alone.
  LightUpChristmasFireplace(true);
  UpdateFireplaceLight();
}

void DecorController::ChangeDecorsToDefault() {
  const int room = CurrentRoom();
  for (const auto& [category, view] : categoryIdxSpriteRenderersMap) {
    const bool hasDefault = FurnitureRules().IsDecorHasDefault(room, category);
    view->object->SetActive(hasDefault);
    // Pieces without a first look stay switched off as a whole until UpdateView turns them on
    // again.
    if (!hasDefault) continue;
    view->SetData(category, 0);
    view->UpdateView();
  }
}

DecorController* DecorController::Clone() {
  auto* copy = object->Copy(object->Parent())->Get<DecorController>();
  // Describe does not name the map, so the copy's map is filled from its own views, each under the
  // category it carries. Changes to the copy then leave the original's pieces alone.
  for (auto* view : copy->object->GetAllBelow<DecorItemsController>(true))
    copy->categoryIdxSpriteRenderersMap[view->category] = view;
  return copy;
}

// --- One piece

void DecorController::ChangeDecor(int category, int variant, bool withAnim) {
  const auto view = categoryIdxSpriteRenderersMap.find(category);
  if (view == categoryIdxSpriteRenderersMap.end()) return;
  // Clears outlines and the pictures of the former look at once; UpdateView then turns on just
  // what the new look needs. The fire goes out with them, hence the call after it.
  HideDecor(category);
  view->second->SetData(category, variant);
  view->second->UpdateView();
  UpdateFireplaceLight();
  if (!withAnim) return;
  AudioManager::PlayEffect("choose_decor");
  const DecorDataRow* row = DecorData::Instance().First(CurrentRoom(), category);
  if (row && row->ScaleAnimation) view->second->TweenScaleAnimation();
}

void DecorController::HideDecor(int category) {
  const auto view = categoryIdxSpriteRenderersMap.find(category);
  if (view != categoryIdxSpriteRenderersMap.end()) view->second->HideDecors();
}

// The category must have a view. Walls and floors sparkle at once; other pieces drop first, and
// sound and sparkles wait until they land.
void DecorController::AnimateBoughtDecor(int category) {
  DecorItemsController& view = *categoryIdxSpriteRenderersMap.at(category);
  // Read before the fall begins, since the animation moves the picture that this position comes
  // from.
  const Vector2 place = view.GetSpritePosition();
  if (view.IsWallOrFloor()) {
    AudioManager::PlayEffect("show_furniture");
    return DecorBoughtEffect::Show(place);
  }
  view.TweenFadeAnimation();
  After(&view, DecorItemsController::timeToLand, [place, feet = view.Feet()] {
    constexpr float edgeOfFloor = -1.2f;
    AudioManager::PlayEffect("show_furniture");
    DecorBoughtEffect::Show(place);
    // A piece whose feet are at -1.5 stands on the floor and stirs dust; one that ends at -0.5
    // hangs higher and does not.
    if (feet.y < edgeOfFloor) DecorBoughtEffect::StirDust(feet);
  });
}

Vector2 DecorController::GetSpritePosition(int category) const {
  return categoryIdxSpriteRenderersMap.at(category)->GetSpritePosition();
}

void DecorController::OnDecorItemTouch(int category) {
  // The flag is cleared before the shop hears of the tap, and its old value kept: if the tap ended
  // observing but opened no panel, the selection is hidden here.
  const bool wasObserving = std::exchange(sceneController->observing, false);
  decorShopManager->OnDecorShopItemClick(category);
  if (wasObserving && !decorShopManager->decorShopPanel->IsActive()) decorShopManager->HideDecorSelection(true, true);
}

// --- Outlines

void DecorController::ShowAllGlowingDecorLines() {
  if (sceneController && sceneController->isVisitFreeDecor) return;
  for (const auto& [category, view] : categoryIdxSpriteRenderersMap) view->ShowLine();
}

void DecorController::HideAllGlowingDecorLines() {
  for (const auto& [category, view] : categoryIdxSpriteRenderersMap) view->HideLine();
}

// --- The fire

namespace {

// Matches "Fireplace" in exactly this letter case and takes the first such row. It is looked up
// for each use, as a reload of the tables would leave a kept pointer dangling.
const DecorDataRow* Fireplace() {
  for (const DecorDataRow& row : DecorData::Instance().Rows(CurrentRoom()))
    if (row.Category.find("Fireplace") != std::string::npos) return &row;
  return nullptr;
}

}  // namespace

void DecorController::OnDialogueActionTriggered(std::string action) {
  if (action == "light_up_fireplace") LightUpChristmasFireplace(false);
}

void DecorController::LightUpChristmasFireplace(bool checkRequirement) {
  // A fire that exists ends the call here, so there is never a second one. The story passes false
  // and can light the fire before the fireplace is bought.
  const DecorDataRow* row = fireAnim ? nullptr : Fireplace();
  if (!row) return;
  if (checkRequirement && FurnitureRules().GetBoughtDecorCount(CurrentRoom(), row->CategoryIdx) < 1) return;
  fireAnim = Templates::Make("DecorScene/FireplaceLight", categoryIdxSpriteRenderersMap.at(row->CategoryIdx)->object);
  UpdateFireplaceLight();
}

void DecorController::PutOutFire() {
  if (fireAnim) fireAnim->SetActive(false);
}

// Looks are tried on by hiding the piece with all that hangs on it.
void DecorController::UpdateFireplaceLight() {
  const DecorDataRow* row = fireAnim ? Fireplace() : nullptr;
  if (!row || row->Position.empty()) return;
  // Only x follows the furniture: a first place of "3,1" puts the fire at 3, -2.
  fireAnim->SetPosition({Utilities::ToVector2(row->Position.front()).x, -2});
  fireAnim->FindBelow("Fire")->Get<SpriteRenderer>()->sortingOrder =
      categoryIdxSpriteRenderersMap.at(row->CategoryIdx)->OrderWithin();
  fireAnim->SetActive(true);
}
