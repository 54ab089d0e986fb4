#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/Component.h"

struct Sprite;

// Shows a player's picture on its image: the face that they chose, or the one of their social account. What can't be
// had yet is asked for again.
class SocialProfilePicture final : public Component {
 public:
  void Describe(Fields& f) override;
  void UpdateProfileIcon(const std::string& profileFaceName, const std::string& socialId);
  // The player's own leads to the choice of another.
  void OnProfilePictureClicked();

 private:
  void Fetch();
  void Show(const Sprite* picture, std::string fault);
  Routine<> RetryUpdate();

  std::optional<std::pair<std::string, std::string>> asked;  // face name and social id
  RunningRoutine retry;
};
