/*
 * Shows one reusable tooltip bubble and a pool of short texts that move and fade, all built hidden
 * in OnFirstFrame on the top layer canvas. For the bubble the order matters: the texts give its
 * size, the size gives its place, and only then does it fade in. Its fades share one tween id, so
 * a new bubble or a hide ends the old ones. The texts' tweens run in real time under "global", and
 * a shared counter of visible texts decides where the next one stacks.
 */
#include "shell/TooltipManager.h"

#include <algorithm>

#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"

template struct Registered<TooltipManager>;

TooltipManager& Tooltips() { return *Core::Instance()->tooltipManager; }

namespace {

constexpr const char* tweenId = "tooltip";
constexpr float margins = 48;     // of the bubble, left and right together
constexpr float fromEdge = 0.1f;  // of the screen, in the world's units

// How a bubble lies around its target: shares of its size, the place of the arrow on it, and the
// arrow's turn. The target's distance goes the way of the last pair.
struct Geometry {
  Vector2 shift;
  Vector2 anchor;
  float rotation;
  Vector2 away;
};
// Indexed by the value of TooltipArrow, so both must keep the same order. The empty first entry
// stands for AUTO, which ShowTooltip replaces before Place reads the table. With TOP the bubble
// moves down by half its height, and then by the offset.
constexpr Geometry geometries[] = {
    {},
    {{0, -0.5f}, {0.5f, 1}, 180, {0, -1}},      // TOP
    {{0.4f, -0.5f}, {0.1f, 1}, 180, {0, -1}},   // TOP_LEFT
    {{-0.4f, -0.5f}, {0.9f, 1}, 180, {0, -1}},  // TOP_RIGHT
    {{0, 0.5f}, {0.5f, 0}, 0, {0, 1}},          // BOTTOM
    {{0.4f, 0.5f}, {0.1f, 0}, 0, {0, 1}},       // BOTTOM_LEFT
    {{-0.4f, 0.5f}, {0.9f, 0}, 0, {0, 1}},      // BOTTOM_RIGHT
    {{-0.5f, 0}, {1, 0.5f}, 90, {1, 0}},        // LEFT
    {{-0.5f, -0.3f}, {1, 0.8f}, 90, {1, 0}},    // LEFT_TOP
    {{-0.5f, 0.3f}, {1, 0.2f}, 90, {1, 0}},     // LEFT_BOTTOM
    {{0.5f, 0}, {0, 0.5f}, -90, {-1, 0}},       // RIGHT
    {{0.5f, -0.3f}, {0, 0.8f}, -90, {-1, 0}},   // RIGHT_TOP
    {{0.5f, 0.3f}, {0, 0.2f}, -90, {-1, 0}},    // RIGHT_BOTTOM
};

// The bubble hangs below what lies high on the screen, and its arrow keeps it inside.
TooltipArrow ArrowFor(Vector2 target) {
  // Counts on the order in TooltipArrow: plain, then LEFT, then RIGHT. A target at (5, 3) gives
  // TOP + 2, which is TOP_RIGHT, so the bubble lies below it and reaches to the left. A target at
  // height 0 counts as low.
  const int row = static_cast<int>(target.y > 0 ? TooltipArrow::TOP : TooltipArrow::BOTTOM);
  return static_cast<TooltipArrow>(row + (target.x < -4 ? 1 : target.x > 4 ? 2 : 0));
}

}  // namespace

void TooltipManager::OnFirstFrame() {
  SceneObject* canvas = Core::Instance()->topLayerCanvasGO;
  SceneObject* info = Templates::Make("AllScene/Floating Text", canvas);
  textPool = ObjectPool::Make("Got Something Text Pool", info, 20, canvas);
  textPool->object->PutFirst();
  info->SetActive(false);

  tooltipWidget = Templates::Make("AllScene/Tooltip Widget", canvas);
  tooltipWidget->PutFirst();
  tooltipWidget->SetActive(false);
  Core::globalTweens->push_back(tweenId);
}

