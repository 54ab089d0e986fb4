/*
 * Clears the screen for a look at the room, and turns that look into a photo. Show sends out the
 * home's panels and then starts Observe, which lasts as long as the home's `observing` is set.
 * TakePhoto clears it and starts Photograph, which fades in the frame, flashes and takes the
 * picture. ShowPhoto then brings the home's buttons back.
 */
#include "vaza/home/RoomAlone.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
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

template struct Registered<RoomAlone>;

void RoomAlone::Describe(Fields& f) { f("panel", panel)("frame", frame)("owner", owner)("flash", flash); }

DecorSceneController& RoomAlone::Home() const { return *object->Get<DecorSceneController>(); }

void RoomAlone::Show() {
  // Set before the panels leave, because Observe ends as soon as it finds this false.
  Home().observing = true;
  Home().decorShopManager->HideDecorSelection(false, false);
  Home().decorShopManager->HideDecorBubbleAndLine(true);
  Home().TweenOutAllPanel({this, [this] { StartRoutine(Observe()); }});
}

// Until the player goes back, takes a photo or touches a piece of furniture.
Routine<> RoomAlone::Observe() {
  const Ref home = &Home();
  panel->TweenIn();
  co_await While([home] { return home->bottomPanel->IsTweening(); });
  home->decorShopManager->backPanel->TweenIn();
  if (home->decorCollection->CanShow()) home->decorCollectionPanel->TweenIn();
  co_await While([home] { return home->observing; });
  panel->TweenOut();
}

void RoomAlone::TakePhoto() {
  // A second tap finds `observing` already cleared and takes no second photo.
  if (!Home().observing) return;
  Home().observing = false;
  Home().decorShopManager->HideDecorBubbleAndLine(true);  // they come back when the screen changes its size
  Home().decorShopManager->backPanel->TweenOut();
  if (Home().decorCollectionPanel->IsIn()) Home().decorCollectionPanel->TweenOut();
  StartRoutine(Photograph());
}

Routine<> RoomAlone::Photograph() {
  owner->SetText(Utilities::TryFixArabicText(SaveManager::publicData().playerName));
  frame->SetActive(true);
  co_await TweenAlpha(frame, 1, 0.3f);
  // Observe sends `panel` out once it notices that `observing` is over, which happens during the
  // fade above. Both panels have to be gone, or they would be in the picture.
  co_await While([this] { return panel->IsTweening() || Home().decorShopManager->backPanel->IsTweening(); });
  // Levels lie before the room alone, without its owner's name.
  frame->SetActive(false);
  Core::Instance()->screenshot->CaptureBackdrop();
  frame->SetActive(true);
  // The flash has switched itself off by the time this returns, so the picture is taken without
  // it.
  co_await Flash();
  Core::Instance()->screenshot->TakeScreenshot({this, &RoomAlone::ShowPhoto});
}

Routine<> RoomAlone::Flash() {
  flash->object->SetActive(true);
  flash->color = {1, 1, 1, 0};
  AudioManager::PlayEffect("camera_shutter");
  co_await TweenAlpha(flash->object, 0.8f, 0.1f).Ease(Ease::OutExpo);
  co_await TweenAlpha(flash->object, 0, 0.2f);
  flash->object->SetActive(false);
}

// Gets the path of the picture, or an empty one if there is none. The frame and the buttons are
// put right in both cases; only the window depends on it.
void RoomAlone::ShowPhoto(std::string file) {
  TweenAlpha(frame, 0, 0.15f).OnDone(this, [this] { frame->SetActive(false); });
  Home().TweenInAllUI();
  const Core& core = *Core::Instance();
  if (!file.empty())
    Windows().ShowWindow("Decor/WScreenshotSaved",
                         ScreenshotData{file, core.screenshot->GetLastScreenshotSprite(), {}});
}
