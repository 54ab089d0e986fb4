#pragma once

#include "engine/Component.h"

class Button;
class RecycledList;
class Slider;
class Text;

// The page of the player's friends: all of them, what ten of them bring, and a way to invite more.
class FriendsController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override { UpdateView(); }
  // To be called each time the page is shown.
  void UpdateView();

  Ref<RecycledList> list;
  Ref<Text> description;  // while there is no friend
  Ref<Text> count;
  Ref<Button> inviteButton;
  Ref<SceneObject> gemReward;
  Ref<Slider> gemProgress;
  Ref<SceneObject> spinner;

 private:
  void OnDataFetchCompleted();
  void LoadFriends();
  void Invite();
  void OnGemRewardClick();

  bool hasFetchedData = false;
};
