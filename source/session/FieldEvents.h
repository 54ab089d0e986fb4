#pragma once

#include <string_view>

#include "engine/Component.h"

// Where events take part in the level's screen. A feature hangs its templates there: a counter when the board was made,
// jars and cookies when the level is won (Feature.h tells of both moments).
//   SceneObject* score = FieldAssistant::main->events->AddCounter("DecorScene/Tournament Counter");
class FieldEvents final : public Component {
 public:
  void Describe(Fields& f) override;

  // Beside the board while it is played, one next to the other.
  SceneObject* AddCounter(std::string_view path) const;
  // Over the won level, until the player goes on. It fills the screen there.
  SceneObject* AddPrize(std::string_view path) const;

  // When the field was built, and when it has appeared.
  void SetUpWidgets() const;
  void TryShowTooltip() {}

  void StartAnimateIAPChest(bool /*wasFull*/, int /*progressBefore*/) {}
  Routine<> AnimateVivuzuDedidu(Ref<SceneObject> /*parent*/, bool /*won*/) { co_return; }

 private:
  Ref<SceneObject> counters, prizes;
};
