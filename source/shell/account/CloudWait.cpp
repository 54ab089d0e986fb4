#include "shell/account/CloudWait.h"

#include <map>

#include "backend/cloud/BackendManager.h"
#include "engine/SceneObject.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"

void CloudWait::LimitWait(Callback<> onTimeOut, float seconds) {
  EndWait();
  timeOutId = BackendManager::Instance()->SetTimeout(
      seconds, {this, [this, onTimeOut, seconds] {
                  const WindowManager& windows = Windows();
                  if (windows.IsWindowCurrentlyActive("WProviderAccount") || windows.IsWindowCurrentlyActive("WInfo"))
                    return LimitWait(onTimeOut, seconds);
                  timeOut = true;
                  onTimeOut();
                }});
}

void CloudWait::EndWait() {
  BackendManager::Instance()->RemoveTimeout(timeOutId);
  timeOut = false;
}

void CloudWait::ShowLoading(std::string_view message) {
  if (loadingWindow) return loadingWindow->ChangeText(message);
  loadingWindow = Windows().ShowLoading(message);
}

void CloudWait::CloseLoading(Callback<> then) {
  if (!loadingWindow) return then();
  loadingWindow->object->Get<WindowController>()->CloseWindow(true, true, std::move(then));
  loadingWindow = nullptr;
}

void CloudWait::InitManagers(Callback<> onComplete) {
  Core& core = *Core::Instance();
  core.OnInternetReqManagerInitEvent.Remove(this, &CloudWait::OnLoadingStatusChanged);
  core.OnInternetReqManagerInitEvent.Add(this, &CloudWait::OnLoadingStatusChanged);
  core.InitInternetRequiredManagers(std::move(onComplete));
}

void CloudWait::OnLoadingStatusChanged(std::string status) {
  struct Line {
    const char* key;
    const char* text;
  };
  static const std::map<std::string, Line> lines{
      {"init_friend_manager", {"fetch_friend_manager", "Fetching Friends..."}},
      {"init_mail_manager", {"init_mail_manager", "Fetching Mails..."}},
      {"init_team_manager", {"init_team_manager", "Fetching Teams..."}},
      {"init_tournament_manager", {"init_tournament_manager", "Checking Tournament..."}},
      {"init_seasonal_manager", {"init_event", "Checking Event..."}},
  };
  const auto line = lines.find(status);
  if (loadingWindow && line != lines.end())
    loadingWindow->ChangeText(outside->translate(line->second.key, line->second.text));
}
