#pragma once

#include "board/StarType.h"
#include "engine/Component.h"

class ClipPlayer;
class Image;

// A star of the ring, which lights up when the score reaches it.
class ScoreBarStar final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDestroy() override;

  void Refresh();
  void OnStarGet(StarType star);

  StarType starType = StarType::None;
  bool filled = false;

 private:
  Ref<ClipPlayer> anim;
  Ref<Image> image;
};
