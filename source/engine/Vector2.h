/*
 * Small value arithmetic for points and lengths, passed by copy throughout. The compound operators
 * build on the plain ones, and the length functions on SquaredLength.
 */
#pragma once

#include <cmath>

// A point or a length on the plane, y up.
struct Vector2 {
  float x = 0;
  float y = 0;

  friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
  // Component by component, not a dot product: (2, 3) * (4, 5) is (8, 15).
  friend Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
  friend Vector2 operator/(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
  friend Vector2 operator*(Vector2 a, float b) { return {a.x * b, a.y * b}; }
  friend Vector2 operator*(float b, Vector2 a) { return a * b; }
  friend Vector2 operator/(Vector2 a, float b) { return {a.x / b, a.y / b}; }
  Vector2 operator-() const { return {-x, -y}; }
  Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  Vector2& operator*=(float b) { return *this = *this * b; }
  // Compares exactly, so results of rounding may differ where they look equal.
  friend bool operator==(Vector2, Vector2) = default;

  float SquaredLength() const { return x * x + y * y; }
  float Length() const { return std::sqrt(SquaredLength()); }
  // The same direction with length 1; zero stays zero.
  Vector2 Normalized() const {
    const float length = Length();
    return length > 0 ? *this / length : Vector2{};
  }
  // Counterclockwise for positive degrees, as y points up: (1, 0) turned by 90 is (0, 1), but for
  // rounding.
  Vector2 Rotated(float degrees) const {
    const float angle = degrees * 0.017453293f, c = std::cos(angle), s = std::sin(angle);
    return {x * c - y * s, x * s + y * c};
  }
};

inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }

// The part isn't limited to 0 to 1: from 0 to 10, a part of 1.5 gives 15.
template <class T>
T Lerp(T from, T to, float part) {
  return from + (to - from) * part;
}

// Goes from one value towards another by at most the given step.
float MoveTowards(float from, float to, float step);
// Goes in a straight line. Being there already returns the target before the division by the
// length.
Vector2 MoveTowards(Vector2 from, Vector2 to, float step);
