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
  // True when the edge is there.
  bool MoveEdge(SceneObject* edge, float row, bool immediate);
};
