#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "pilot/Sample.h"
#include "shell/Core.h"
#include "shell/windows/WDownloadLangPack.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WProviderAccount.h"
#include "shell/windows/WindowManager.h"

namespace {

// Says who is signed in then.
void SignIn(AuthType type) {
  WindowManager* windows = Core::Instance()->windowManager;
  const BackendAuthManager::OnUser show{
      windows, [windows](RequestResult<BackendUser> user) {
        windows->ShowInfo(
            {.message = user.result ? "Signed in as " + user.result->DisplayName : user.exceptions.messages.front()});
      }};
  BackendManager::Instance()->Auth->CallSignIn(type, show, show);
}

const Sample social("sign in", [] { SignIn(AuthType::Facebook); });
const Sample apple("sign in with apple", [] { SignIn(AuthType::Apple); });
const Sample password("sign in with a password", [] {
  Core::Instance()->windowManager->ShowWindow("AllScene/WProviderAccount", WProviderAccountData{.asksPassword = true});
});
const Sample language("language pack", [] {
  SceneObject* window = Core::Instance()->windowManager->ShowWindow("AllScene/WDownloadLangPack");
  window->Get<WDownloadLangPack>()->InitAndDownload("JP");
});

}  // namespace