bool TooltipManager::IsShowing() const { return tooltipWidget && tooltipWidget->IsActiveInTree(); }

void TooltipManager::HideTooltipImmediately() {
  // A hide may be asked for before the first frame has made the widget.
  if (!tooltipWidget) return;
  Tweens::Kill(tweenId);
  tooltipWidget->SetActive(false);
  tooltipWidget->Get<CanvasGroup>()->alpha = 0;
}

void TooltipManager::ShowTooltip(std::string_view title, std::string_view desc, Vector2 position,
                                 TooltipArrow tooltipArrow, float width, float tooltipOffset, float tooltipDuration,
                                 TooltipTheme theme) {
  // The last bubble's delayed fade would otherwise go on and hide the new one.
  Tweens::Kill(tweenId);
  // Takes width by reference, so each call wraps the text at the current width. It returns the
  // number of lines, by which the loop below decides whether to widen.
  const auto setText = [&](const char* name, std::string_view text) {
    SceneObject* line = tooltipWidget->FindBelow(name);
    line->SetActive(!text.empty());
    line->Rect()->SetSize({width - margins, 0});
    line->Get<Text>()->SetText(text);
    Utilities::CheckArabicMultiline(line->Get<Text>());
    return line->Get<Text>()->LineCount();
  };
  tooltipWidget->SetActive(true);
  // A long text makes it wider than asked for, else it would be a column of torn words.
  constexpr int mostLines = 4;
  // Limits when widening stops, not the final width: from 200 the sixth step gives about 597,
  // which is still below 600, so a seventh can reach about 717.
  constexpr float widest = 600;
  while (setText("Tooltip Text", desc) > mostLines && width < widest) width *= 1.2f;
  // Only now, as the loop may have changed the width that the title has to share.
  setText("Tooltip Title Text", title);
  // The width has to stand before the layout runs; the height is then taken from the laid out
  // texts.
  tooltipWidget->Rect()->SetSize({width, 0});
  auto* texts = tooltipWidget->GetBelow<LayoutGroup>();
  texts->LayOutNow();
  tooltipWidget->Rect()->SetSize({width, texts->object->Rect()->Size().y});
  Paint(theme);
  Place(position, tooltipArrow == TooltipArrow::AUTO ? ArrowFor(position) : tooltipArrow, tooltipOffset);

  tooltipWidget->Get<CanvasGroup>()->alpha = 0;
  TweenAlpha(tooltipWidget, 1, 0.5f).Id(tweenId);
  // The delay counts from the call, not from the end of the fade-in: with 4 seconds the bubble is
  // gone after 4.5.
  TweenAlpha(tooltipWidget, 0, 0.5f).Delay(tooltipDuration).Id(tweenId).OnDone(this, [this] {
    tooltipWidget->SetActive(false);
  });
}

void TooltipManager::Paint(TooltipTheme theme) {
  const bool isDark = theme == TooltipTheme::Black;
  const Color paper = isDark ? Color::Parse("#35204A", {}) : Color();
  // Each image below the widget takes the same colour, so a picture added there would be tinted,
  // too.
  for (Image* image : tooltipWidget->GetAllBelow<Image>(true)) image->color = paper;
  tooltipWidget->FindBelow("Tooltip Text")->Get<Text>()->color = isDark ? Color() : Color::Parse("#4A2A5C", {});
  tooltipWidget->FindBelow("Tooltip Title Text")->Get<Text>()->color = Color::Parse(isDark ? "#FFBE1F" : "#C92F45", {});
}

