/*
 * Lays a picture of another player's room over the home and takes it away again. Show uses the
 * picture it is given or downloads one behind a loading window, and both ways end in Open. Open
 * tells the home that a visit is on, hides its controls and fades the view in; Escape or a button
 * leads to Leave, which undoes this. Open and Leave share isLeaving, which lets each visit be left
 * once.
 */
#include "freedecor/FreeDecorVisit.h"

#include "backend/http/WebRequestManager.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/Texture.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "freedecor/RoomPhoto.h"
#include "freedecor/contest/StarRating.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/widgets/PlayerView.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<FreeDecorVisit>;

void FreeDecorVisit::Describe(Fields& f) {
  f("visitDecorSprite", visitDecorSprite)("player", player)("stars", stars)("panels", panels);
  f.Operation<&FreeDecorVisit::OnButtonClick>("OnButtonClick", this);
}

void FreeDecorVisit::Show(const Host& host, std::shared_ptr<const Texture> picture) {
  if (picture) return Open(host, std::move(picture));
  WindowManager& windows = Windows();
  const Ref<WLoading> loading = windows.ShowLoading(outside->translate("loading_txt", "LOADING..."));
  WebRequestManager::GetVisitFreeDecorImage(
      host.userId,
      {this, [=, this](std::optional<WebRequestError> error, std::shared_ptr<Texture> found) {
         // The answer comes later, when the loading window may already be gone, so the reference
         // is checked first.
         if (loading) loading->CloseWindow();
         if (error)
           return void(Windows().ShowInfo(
               {.title = outside->translate("dependency_failed", "Connection Fail"),
                .message = outside->translate("dependency_failed_info", "Failed connecting to our server")}));
         Open(host, found);
       }});
}

// The room comes closer, as if one went in.
void FreeDecorVisit::Open(const Host& host, std::shared_ptr<const Texture> picture) {
  // The view has to sit somewhere below the home's controller in the scene, as the result is used
  // without a check.
  DecorSceneController& home = *object->GetAbove<DecorSceneController>();
  home.isVisitFreeDecor = true;
  home.TweenOutAllUI();
  // The last visit left this set, and Leave would do nothing while it is.
  isLeaving = false;
  visitDecorSprite->Show(std::move(picture));
  player->Show(host.playerName, host.profileFaceName, host.socialId);
  // A rate of 0 still shows the row of stars, empty; only a negative one hides it.
  stars->object->Parent()->SetActive(host.starRate >= 0);
  stars->Show(0);
  if (host.starRate >= 0) stars->CountUp(host.starRate);
  constexpr float seconds = 0.5f;
  object->SetActive(true);
  object->Get<CanvasGroup>()->alpha = 0;
  SceneObject* place = visitDecorSprite->object->Parent();
  place->SetLocalScale(0.8f);
  TweenAlpha(object, 1, seconds).RealTime();
  TweenScale(place, 1, seconds).Ease(Ease::OutSine).RealTime();
  WrapperClass::LogEvent("Visit Zuroz Aviv");
}

void FreeDecorVisit::OnFrame() {
  // While input is blocked, Escape isn't even claimed.
  if (!Core::Instance()->BlockInput() && Input::ClaimEscape()) Leave();
}

void FreeDecorVisit::OnButtonClick(std::string_view) { Leave(); }

void FreeDecorVisit::Leave() {
  // A second tap during the fade ends here, so the home's controls are brought back only once.
  if (std::exchange(isLeaving, true)) return;
  // The picture is let go only after the fade, or the room would vanish at once. The home's
  // controls don't wait for that and return while it fades.
  TweenAlpha(object, 0, 0.4f).RealTime().OnDone(this, [this] {
    object->SetActive(false);
    visitDecorSprite->Show(nullptr);
  });
  DecorSceneController& home = *object->GetAbove<DecorSceneController>();
  home.isVisitFreeDecor = false;
  home.TweenInAllUI();
}
