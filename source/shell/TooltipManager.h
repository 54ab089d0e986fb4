#pragma once

#include <string_view>

#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/ObjectPool.h"
#include "engine/Vector2.h"

// Where the arrow sits on the bubble, and so on which side of the target the bubble lies.
enum class TooltipArrow {
  AUTO,
  TOP,
  TOP_LEFT,
  TOP_RIGHT,
  BOTTOM,
  BOTTOM_LEFT,
  BOTTOM_RIGHT,
  LEFT,
  LEFT_TOP,
  LEFT_BOTTOM,
  RIGHT,
  RIGHT_TOP,
  RIGHT_BOTTOM,
};
enum class TooltipTheme { White, Black };

// The one speech bubble that explains what was tapped, and short texts that float up when the player
// gained something. Points are those of the canvases: what lies in the world goes through its camera.
class TooltipManager final : public Component {
 public:
  void OnFirstFrame() override;

  void ShowTooltip(std::string_view title, std::string_view desc, Vector2 position = {},
                   TooltipArrow tooltipArrow = TooltipArrow::AUTO, float width = 200, float tooltipOffset = 0.5f,
                   float tooltipDuration = 4, TooltipTheme theme = TooltipTheme::White);
  bool IsShowing() const;
  void HideTooltipImmediately();

  // From the origin they stack, each lower than the one before.
  void ShowGotSomethingText(std::string_view text, Vector2 position = {}, Color color = {}, float fontSize = 72,
                            float showDuration = 2, bool top = true, float width = 500);
  // They fade at once: something else is to be read now.
  void EndGains();
  void KillAllTweenAndDeactive();

 private:
  void Paint(TooltipTheme theme);
  void Place(Vector2 target, TooltipArrow arrow, float offset);

  Ref<SceneObject> tooltipWidget;
  Ref<ObjectPool> textPool;
  int totalGotSomethingTextVisible = 0;
};

TooltipManager& Tooltips();
