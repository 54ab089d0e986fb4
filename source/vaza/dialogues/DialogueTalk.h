#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Vector2.h"

class Image;
struct DialogueDataRow;

// A talk between two people who face each other, between two dark bars. Who is silent stands back.
class DialogueTalk final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  // The bars grow when it comes.
  void SetShown(bool shown);
  void Show(const DialogueDataRow& line);
  // People and bars go.
  Routine<> Leave();
  // Both places are free.
  void Clear();

 private:
  struct Side {
    Ref<Image> person;
    Ref<SceneObject> speech;
    std::string character;  // empty: nobody stands here
    float place = 0;
    Vector2 scale;
  };
  Side& SideFor(const std::string& character);
  void Enter(Side& side);

  Side left, right;
  std::string lastSpeaker;
  Ref<SceneObject> veil;
  Ref<SceneObject> upperBar, lowerBar;
  Ref<SceneObject> tapToContinue;
};
