#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"

class Image;
class Text;
struct DialogueDataRow;

// One line of a lesson: who teaches, with a bubble, anywhere on the screen.
class DialogueLesson final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const DialogueDataRow& line);
  // Whether any tap will do: then an arrow says so.
  void SetGoesOn(bool on);

 private:
  void Place(Vector2 place);
  // Turned to the other side; what is to be read stays as it is.
  void Flip(bool isFlipped);

  Ref<Image> person;
  Ref<SceneObject> bubble;
  Ref<SceneObject> nameLabel;
  Ref<Text> text;
  Ref<SceneObject> arrow;
};
