/*
 * Opens what has to do with accounts and downloads: signing in, choosing between two games and
 * fetching a language pack. Signing in ends in a callback, which shows its outcome in an info
 * window; the others open their windows directly.
 */
#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/PlayerParts.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "shell/account/TwoGames.h"
#include "shell/windows/WDownloadLangPack.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WProviderAccount.h"
#include "shell/windows/WindowManager.h"

namespace {

// Says who is signed in then.
void SignIn(AuthType type) {
  // The callback captures this pointer by value, because it may run after SignIn has returned.
  WindowManager* windows = &Windows();
  const BackendAuthManager::OnUser show{
      windows, [windows](RequestResult<BackendUser> user) {
        windows->ShowInfo(
            {.message = user.result ? "Signed in as " + user.result->DisplayName : user.exceptions.messages.front()});
      }};
  // The same handler serves both outcomes. It tells them apart by the result: with a user it shows
  // the name, without one the first message of the exceptions.
  BackendManager::Instance()->Auth->CallSignIn(type, show, show);
}

const Sample social("sign in", [] { SignIn(AuthType::Facebook); });
const Sample apple("sign in with apple", [] { SignIn(AuthType::Apple); });
const Sample password("sign in with a password", [] {
  Windows().ShowWindow("AllScene/WProviderAccount", WProviderAccountData{.asksPassword = true});
});
// The other device's game has that many levels more, and nobody has played there since yesterday.
void AskWhichGame(int levels) {
  // With the player at level 40 and 3 levels more, the choice is between 40, played two hours ago,
  // and 43, played a day ago. The order of their works is unordered, so it speaks for neither
  // game.
  const int level = SaveManager::publicData().currentLevelPlayed;
  TwoGames::Ask({.here = {level, 0, outside->now().AddHours(-2).UnixMilliseconds()},
                 .works = std::partial_ordering::unordered,
                 .there = {level + levels, 0, outside->now().AddDays(-1).UnixMilliseconds()}},
                {"{}", "{}", "{}"}, {});
}
const Sample twoGames("two games", [] { AskWhichGame(3); });
// Without a difference in levels, the two games differ only in when they were played.
const Sample twoEqualGames("two games at the same level", [] { AskWhichGame(0); });
const Sample language("language pack", [] {
  // The window comes first, as the download is started by the component that sits on it.
  SceneObject* window = Windows().ShowWindow("AllScene/WDownloadLangPack");
  window->Get<WDownloadLangPack>()->InitAndDownload("JP");
});

}  // namespace
