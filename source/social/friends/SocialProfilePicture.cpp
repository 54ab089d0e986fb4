/*
 * Keeps one image in step with the player who was last asked for. The member asked holds the
 * wanted face name and social id; Fetch remembers them, and its answer is shown only if they are
 * still wanted. Await covers the time before the player is known, and UpdateProfileIcon ends it,
 * called with empty names if ten seconds pass.
 */
#include "social/friends/SocialProfilePicture.h"

#include <utility>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "shell/Core.h"
#include "shell/LoadingPlaceholderManager.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"

template struct Registered<SocialProfilePicture>;

void SocialProfilePicture::Describe(Fields& f) {
  f("isOwn", isOwn);
  f.Operation<&SocialProfilePicture::OnProfilePictureClicked>("OnProfilePictureClicked", this);
}

void SocialProfilePicture::UpdateProfileIcon(const std::string& profileFaceName, const std::string& socialId) {
  // The wait ends with every update, even when the picture asked for is the same and nothing is
  // fetched.
  patience.Kill();
  Core::Instance()->loadingPlaceholderManager->StopLoading(std::exchange(loading, {}));
  std::pair wanted{profileFaceName, socialId};
  if (asked == wanted) return;
  asked = std::move(wanted);
  retry.Stop();
  Fetch();
}

// Who can't be read has no picture.
void SocialProfilePicture::Await() {
  constexpr float longest = 10;
  if (!loading.empty()) return;
  // An answer still under way no longer matches, and the next update fetches even for the same
  // player. The retry has to stop as well, because Fetch reads asked, which is empty now.
  asked.reset();
  retry.Stop();
  loading = Core::Instance()->loadingPlaceholderManager->SetLoading({object});
  patience = After(this, longest, [this] { UpdateProfileIcon({}, {}); }).RealTime();
}

// An answer for a player who isn't shown any more comes too late.
void SocialProfilePicture::Fetch() {
  Core::Instance()->GetProfileSprite(asked->first, asked->second,
                                     {this, [this, of = *asked](const Sprite* picture, std::string fault) {
                                        if (of == asked) Show(picture, std::move(fault));
                                      }});
}

void SocialProfilePicture::Show(const Sprite* picture, std::string fault) {
  // Picture and fault are handled apart: if both come, the picture is shown and the retry still
  // follows.
  if (picture) object->Get<Image>()->sprite = picture;
  if (!fault.empty()) retry = StartRoutine(RetryUpdate());
}

Routine<> SocialProfilePicture::RetryUpdate() {
  // Each further fault starts this wait anew, so the asking goes on every five seconds or so until
  // it succeeds or another player is wanted.
  co_await RealSeconds(5);
  Fetch();
}

void SocialProfilePicture::LeadTo(const std::string& userId, const std::string& playerName,
                                  const std::string& playerLevel) {
  leadsTo = {userId, playerName, playerLevel};
}

void SocialProfilePicture::OnProfilePictureClicked() {
  Tooltips().HideTooltipImmediately();
  if (isOwn)
    Windows().ShowWindow("Title/WChangeProfilePicture");
  else if (!leadsTo.userId.empty())
    WProfile::Open(leadsTo);
}
