#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/Component.h"
#include "engine/Tween.h"
#include "social/friends/WProfile.h"

struct Sprite;

// Shows a player's picture on its image: the face that they chose, or the one of their social account. What can't be
// had yet is asked for again.
class SocialProfilePicture final : public Component {
 public:
  void Describe(Fields& f) override;
  void UpdateProfileIcon(const std::string& profileFaceName, const std::string& socialId);
  // The player is still being read: until the picture comes, a placeholder lies over it.
  void Await();
  // From now on a tap shows that player's profile, with what is known already.
  void LeadTo(const std::string& userId, const std::string& playerName, const std::string& playerLevel = "");
  void OnProfilePictureClicked();

  bool isOwn = false;  // a tap lets the player choose another

 private:
  void Fetch();
  void Show(const Sprite* picture, std::string fault);
  Routine<> RetryUpdate();

  std::optional<std::pair<std::string, std::string>> asked;  // face name and social id
  RunningRoutine retry;
  std::string loading;  // the placeholder's id
  Tween patience;
  WProfileData leadsTo;
};
