/*
 * Maps a part of the time to a part of the way, with one formula for each kind of easing. Sine to
 * Back are slow beginnings; Eased turns them round for the Out forms, as 1 - f(1 - t), and InOut
 * joins both halves. Time isn't clamped here, and InCirc has no value beyond 1.
 */
#include "engine/Ease.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float pi = std::numbers::pi_v<float>;

float BounceOut(float t) {
  // Since n is d squared, the first arc reaches exactly 1 at 1 / d, where the next one starts.
  constexpr float n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
  if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
  return t -= 2.625f / d, n * t * t + 0.984375f;
}

// The curve's first half is `in`, its second half the same backwards.
float InOut(float t, float (*in)(float)) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

float Sine(float t) { return 1 - std::cos(t * pi / 2); }
float Quad(float t) { return t * t; }
float Quart(float t) { return t * t * t * t; }
// The power would still be about 0.001 at 0.
float Expo(float t) { return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1)); }
// Dips below 0 first: 0.5 gives 0.25 * (1.35079 - 1.70158), about -0.088.
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }

}  // namespace

float Eased(Ease ease, float t) {
  switch (ease) {
    case Ease::Linear: return t;
    case Ease::InSine: return Sine(t);
    case Ease::OutSine: return 1 - Sine(1 - t);
    case Ease::InOutSine: return InOut(t, Sine);
    case Ease::InQuad: return Quad(t);
    case Ease::OutQuad: return 1 - Quad(1 - t);
    case Ease::InOutQuad: return InOut(t, Quad);
    case Ease::InQuart: return Quart(t);
    case Ease::InOutQuart: return InOut(t, Quart);
    case Ease::InExpo: return Expo(t);
    case Ease::OutExpo: return 1 - Expo(1 - t);
    case Ease::InOutExpo: return InOut(t, Expo);
    case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
    case Ease::InBack: return Back(t);
    case Ease::OutBack: return 1 - Back(1 - t);
    case Ease::InOutBack: return InOut(t, Back);
    case Ease::OutElastic:
      // At 1 the swing would still be off by about 0.0005, so the ends are returned as they are.
      return t <= 0 || t >= 1 ? t : std::pow(2.f, -10 * t) * std::sin((t - 0.075f) * 2 * pi / 0.3f) + 1;
    case Ease::OutBounce: return BounceOut(t);
  }
  return t;
}
