/*
 * Gets credentials from a window where the player picks an account, or from a remembered social
 * login, and stores who is logged in with a provider on this device. One request is open at a
 * time: GetCredential puts its callback into GetCredentialActionCompleted and Finish hands over
 * the result. Remember and SignOut write and delete the stored logins, which later credentials and
 * the frame-by-frame Apple check read.
 */
#include "backend/auth/BackendProviderManager.h"

#include <array>
#include <stdexcept>

#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Vault.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/account/AccountFlow.h"
#include "shell/windows/WProviderAccount.h"
#include "shell/windows/WindowManager.h"

namespace {
// The social network remembers who logged in on this device, whatever becomes of the game's settings.
std::string SocialLogin() { return Files::Data() + "/social.login"; }
}  // namespace

BackendProviderManager::BackendProviderManager()
    : rawNonce(GenerateRandomString(32)), nonce(GenerateSHA256NonceFromRawNonce(rawNonce)) {}

// The type's number is the index, so the order of the ids must follow that of AuthType. A number
// beyond the list throws std::out_of_range.
std::string BackendProviderManager::GetProviderId(AuthType type) {
  constexpr std::array ids{"cloud", "facebook", "apple", "google"};
  return ids.at(static_cast<std::size_t>(type));
}

bool BackendProviderManager::SignInSupported(AuthType) const { return true; }

void BackendProviderManager::GetCredential(AuthType type, OnCredential onDone) {
  if (type == AuthType::Anonymous) {
    Log::Info("Get credential for this provider is currently not supported");
    return onDone({{}, {{"there is no such provider"}}});
  }
  // Stored before anything can finish, as the short way below calls Finish at once. An anonymous
  // request has returned by now and leaves a waiting callback in place.
  GetCredentialActionCompleted = std::move(onDone);
  const bool asksPassword = BackendManager::Instance()->DB->AsksPasswords();
  // A remembered social login spares the player the window, but not where the cloud asks for
  // passwords, since only the account's name is stored.
  if (const auto account = Files::Read(SocialLogin()); type == AuthType::Facebook && account && !asksPassword)
    return Finish({Credential{GetProviderId(type), *account}});
  Windows().ShowWindow("AllScene/WProviderAccount",
                       WProviderAccountData{.provider = type,
                                            .onDone = {this,
                                                       [this, type](std::string account, std::string password) {
                                                         // An empty account name is the window's sign for
                                                         // cancelling; it gives neither a result nor a
                                                         // failure, only the flag.
                                                         if (account.empty()) return Finish({{}, {}, true});
                                                         Finish({Credential{GetProviderId(type), account, password}});
                                                       }},
                                            .asksPassword = asksPassword});
}

void BackendProviderManager::Finish(const RequestResult<Credential>& result) {
  // The slot is emptied before the call. Otherwise a callback that asks for another credential
  // would have its new request wiped out.
  const OnCredential onDone = std::exchange(GetCredentialActionCompleted, {});
  onDone(result);
}

void BackendProviderManager::Remember(const Credential& credential) {
  if (credential.Provider == GetProviderId(AuthType::Apple))
    Preferences::SetText(Constants::PP_APPLE_USERID, credential.Account);
  if (credential.Provider == GetProviderId(AuthType::Facebook)) Files::Write(SocialLogin(), credential.Account);
}

// Removes what Remember has stored. Google has nothing stored here, so nothing happens for it.
void BackendProviderManager::SignOut(AuthType type) {
  if (type == AuthType::Facebook) Files::Delete(SocialLogin());
  if (type == AuthType::Apple) Preferences::Delete(Constants::PP_APPLE_USERID);
}

std::string BackendProviderManager::SocialId() const { return Files::Read(SocialLogin()).value_or(""); }

void BackendProviderManager::CallUpdateCallback() {
  const Core* core = Core::Instance();
  // `core` is looked into only once alreadyInit holds, so the order of these tests matters.
  const bool isStarting = !*Core::alreadyInit || core->isLoadingScene || Scenes::ActiveIndex() == SceneID::InitScene;
  if (isAppleChecked || isStarting || !BackendManager::User()) return;
  // Until all conditions are met, each frame tries again. The mark is set before the check,
  // because a login can last many frames and must not be started twice.
  isAppleChecked = true;
  if (const std::string account = Preferences::GetText(Constants::PP_APPLE_USERID); !account.empty())
    CheckCredentialStatusForUserId(account);
}

void BackendProviderManager::CheckCredentialStatusForUserId(const std::string& account) {
  if (!WProviderAccount::Knows(account)) {
    Preferences::Delete(Constants::PP_APPLE_USERID);
    return Log::Info("Check Apple credential NotFound!");
  }
  Log::Info("Check Apple credential authorized!");
  // With the session intact there is nothing to repair. Otherwise the login starts, and the title
  // scene is loaded if the account's record is taken over.
  if (BackendManager::Instance()->Auth->IsUserLinkedTo(AuthType::Apple)) return;
  Core::Instance()->object->GetOrAdd<AccountFlow>()->Login(
      AuthType::Apple, {.onRecordTaken = [] { Core::Instance()->LoadScene(SceneID::TitleScene); }});
}

std::string BackendProviderManager::GenerateRandomString(int length) {
  if (length <= 0) throw std::invalid_argument("Expected nonce to have positive length");
  constexpr std::string_view alphabet = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";
  std::string text;
  // Converted only after the test above, as a negative length would turn into a huge one.
  const auto count = static_cast<std::size_t>(length);
  while (text.size() < count) {
    const std::string bytes = Vault::RandomId();  // 16 of them, as two digits each
    // A byte beyond the 64 characters is dropped instead of wrapped round, which would favour some
    // characters if the alphabet's size ever stopped dividing 256. "0a" is 10 and gives 'A', "3f"
    // is 63 and gives '_', "40" is 64 and is skipped. Since so many bytes fall away, the outer
    // loop fetches further ids until the text is long enough.
    for (std::size_t i = 0; i < bytes.size() && text.size() < count; i += 2)
      if (const auto byte = std::stoul(bytes.substr(i, 2), nullptr, 16); byte < alphabet.size()) text += alphabet[byte];
  }
  return text;
}

std::string BackendProviderManager::GenerateSHA256NonceFromRawNonce(const std::string& rawNonce) {
  return Vault::Sha256(rawNonce);
}
