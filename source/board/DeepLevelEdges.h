#pragma once

#include "foundation/kit/ILiveContent.h"

// Mark the upper and the lower end of a deep level's window and follow it.
class DeepLevelEdges final : public ILiveContent {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;

  Ref<SceneObject> top;
  Ref<SceneObject> bottom;

 private:
  void OnLevelStart();
  void OnLevelEnd();
  Routine<> FollowWindow();
  // Both answer true when all is in its place.
  bool Follow(bool immediate);
  bool MoveEdge(SceneObject* edge, float row, bool immediate);
};
