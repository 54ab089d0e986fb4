#pragma once

#include "board/StarType.h"
#include "engine/Component.h"

class ClipPlayer;

// Three stars, shown as far as they were reached: in the running level or in the player's best game.
class ScoreStar final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;

  bool GetStar(StarType star);
  static int BestScore(int level);

  bool fromCurrentScore = true;
  Ref<SceneObject> star1;
  Ref<SceneObject> star2;
  Ref<SceneObject> star3;
  Ref<ClipPlayer> anim;
};
