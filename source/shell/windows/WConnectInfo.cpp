#include "shell/windows/WConnectInfo.h"

#include <utility>

#include "backend/auth/BackendUser.h"
#include "backend/config/ABTestManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/account/AccountFlow.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WConnectInfo>;

void WConnectInfo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("rewardTMP", rewardTMP);
}

void WConnectInfo::OnFirstFrame() {
  SaveManager::SaveGame();
  const bool isLarge = ABTests().GetValue(Constants::AB_CONNECT_SOCIAL_GIFT, 0) == 1;
  rewardTMP->SetText(isLarge ? "+100" : "+40");
}

void WConnectInfo::OnButtonClick(std::string_view name) {
  if ((name != "connect" && name != "close") || std::exchange(blockClick, true)) return;
  WindowManager& windows = Windows();
  windows.CloseActiveWindow(true, {&windows, name == "connect" ? &Connect : &GoOn});
}

// At home it comes to players who were signed out.
void WConnectInfo::Connect() {
  TitleSceneController* title = World::Find<TitleSceneController>();
  title ? title->Login(AuthType::Facebook) : Core::Instance()->object->GetOrAdd<AccountFlow>()->LoginFromHome();
}

void WConnectInfo::GoOn() {
  TitleSceneController* title = World::Find<TitleSceneController>();
  if (!title) return;
  const PublicData& player = SaveManager::publicData();
  const bool isAsked = player.country == "CA" || player.country == "US" || player.country == "GB";
  if (isAsked && player.currentLevelPlayed > 0 && Windows().ShowWindow("Title/WSurveyFB")) return;
  title->OnButtonClicked("play");
}
