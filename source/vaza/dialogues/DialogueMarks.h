#pragma once

#include <vector>

#include "engine/Component.h"

struct DialogueDataRow;

// From which side a hand points.
enum class DialogueArrow { AUTO, LEFT, RIGHT, UP, DOWN };

// What a line points at: frames around it, all else dark, and hands that show it. They follow when it
// moves.
class DialogueMarks final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnLateFrame() override;

  void Show(const DialogueDataRow& line);
  void Clear();
  bool HasArrow() const;

  // Towards the middle of the screen there is room for the hand.
  static DialogueArrow GetArrowAutoPosition(float x, float y);

 private:
  struct Mark {
    Ref<SceneObject> target;
    Ref<SceneObject> sign;
    DialogueArrow direction = DialogueArrow::AUTO;
  };
  void SetHighlight(const DialogueDataRow& line);
  void SetArrows(const DialogueDataRow& line);
  void Place();
  SceneObject* AddSign(SceneObject& model, SceneObject& target, std::vector<Mark>& marks);

  Ref<SceneObject> highlight;
  Ref<SceneObject> arrow;
  std::vector<Mark> frames;
  std::vector<Mark> arrows;
};
