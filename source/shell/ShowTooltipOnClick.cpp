/*
 * Shows a tooltip when its button is clicked and hides it at the next press elsewhere or when the
 * object is destroyed. A visible picture comes first: its sprite's name is turned into a reward,
 * whose name is the title. Otherwise the given texts are shown, and without any nothing happens.
 * The flag isShown remembers that this object has opened the tooltip.
 */
#include "shell/ShowTooltipOnClick.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"

template struct Registered<ShowTooltipOnClick>;

namespace {

// "tool_box" shows a "tool box"; "party_hat outfit" stands in reward texts as "costume party hat".
std::string RewardOf(std::string sprite) {
  constexpr std::string_view outfit = " outfit";
  std::replace(sprite.begin(), sprite.end(), '_', ' ');
  // Whatever follows the word is dropped as well: "party_hat outfit 2" also becomes "costume party
  // hat".
  const std::size_t end = sprite.find(outfit);
  return end == std::string::npos ? sprite : "costume " + sprite.substr(0, end);
}

std::string TitleOf(const RegularData& reward) {
  return reward.type == RegularType::Chest ? reward.name + " Chest" : Utilities::ToTitleCase(reward.name);
}

}  // namespace

void ShowTooltipOnClick::Describe(Fields& f) {
  f("imageContainingTextureForTooltip", imageContainingTextureForTooltip)("tooltipTitleText", tooltipTitleText);
  f("tooltipDescriptionText", tooltipDescriptionText)("isRawText", isRawText)("tooltipOffsetY", tooltipOffsetY);
  f("tooltipArrowPosition", tooltipArrowPosition);
}

void ShowTooltipOnClick::OnFirstFrame() {
  object->Get<Button>()->clicked.Add(this, &ShowTooltipOnClick::OnClick);
  // Only when nothing at all was set does the object's own image serve. This waits for the first
  // frame, so what is set after creation still counts.
  if (!imageContainingTextureForTooltip && tooltipTitleText.empty() && tooltipDescriptionText.empty())
    imageContainingTextureForTooltip = object->Get<Image>();
}

void ShowTooltipOnClick::OnFrame() {
  // A press on the object itself is left to its button, which shows the tooltip again.
  if (isShown && Input::WentDown() && !Input::IsOver(*object)) Hide();
}

void ShowTooltipOnClick::OnDestroy() { Hide(); }

void ShowTooltipOnClick::OnClick() {
  const Image* image = imageContainingTextureForTooltip;
  // A picture that is hidden or has no sprite doesn't count; the texts get their turn then.
  if (image && image->sprite && image->IsActiveAndEnabled()) {
    const auto rewards = Utilities::ParseRegular(RewardOf(image->sprite->name), ParseRegularFormat::Normal);
    return Show(TitleOf(rewards.at(0)), "");
  }
  const auto textOf = [this](const std::string& text) {
    // The text is the key and also the fallback, so one without a translation appears as it was
    // written.
    return isRawText || text.empty() ? text : outside->translate(text, text);
  };
  if (!tooltipTitleText.empty() || !tooltipDescriptionText.empty())
    Show(textOf(tooltipTitleText), textOf(tooltipDescriptionText));
}

void ShowTooltipOnClick::Show(const std::string& title, const std::string& description) {
  isShown = true;
  Tooltips().ShowTooltip(title, description, object->Position(), tooltipArrowPosition, 200, tooltipOffsetY);
}

void ShowTooltipOnClick::Hide() {
  // Clearing the flag in the same step makes a second call do nothing, as when the object is
  // destroyed after a press elsewhere. An object that showed nothing leaves the shared tooltip
  // alone, and during shutdown it isn't touched.
  if (std::exchange(isShown, false) && !*Core::isQuitting) Tooltips().HideTooltipImmediately();
}
