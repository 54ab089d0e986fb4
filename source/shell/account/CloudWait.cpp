/*
 * Puts a time limit on a wait for the cloud and keeps one loading window up to date meanwhile.
 * LimitWait sets a timer whose callback either sets the next timer or gives up, so a wait is
 * prolonged here and not by the caller, who ends it with EndWait. The window is apart from the
 * limit: CloseLoading doesn't stop the timer, and a time-out doesn't close the window by itself.
 */
#include "shell/account/CloudWait.h"

#include <algorithm>
#include <map>

#include "backend/cloud/BackendManager.h"
#include "backend/http/HttpClient.h"
#include "engine/SceneObject.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"

// The game asks other things, too, which say nothing about what is waited for.
constexpr float mostRequests = 5;

void CloudWait::LimitWait(Callback<> onTimeOut, float seconds) {
  EndWait();
  GoOnWaiting(std::move(onTimeOut), seconds, seconds, 0);
}

void CloudWait::GoOnWaiting(Callback<> onTimeOut, float seconds, float left, float waited) {
  const auto look = [this, onTimeOut, seconds, total = waited + left] {
    const WindowManager& windows = Windows();
    const bool isAsked =
        windows.IsWindowCurrentlyActive("WProviderAccount") || windows.IsWindowCurrentlyActive("WInfo");
    // The count starts again from 0, so what was waited before the window opened is no longer held
    // against the limit of five periods.
    if (isAsked) return GoOnWaiting(onTimeOut, seconds, seconds, 0);
    // With 30 seconds the first timer ends with a total of 30. If NewestWait() gives 12, min(30 -
    // 12, 150 - 30) = 18 more are set, and the next total is 48. At 150 nothing is left, however
    // new the last request is.
    const float rest = std::min(seconds - HttpClient::Instance()->NewestWait(), mostRequests * seconds - total);
    if (rest > 0) return GoOnWaiting(onTimeOut, seconds, rest, total);
    // Set before the callback, which can then see it already.
    timeOut = true;
    onTimeOut();
  };
  // Each new timer puts its id here, so that EndWait removes the one that is running.
  timeOutId = BackendManager::Instance()->SetTimeout(left, {this, look});
}

// This clears the flag as well: an answer has to look at timeOut before it calls EndWait.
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
  // Let go of at once, so that a later ShowLoading opens a new window instead of changing the text
  // of the closing one.
  loadingWindow = nullptr;
}

void CloudWait::InitManagers(Callback<> onComplete) {
  Core& core = *Core::Instance();
  // Removed first, so that calling this again doesn't subscribe twice.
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
  // A status that isn't listed leaves the last message as it is.
  const auto line = lines.find(status);
  if (loadingWindow && line != lines.end())
    loadingWindow->ChangeText(outside->translate(line->second.key, line->second.text));
}
