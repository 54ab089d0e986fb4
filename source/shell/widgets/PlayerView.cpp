/*
 * Shows a player's name, face and frame, either once, following a UserData, or reading the own
 * record anew each frame. The overloads of Show end in the one with three strings, which first
 * ends whatever was followed. Whoever wants to follow, or to stay with the own record, must
 * therefore say so after calling it.
 */
#include "shell/widgets/PlayerView.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/language/RightToLeft.h"
#include "social/friends/SocialProfilePicture.h"
#include "social/friends/UserData.h"

template struct Registered<PlayerView>;

void PlayerView::Describe(Fields& f) { f("face", face)("frame", frame)("playerName", playerName); }

void PlayerView::Show(const std::string& name, const std::string& profileFaceName, const std::string& socialId) {
  Follow(nullptr);
  ShowName(name);
  face->UpdateProfileIcon(profileFaceName, socialId);
}

void PlayerView::ShowName(const std::string& name) {
  playerName->SetText(name.empty() ? outside->translate("guest", "Guest") : Utilities::TryFixArabicText(name));
}

void PlayerView::Show(const PublicData& player) { Show(player.playerName, player.profileFaceName, player.socialId); }

// Others are read once; the player's own name and face are always those of now.
void PlayerView::Show(std::shared_ptr<UserData> player) {
  // The own player is read from the local record, without fetching; the empty LeadTo takes away
  // the link to whoever was shown before.
  if (player->Id() == outside->userId()) {
    face->LeadTo({}, {});
    return ShowOwn();
  }
  const PublicData& known = player->PlayerPublicData();
  // A negative level marks data that hasn't been read yet. The face then waits and the name is
  // emptied, so that the previous player's doesn't stand there meanwhile.
  const bool isRead = known.currentLevelPlayed >= 0;
  isRead ? Show(known) : face->Await();
  if (!isRead) playerName->SetText("");
  face->LeadTo(player->Id(), known.playerName);
  // Follow comes after Show, which would undo it, and before FetchData, so that an answer that
  // comes at once is heard too.
  Follow(player);
  player->FetchData();
}

void PlayerView::ShowOwn() {
  Show(SaveManager::publicData());
  // Set last, because Show has just cleared it through Follow.
  isOwn = true;
}

void PlayerView::Follow(std::shared_ptr<UserData> player) {
  isOwn = false;
  // The old player's event must let go of this view before the pointer is replaced, or that
  // player's news would still overwrite the new one.
  if (followed) followed->DataChanged.Remove(this);
  followed = std::move(player);
  if (followed)
    followed->DataChanged.Add(this, [this](const UserData& read) {
      ShowName(read.PlayerPublicData().playerName);
      face->UpdateProfileIcon(read.PlayerPublicData().profileFaceName, read.PlayerPublicData().socialId);
    });
}

// The record may be another one any time; the same face and name cost nothing.
void PlayerView::OnFrame() {
  if (isOwn) ShowOwn();
}

void PlayerView::SetPlace(int place) {
  // Place 2 takes "title_frame_2"; 0 or 4 hides the frame and leaves its sprite alone.
  const bool isFramed = place >= 1 && place <= 3;
  frame->object->SetActive(isFramed);
  if (isFramed) frame->sprite = Sprite::Find("title_frame_" + std::to_string(place));
}
