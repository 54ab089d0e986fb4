#pragma once

// How something moves from its start to its end: "In" begins slowly, "Out" ends slowly.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InQuart,
  InOutQuart,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  InBack,
  OutBack,
  InOutBack,
  OutElastic,
  OutBounce,
};
// The part of the way, 0 to 1 (a little more for some), at a part of the time.
float Eased(Ease ease, float part);
