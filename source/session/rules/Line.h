#pragma once

#include <vector>

#include "board/MeshRenderer.h"

// Draws a line through points of the world, as a ribbon or in pieces.
class Line final : public Component {
 public:
  enum class ConnectionType {
    Thread,  // one ribbon
    Chain,   // a piece from each point to the next
    Brick,   // a piece for each pair of points
  };

  void Describe(Fields& f) override;
  void OnFrame() override;

  void AddPoint(Vector2 point);
  void ChangePoint(int index, Vector2 point);
  void Clear();
  void SetLoop(bool closed);
  // Makes the mesh anew; runs by itself after a change.
  void Refresh();

  ConnectionType type = ConnectionType::Thread;
  int smooth = 0;  // steps of a curve between two points; below 2 it stays straight
  float smoothPower = 0.33f;
  float thickness = 1;
  bool loop = false;
  std::vector<Vector2> points;

 private:
  Vector2 GetPoint(int index, const std::vector<Vector2>& list) const;
  std::vector<Vector2> Smoothed() const;
  void BuildRibbon(Mesh& mesh) const;
  void BuildPieces(Mesh& mesh) const;
  bool changed = true;
};
