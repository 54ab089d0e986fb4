#pragma once

#include <string>

#include "engine/Component.h"

class Image;
class PlayerView;
class Text;
struct Friend;

// A friend in the list: asks for a life once a day, and has gems ready when an invitation has borne fruit.
class FriendsItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const Friend& who);

  Ref<PlayerView> player;
  Ref<Text> level;
  Ref<Image> askFace;
  Ref<Text> askText;
  Ref<SceneObject> claimArea, claimText, claimTick;
  Ref<Image> claimFace;

 private:
  void ShowAskTime();
  void ShowReferral(const Friend& who);
  void Ask();
  void Claim();

  std::string friendId;
};
