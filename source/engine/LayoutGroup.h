#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Vector2.h"

// Puts the shown children of its object in a row, a column or a grid. Removed or switched off, it
// leaves them where they are.
class LayoutGroup final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  enum class Way { Row, Column, Grid };

  Way way = Way::Row;
  Vector2 spacing;
  Vector2 paddingMin;  // left, bottom
  Vector2 paddingMax;  // right, top
  // Where the children stand when there is room left: 0 0 lower left, 1 1 upper right.
  Vector2 align{0.5f, 0.5f};
  // The size that children get; where it is zero they keep their own. A grid needs it.
  Vector2 cellSize;
  int columns = 0;  // of a grid; 0 takes as many as fit
  // Gives its own rectangle the size that the children need.
  bool fitWidth = false;
  bool fitHeight = false;
  // Gives texts the size that they need.
  bool fitTexts = false;
  // Becomes smaller as a whole when its children need more room than it has, towards its pivot.
  bool shrinks = false;

  // Lays out this group and those below it at once; sizes can be read right after.
  void LayOutNow();
  // The engine's part of a frame. Groups in which nothing changed leave their children alone, so
  // that tweens can move them.
  static void LayOutAll();

 private:
  struct Line;
  void LayOut(bool always);
  static void LayOutGroupsIn(SceneObject& below, bool always);
  std::vector<SceneObject*> Shown() const;
  std::vector<Line> Lines(const std::vector<SceneObject*>& shown) const;
  void Fit(Vector2 needed);
  void Place(const std::vector<Line>& lines, Vector2 needed);

  std::vector<float> laidOut;  // what the last layout rested on
};
