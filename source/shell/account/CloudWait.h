#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/Component.h"

class WLoading;

// A scene or a flow that waits for the cloud: behind a loading window, and not for ever.
class CloudWait : public Component {
 protected:
  // One wait at a time is limited: a new limit takes the place of the last. `onTimeOut` comes if nobody ends the
  // wait before; answers that come later look at `timeOut` and do nothing. It begins anew with each request, up to
  // five times, and while the player chooses an account in a provider's window, or answers a question, no time passes.
  void LimitWait(Callback<> onTimeOut, float seconds = 30);
  void EndWait();
  bool timeOut = false;

  // Covers the screen; what is under way shows on it. A second one takes the place of the first.
  void ShowLoading(std::string_view message);
  // `then` comes once it has closed, or at once if there is none.
  void CloseLoading(Callback<> then = {});
  Ref<WLoading> loadingWindow;
  // Starts what needs the internet, and tells on the loading window what comes.
  void InitManagers(Callback<> onComplete);

 private:
  void GoOnWaiting(Callback<> onTimeOut, float seconds, float left, float waited);
  void OnLoadingStatusChanged(std::string status);

  std::string timeOutId;
};
