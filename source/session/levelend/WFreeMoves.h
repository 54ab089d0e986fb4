#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

// Offers moves for a short film to who gave a level up. Who has lost often gets boosters too.
class WFreeMoves final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name);

  // Shown for what the film brings.
  Ref<SceneObject> plus2MovesBGRT;
  Ref<SceneObject> plus5MovesRT;
  Ref<SceneObject> plus1RT;
  Ref<SceneObject> drillBGRT;
  Ref<SceneObject> plus2RT;
  Ref<SceneObject> batteryBGRT;

 private:
  struct Gift {
    int moves;
    std::vector<std::string> boosters;
  };
  static Gift GiftFor(int failures);
  // The film was watched. It belongs to the level: the window may have gone.
  static void AdsGranted();
  static void CloseThis();
};
