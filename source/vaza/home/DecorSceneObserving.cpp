// The room alone, without anything before it, and photos of it.

#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "services/Screenshot.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorCollection.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/WScreenshotSaved.h"

// The flag has to be set before ObserveMode starts, because that routine leaves its wait as soon
// as it finds it false.
void DecorSceneController::Observe() {
  observing = true;
  decorShopManager->HideDecorSelection(false, false);
  decorShopManager->HideDecorBubbleAndLine(true);
  // ObserveMode starts from the callback, after the panels have gone, so the ones it brings in
  // aren't swept out with the rest.
  TweenOutAllPanel({this, [this] { StartRoutine(ObserveMode()); }});
}

// Until the player goes back, takes a photo or touches a piece of furniture.
Routine<> DecorSceneController::ObserveMode() {
  screenshotPanel->TweenIn();
  co_await While([this] { return bottomPanel->IsTweening(); });
  decorShopManager->backPanel->TweenIn();
  if (decorCollection->CanShow()) decorCollectionPanel->TweenIn();
  // TakeScreenshot ends this wait by clearing the flag. The routine then takes its own panel out,
  // which is why TakeScreenshot leaves that one alone.
  co_await While([this] { return observing; });
  screenshotPanel->TweenOut();
}

void DecorSceneController::TakeScreenshot() {
  // The first call clears the flag, so a second tap during the same photo does nothing.
  if (!observing) return;
  observing = false;
  decorShopManager->HideDecorBubbleAndLine(true);  // they come back when the screen changes its size
  decorShopManager->backPanel->TweenOut();
  if (decorCollectionPanel->IsIn()) decorCollectionPanel->TweenOut();
  StartRoutine(Photograph());
}

Routine<> DecorSceneController::Photograph() {
  playerNameText->SetText(Utilities::TryFixArabicText(SaveManager::playerData().publicData.playerName));
  screenshotOverlay->SetActive(true);
  co_await TweenAlpha(screenshotOverlay, 1, 0.3f);
  // Both panels began to leave when observing ended. Waiting for them keeps them out of the
  // backdrop and the photo.
  co_await While([this] { return screenshotPanel->IsTweening() || decorShopManager->backPanel->IsTweening(); });
  // Levels lie before the room alone, without its owner's name.
  screenshotOverlay->SetActive(false);
  // Two pictures are taken: this one with the overlay off, and the photo below with it on again.
  Core::Instance()->screenshot->CaptureBackdrop();
  screenshotOverlay->SetActive(true);
  // The flash is awaited to its end, since its white would otherwise lie over the photo.
  co_await Flash();
  Core::Instance()->screenshot->TakeScreenshot({this, &DecorSceneController::ShowPhoto});
}

Routine<> DecorSceneController::Flash() {
  SceneObject* flash = screenshotFlashEffect->object;
  flash->SetActive(true);
  // It starts fully transparent, so the tween below brightens it from nothing to 0.8 instead of
  // jumping from an old value.
  screenshotFlashEffect->color = {1, 1, 1, 0};
  AudioManager::PlayEffect("camera_shutter");
  co_await TweenAlpha(flash, 0.8f, 0.1f).Ease(Ease::OutExpo);
  co_await TweenAlpha(flash, 0, 0.2f);
  flash->SetActive(false);
}

// An empty file name means there is no photo to show. The overlay still fades and the panels still
// return, so the player isn't left in the bare room.
void DecorSceneController::ShowPhoto(std::string file) {
  // The overlay is switched off after its fade, not at once, or the fade would not be seen.
  TweenAlpha(screenshotOverlay, 0, 0.15f).OnDone(this, [this] { screenshotOverlay->SetActive(false); });
  TweenInAllUI();
  const Core& core = *Core::Instance();
  if (!file.empty())
    core.windowManager->ShowWindow("Decor/WScreenshotSaved",
                                   ScreenshotData{file, core.screenshot->GetLastScreenshotSprite(), {}});
}
