#pragma once

#include <string>

#include "engine/Component.h"

struct Sprite;

// Shows a player's picture on its image: the face that they chose, or the one of their social account.
class SocialProfilePicture final : public Component {
 public:
  void UpdateProfileIcon(const std::string& profileFaceName, const std::string& socialId);

 private:
  void Show(const Sprite* picture, std::string message);
};
