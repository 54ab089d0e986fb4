#pragma once

#include "engine/Component.h"

class GameHelperItem;

// The help page's column: one entry for each kind of obstacle in the level, made when it is shown.
class GameHelperList final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;

  Ref<GameHelperItem> entry;  // copied for each kind
  Ref<SceneObject> list;      // as high as its entries want it, with the page: so the board stays in sight
};
