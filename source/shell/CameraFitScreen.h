#pragma once

#include "engine/Component.h"

// Fits the camera on the same object to the shape of the screen, so that what lies in the world keeps
// its place among what lies on canvases.
class CameraFitScreen final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  void ComputeResolution();

  enum class Constraint { Landscape, Potrait };

  // The height that it shows; on screens narrower than the target it keeps the width instead.
  float unitsSize = 11.25f;
  float targetAspect = 16 / 9.f;
  float maxWidth = 24.96f;
  float maxHeight = 24.96f;
  // Which of the two counts when both are exceeded.
  Constraint priorityConstraint = Constraint::Landscape;
};
