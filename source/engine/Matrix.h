#pragma once

#include "engine/Vector2.h"

// Moves, turns and scales points of the plane: x' = a x + c y + tx, y' = b x + d y + ty.
struct Matrix {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  static Matrix Pose(Vector2 position, float degrees, Vector2 scale) {
    const Vector2 right = Vector2{scale.x, 0}.Rotated(degrees), up = Vector2{0, scale.y}.Rotated(degrees);
    return {right.x, right.y, up.x, up.y, position.x, position.y};
  }

  Vector2 operator*(Vector2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // First the right one, then this one.
  Matrix operator*(const Matrix& m) const {
    const Vector2 right = Turn({m.a, m.b}), up = Turn({m.c, m.d}), at = *this * Vector2{m.tx, m.ty};
    return {right.x, right.y, up.x, up.y, at.x, at.y};
  }
  // Turns and scales a length, without moving it.
  Vector2 Turn(Vector2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
  // A flat matrix (scale 0) has no inverse: all points then lead to its origin.
  Matrix Inverse() const {
    const float area = a * d - b * c;
    if (area == 0) return {0, 0, 0, 0, 0, 0};
    const Matrix m{d / area, -b / area, -c / area, a / area, 0, 0};
    const Vector2 at = m.Turn({-tx, -ty});
    return {m.a, m.b, m.c, m.d, at.x, at.y};
  }
};
