#pragma once

#include <string>

#include "engine/Component.h"

class Image;
class PlayerView;
class StarRating;
struct Sprite;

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
  void Show(const Host& host, const Sprite* picture = nullptr);
  void Leave();

  Ref<Image> visitDecorSprite;
  Ref<PlayerView> player;
  Ref<StarRating> stars;
  Ref<SceneObject> panels;

 private:
  void Open(const Host& host, const Sprite& picture);

  std::shared_ptr<const void> kept;  // what the picture is drawn from
  bool isLeaving = false;
};