void TooltipManager::Place(Vector2 target, TooltipArrow arrow, float offset) {
  const Geometry& geometry = geometries[static_cast<int>(arrow)];
  // Sizes are in the canvas's units and positions in the world's, hence the division here and the
  // multiplication for the arrow below.
  const Vector2 size = tooltipWidget->Rect()->Size() / Camera::canvasUnits;
  const Vector2 place = target + geometry.shift * size + geometry.away * offset;
  // Above or below its target it stays on the screen, and only its arrow stands there.
  const float room = std::max(0.f, (Screen::Size().x / Camera::canvasUnits - size.x) / 2 - fromEdge);
  // How far the bubble would pass the edge. With room 3 and place.x 3.5 it is 0.5: the bubble goes
  // back to 3, and the arrow moves 0.5 the other way to stay at the target. Bubbles beside their
  // target aren't shifted.
  const float beyond = geometry.away.x == 0 ? place.x - std::clamp(place.x, -room, room) : 0;
  tooltipWidget->SetPosition(place - Vector2{beyond, 0});
  SceneObject* pointer = tooltipWidget->FindBelow("Tooltip Arrow");
  pointer->Rect()->anchorMin = pointer->Rect()->anchorMax = geometry.anchor;
  // Away from the round corners, along its edge.
  const auto inwards = [](float share) { return share == 0 || share == 1 ? 0 : (0.5f - share) * 70; };
  // An anchor of 0.1 gives (0.5 - 0.1) * 70 = 28 units to the right and 0.9 gives 28 to the left;
  // 0, 0.5 and 1 give none.
  pointer->Rect()->anchoredPosition = {inwards(geometry.anchor.x) + beyond * Camera::canvasUnits,
                                       inwards(geometry.anchor.y)};
  pointer->SetRotation(geometry.rotation);
}

void TooltipManager::KillAllTweenAndDeactive() {
  if (!textPool) return;
  for (const SceneObject* shown : textPool->object->Children()) Tweens::Kill(shown);
  textPool->HideAll();
  // Set back as a whole, since the texts were all hidden here and not by the end of their own
  // movement.
  totalGotSomethingTextVisible = 0;
}

void TooltipManager::ShowGotSomethingText(std::string_view text, Vector2 position, Color color, float fontSize,
                                          float showDuration, bool top, float width) {
  if (!textPool) return;
  SceneObject* shown = textPool->Take(position);
  // The origin means "no place given": the first text stands at 50, the second at 20, the third at
  // -10. The counter is read before this text is added to it.
  if (position == Vector2()) shown->SetLocalPosition({0, 50 - 30 * static_cast<float>(totalGotSomethingTextVisible)});
  auto* label = shown->GetBelow<Text>();
  label->object->Rect()->SetSize({width, 100});
  label->fontSize = fontSize;
  label->color = color;
  label->SetText(text);
  constexpr Vector2 margin{60, 24};
  // Needs the final font size and text, from which the preferred size comes.
  shown->Find("Plate")->Rect()->SetSize(label->PreferredSize() + margin);
  // The object comes from the pool, where its last use left it faded out.
  shown->Get<CanvasGroup>()->alpha = 1;
  ++totalGotSomethingTextVisible;
  shown->SetLocalScale(0.6f);
  TweenScale(shown, 1, 0.25f).Ease(Ease::OutBack).Id("global").RealTime();
  // For 2 seconds the text waits 1.4 and fades for 0.4, so it is gone at 1.8, before the movement
  // ends and hides the object. Longer shows still start to fade after 2 seconds.
  const float timeToRead = std::min(2.f, showDuration * 0.7f);
  TweenAlpha(shown, 0, showDuration * 0.2f).Delay(timeToRead).Id("global").RealTime();
  TweenY(shown, shown->LocalPosition().y + (top ? 100 : -100), showDuration)
      .Ease(Ease::OutExpo)
      .Id("global")
      .RealTime()
      .OnDone(this, [this, shown] {
        shown->SetActive(false);
        totalGotSomethingTextVisible = std::max(0, totalGotSomethingTextVisible - 1);
      });
}

void TooltipManager::EndGains() {
  if (!textPool) return;
  // Only the fade is added. The movement runs on, and its end hides the object and lowers the
  // counter.
  for (SceneObject* shown : textPool->object->Children())
    if (shown->IsActive()) TweenAlpha(shown, 0, 0.15f).Id("global").RealTime();
}
