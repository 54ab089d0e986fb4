/*
 * Turns a rating into a strip of five stars uncovered by a mask, with a number beside it. CountUp
 * calls Show with rising values, and Show compares each with the last one shown to find the stars
 * that have just been filled.
 */
#include "freedecor/contest/StarRating.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Utilities.h"

template struct Registered<StarRating>;

void StarRating::Describe(Fields& f) { f("mask", mask)("strip", strip)("starRateText", starRateText); }

std::string StarRating::Format(float stars) {
  // The small addition makes up for float error: 2.3f is really 2.29999995, which would otherwise
  // be cut to 2.29. 4.999 still gives 4.99.
  const double cut = std::floor(static_cast<double>(stars) * 100 + 0.0001) / 100;
  return Utilities::WithDecimalPoint(types::WriteNumber(static_cast<float>(cut)));
}

void StarRating::Show(float stars) {
  constexpr float all = 5;
  // A star's last tip is so small that 2.97 would pass for three.
  constexpr float mostOfUnfinished = 0.75f;
  const float full = std::floor(stars);
  // For 2.97 this is 2.75 / 5, or 55 % of the strip.
  const float width = strip->Rect()->Size().x * (full + std::min(stars - full, mostOfUnfinished)) / all;
  mask->Rect()->SetSize({width, mask->Rect()->Size().y});
  for (int star = 1; star <= static_cast<int>(all); ++star)
    if (shown < static_cast<float>(star) && stars >= static_cast<float>(star))
      PunchScale(strip->Children().at(static_cast<std::size_t>(star - 1)), {0.25f, 0.25f}, 0.3f, 4).RealTime();
  if (starRateText) starRateText->SetText(Format(stars));
  shown = stars;
}

void StarRating::CountUp(float stars) {
  constexpr float secondsForEach = 0.2f;
  // Time grows with the rating: 3.5 stars take 0.7 seconds.
  TweenValue(object, 0, stars, stars * secondsForEach, [self = Ref(this)](float value) {
    if (self) self->Show(value);
  }).RealTime();
}
