#pragma once

#include <memory>
#include <string>

#include "engine/Component.h"

class Image;
class SocialProfilePicture;
class Text;
class UserData;
struct PublicData;

// A player with face, frame and name, as "Common/Player" shows them. It follows what changes.
class PlayerView final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;

  void Show(const std::string& playerName, const std::string& profileFaceName, const std::string& socialId = "");
  void Show(const PublicData& player);
  // Reads the player if need be, and shows them once they have come.
  void Show(std::shared_ptr<UserData> player);
  // The one who plays, also with a new name, face or account.
  void ShowOwn();
  // The first three have frames of gold, silver and bronze; all others none.
  void SetPlace(int place);

  Ref<SocialProfilePicture> face;
  Ref<Image> frame;
  Ref<Text> playerName;

 private:
  void ShowName(const std::string& name);
  void Follow(std::shared_ptr<UserData> player);
  std::shared_ptr<UserData> followed;
  bool isOwn = false;
};
