#include "shell/windows/WAccountWarning.h"

#include "backend/auth/BackendAuthManager.h"
#include "backend/auth/BackendProviderManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Log.h"
#include "foundation/Outside.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WAccountWarning>;

bool WAccountWarning::IsDue() {
  const BackendManager* manager = BackendManager::Instance();
  return manager && manager->Auth && !manager->Auth->IsLoggedIn() && !manager->providerManager->SocialId().empty();
}

void WAccountWarning::OnFirstFrame() { WrapperClass::LogEvent("Ask FB ReLogin", {}, false); }

void WAccountWarning::OnWindowClosed() {
  WrapperClass::LogEvent(BackendManager::User() ? "FB ReLogin Success" : "FB ReLogin Fail", {}, false);
}

void WAccountWarning::OnButtonClick(std::string_view name) {
  BackendAuthManager* auth = BackendManager::Instance()->Auth.get();
  if (name != "login" || !auth) return;
  auth->SignInWithCredential(
      AuthType::Facebook,
      {this, [this](RequestResult<BackendUser> signIn) {
         if (signIn.result) {
           Log::Info("[ForceSignIn] Sign In Success:" + signIn.result->UserId);
           return CloseWindow();
         }
         Log::Info(std::string("[ForceSignIn] Sign In Fail! Is it cancelled: ") +
                   (signIn.isCancelled ? "True" : "False") +
                   ", or exceptions: " + (signIn.exceptions ? "True" : "False"));
         Core::Instance()->windowManager->ShowInfo({.title = outside->translate("error", "Error"),
                                                    .message = outside->translate("login_failed", "Login Failed")});
       }});
}
