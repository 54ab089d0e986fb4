/*
 * Asks Core for a player's picture and puts it on this object's Image when Show is called back.
 */
#include "social/SocialProfilePicture.h"

#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "shell/Core.h"

static const Registered<SocialProfilePicture> registered;

void SocialProfilePicture::UpdateProfileIcon(const std::string& profileFaceName, const std::string& socialId) {
  Core::Instance()->GetProfileSprite(profileFaceName, socialId, {this, &SocialProfilePicture::Show});
}

void SocialProfilePicture::Show(const Sprite* picture, std::string) {
  // Without a picture the image keeps the one it has.
  if (picture) object->Get<Image>()->sprite = picture;
}
