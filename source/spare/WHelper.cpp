/*
 * Shows an offer's picture and text, and ends in one of two actions. The watch button gives
 * OnBonusGranted to the ad wrapper; a grant runs the accepted action, a close without one the
 * declined.
 */
#include "spare/WHelper.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"

template struct Registered<WHelper>;

void WHelper::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("itemImage", itemImage)("descText", descText);
}

void WHelper::InitWithData(const std::any& given) {
  data = std::any_cast<const WHelperData&>(given);
  itemImage->sprite = Core::Instance()->PictureOf(data.spriteName);
  SetText(*descText, data.description);
}

void WHelper::OnButtonClick(std::string_view name) {
  if (name != "watch") return;
  WrapperClass::SetOnRewardGranted({this, &WHelper::OnBonusGranted});
  WrapperClass::ShowAd(AdsID::Helper);
}

void WHelper::OnBonusGranted() {
  // Emptied before CloseWindow, so that OnWindowClosed has no refusal to report after a grant.
  data.declinedAction = {};
  CloseWindow();
  data.acceptedAction();
}

void WHelper::OnWindowClosed() { data.declinedAction(); }
