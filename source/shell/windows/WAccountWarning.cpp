#include "shell/windows/WAccountWarning.h"

#include "backend/auth/BackendAuthManager.h"
#include "backend/auth/BackendProviderManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/SceneObject.h"
#include "services/WrapperClass.h"
#include "shell/account/AccountFlow.h"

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
  if (name != "login") return;
  const Callback<> close{this, [this] { CloseWindow(); }};
  object->GetOrAdd<AccountFlow>()->Login(
      AuthType::Facebook, {.failed = AccountFlow::loginFailed, .onLinked = close, .onRecordTaken = close});
}
