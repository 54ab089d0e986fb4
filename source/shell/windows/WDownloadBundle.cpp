#include "shell/windows/WDownloadBundle.h"

#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/DataBundles.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Patience.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WDownloadBundle>;

namespace {
constexpr double longestSeconds = 90;
}

void WDownloadBundle::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("descTMP", descTMP)("downloadingTMP", downloadingTMP)("downloadBar", downloadBar);
  f("downloadButton", downloadButton);
}

void WDownloadBundle::OnCreate() {
  downloadingTMP->object->SetActive(false);
  downloadBar->object->SetActive(false);
  SetText(*descTMP,
          outside->translate("download_additional_data", "We will need to download some additional content."));
}

void WDownloadBundle::InitWithData(const std::any& data) {
  const auto* action = std::any_cast<Callback<>>(&data);
  if (!action) return;
  onCompleteAction = *action;
  SetText(*descTMP,
          outside->translate("download_new_rooms",
                             "New rooms have arrived!\nThe game restarts for a moment, and all you have stays."));
}

void WDownloadBundle::OnButtonClick(std::string_view name) {
  if (name != "download" || !downloadButton->object->IsActive()) return;
  WrapperClass::LogEvent("Start Download Extension");
  StartRoutine(Download());
}

void WDownloadBundle::ShowProgress(int percent) {
  SetText(*downloadingTMP, outside->translate("fetching_content", "Please wait while we fetch new content for you.") +
                               "\n" +
                               Utilities::InReadingOrder({outside->translate("downloading", "Downloading"), " ",
                                                          std::to_string(percent) + "%"}));
  downloadBar->SetValue(static_cast<float>(percent) / 100);
}

Routine<> WDownloadBundle::Download() {
  downloadButton->object->SetActive(false);
  descTMP->object->SetActive(false);
  downloadingTMP->object->SetActive(true);
  downloadBar->object->SetActive(true);
  ShowProgress(0);
  // The pictures that follow are the other half.
  const Reply<bool> isWhole =
      DataBundles::Update({this, [this](int packages, int count) { ShowProgress(packages * 50 / count); }});
  if (!co_await CameWithin(longestSeconds, isWhole) || !*isWhole) co_return Finish(false);
  ShowProgress(100);
  co_await Seconds(0.5f);
  Finish(true);
}

// Whoever waits for the content goes on in both cases, with what there is. The message comes first: else home would
// light up between the two windows.
void WDownloadBundle::Finish(bool isGood) {
  WrapperClass::LogEvent(isGood ? "Complete Download Extension" : "Timeout Download Extension");
  const std::string done = Utilities::Replace(outside->translate("room_download_complete", "{0} Download Completed!"),
                                              "{0}", outside->translate("additional_data", "Additional Data"));
  Windows().ShowInfo({.message = isGood ? done : outside->translate("download_error", "Download Error")},
                     onCompleteAction);
  CloseWindow();
}

// Once a run, for those who have played a little.
static void OfferMoreRooms() {
  constexpr int levelToOffer = 5;
  bool& wasOffered = AssetBundleManager::Instance()->checkAdditionalDataInInit;
  if (wasOffered || !*BackendManager::IsOnline || !*BackendManager::IsInitialized ||
      SaveManager::publicData().currentLevelPlayed < levelToOffer)
    return;
  wasOffered = true;
  HomePopUp::Open("Decor/WDownloadBundle",
                  Callback<>([] { Core::Instance()->LoadScene(SceneID::TitleScene, {.withLoadingScreen = false}); }));
}
static const HomePopUp popUp("more rooms", &OfferMoreRooms);
