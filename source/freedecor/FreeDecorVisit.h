#pragma once

#include <memory>
#include <string>

#include "engine/Component.h"

class PlayerView;
class RoomPhoto;
class StarRating;
class Texture;

// Shows another player's room in place of the home, until the player goes back.
class FreeDecorVisit final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;
  void OnButtonClick(std::string_view name);

  struct Host {
    std::string userId, playerName, profileFaceName, socialId;
    float starRate = -1;  // of a contest's design; below 0 there are none
  };
  // Without a picture it is fetched first; who can't be visited is told of.
  void Show(const Host& host, std::shared_ptr<const Texture> picture = nullptr);
  void Leave();

  Ref<RoomPhoto> visitDecorSprite;
  Ref<PlayerView> player;
  Ref<StarRating> stars;
  Ref<SceneObject> panels;

 private:
  void Open(const Host& host, std::shared_ptr<const Texture> picture);

  bool isLeaving = false;
};
