#pragma once

#include "engine/Component.h"

class ClipPlayer;
class Text;

// Covers the change from one scene to the next.
class LoadingController final : public Component {
 public:
  void Describe(Fields& f) override;

  void playAnimIn();
  void playAnimOut();
  bool IsAnimating() const;

  Ref<ClipPlayer> animationController;
  // Comes late, so that short changes don't flash a text.
  Ref<Text> loadingText;
};
