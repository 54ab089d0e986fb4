// What the first scene hears from the cloud: variants of the game, a newer version, new content.

#include "backend/auth/BackendAuthManager.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/DataBundles.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/ABTestManager.h"
#include "backend/config/RemoteConfigManager.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/Patience.h"
#include "engine/Text.h"
#include "events/announcements/AnnouncementManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Settings.h"
#include "shell/language/RightToLeft.h"
#include "shell/title/InitSceneController.h"
#include "shell/windows/WAccountWarning.h"
#include "shell/windows/WUpdateApp.h"
#include "shell/windows/WindowManager.h"

namespace {

bool HasCloud() {
  return *BackendManager::IsInitialized && Settings::Get().targetPlatform == TargetPlatform::GooglePlay;
}

}  // namespace

Routine<> InitSceneController::AskCloud() {
  if (!HasCloud()) co_return;
  RemoteConfigManager& remote = *BackendManager::Instance()->rcManager;
  const Reply<bool> isNew;
  remote.FetchData(isNew.To(this));
  // Who has no account yet shall play soon, whatever the network does.
  const double start = Clock::RealTime();
  co_await CameWithin(2, [] { return *BackendManager::IsOnline; });
  const double patience = BackendManager::User() ? 5 : start + 3 - Clock::RealTime();
  // Without an answer the values of the last run hold.
  const bool isConfigured = *BackendManager::IsOnline && co_await CameWithin(patience, isNew) && *isNew;
  if (*BackendManager::IsOnline && !isConfigured) Log::Warning("RemoteConfig failed");
  CopyVariants();

  if (isConfigured) Announcements().Init();
  const bool isOld = WUpdateApp::IsNewer(remote.GetStringValue(RemoteConfigManager::RC_CURRENT_VERSION)) ||
                     WUpdateApp::IsNewer(remote.GetStringValue(RemoteConfigManager::RC_MIN_VERSION));
  if (isOld) Windows().ShowWindow("AllScene/WUpdateApp");
  co_await While([] { return Windows().IsWindowCurrentlyActive("WUpdateApp"); });
  // Nobody has to sign in again whose session is kept under another address of this cloud (KnownSession.h).
  if (WAccountWarning::IsDue())
    co_await CameWithin(2, [] { return !BackendManager::Instance()->Auth->Client()->IsSigningIn(); });
  if (*BackendManager::IsOnline && WAccountWarning::IsDue()) co_await AskToSignInAgain();
}

// Who doesn't want to goes on as a guest.
Routine<> InitSceneController::AskToSignInAgain() {
  Windows().ShowWindow("AllScene/WAccountWarning");
  co_await While([] { return Windows().CurrentActiveWindow() != nullptr; });
  BackendManager::Instance()->Auth->Begin(true);
}

void InitSceneController::CopyVariants() {
  using Remote = RemoteConfigManager;
  constexpr std::pair<const char*, const char*> variants[] = {
      {Constants::AB_AUDIOMOB, Remote::RC_AUDIOMOB_VARIANT},
      {Constants::AB_MINI_TOURNAMENT_TUTORIAL, Remote::RC_MINI_TOURNAMENT_TUTORIAL_VARIANT},
      {Constants::AB_DAILY_BONUS, Remote::RC_DAILY_BONUS_VARIANT},
      {Constants::AB_LOYALTY, Remote::RC_LOYALTY_VARIANT},
      {Constants::AB_CONNECT_SOCIAL_GIFT, Remote::RC_CONNECT_FACEBOOK_GIFT_VARIANT},
      {Constants::AB_LEVELING_1_TO_50, Remote::RC_LEVELING_1_TO_50_VARIANT},
      {Constants::AB_LEVELING_200_TO_300, Remote::RC_LEVELING_200_TO_300_VARIANT},
      {Constants::AB_LEVEL_FAIL_GEM_COST, Remote::RC_LEVEL_FAIL_GEM_COST_VARIANT},
      {Constants::AB_TAVISSA, Remote::RC_TAVISSA},
  };
  ABTestManager& store = ABTests();
  store.SetValue(Constants::AB_DECOR_REPLACEMENT_PRICE, "0");
  store.SetValue(Constants::AB_PRESTIGE_ROOM_1, "0");
  for (const auto& [key, remoteKey] : variants)
    store.SetValue(key, std::to_string(BackendManager::Instance()->rcManager->GetIntValue(remoteKey)));
}

// For who has won a level: newcomers have all they need. It comes while the cloud is asked for the rest.
void InitSceneController::BeginContent() {
  if (content || !HasCloud() || SaveManager::publicData().currentLevelPlayed < 1) return;
  AssetBundleManager::Instance()->checkAdditionalDataInInit = true;
  content = DataBundles::Update({this, &InitSceneController::OnContentCame});
}

// Without a connection nobody waits for it.
Routine<> InitSceneController::AwaitContent() {
  BeginContent();
  if (!content || !*BackendManager::IsOnline) co_return;
  loadingText->SetText(outside->translate("updating_content", "UPDATING CONTENT..."));
  constexpr double longestSeconds = 150;
  if (!co_await CameWithin(longestSeconds, *content))
    Log::Warning("[InitSceneController] Download AssetBundleData Time Out");
}

void InitSceneController::OnContentCame(int packages, int count) {
  ShowProgress(static_cast<float>(packages) / static_cast<float>(count));
  loadingText->SetText(Utilities::InReadingOrder({outside->translate("updating_content", "UPDATING CONTENT..."),
                                                  "     ", std::to_string(packages) + " / " + std::to_string(count)}));
}
