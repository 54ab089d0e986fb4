#pragma once

#include "engine/Component.h"

class Button;
class RecycledList;
class Text;

// The page of the player's team: its facts, its members, and the way out.
class MyTeamController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void UpdateView();

  Ref<RecycledList> list;
  Ref<Text> facts, score;
  Ref<Button> leaveButton;
  Ref<SceneObject> editButton;  // for the leader

 private:
  void Leave();
  void Edit();
};
