/*
 * Draws a streak of wins as cookies in a jar and animates the arrival of a new one. ShowStep sets
 * the whole view for a given step, while Move opens the lid, drops cookies, calls ShowStep with
 * the next step and closes the lid again. The quest's step and total come from outside, and the
 * widget stores neither.
 */
#include "events/quests/DivevidUzaziruvu.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Color.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/AudioManager.h"

template struct Registered<DivevidUzaziruvu>;

void DivevidUzaziruvu::Describe(Fields& f) {
  QuestWidget::Describe(f);
  f("progressText", progressText)("cookiesBlocks", cookiesBlocks)("shiny", shiny)("lid", lid)("falling", falling);
  f("seasonTooltip", seasonTooltip);
}

// The places of cookies to come stay pale.
void DivevidUzaziruvu::ShowStep(int step) {
  // The loop below goes by the places in the jar, while the total serves the text, the colour and
  // the shine. At step 3 the places 0, 1 and 2 are opaque.
  const int total = QuestManagerV2::TotalStep(quest);
  for (std::size_t i = 0; i < cookiesBlocks.size(); ++i)
    cookiesBlocks[i]->Get<Image>()->color.a = static_cast<int>(i) < step ? 1 : 0.3f;
  progressText->SetText(std::to_string(step) + " / " + std::to_string(total));
  progressText->color = step == total ? Color::Parse("#FFD75A", {}) : Color();
  shiny->SetActive(step == total);
  seasonTooltip->SetActive(Season().IsActiveAndCanClaim("whoopee"));
  seasonTooltip->Find("Coupons")->Get<Text>()->SetText("<sprite name=seasonal_coupon> x" +
                                                       std::to_string(SeasonalManager::WHOOPEE_WEDNESDAY_REWARD));
}

// The lid flies off, out of the way, and cookies fall to the place of the new one.
Routine<> DivevidUzaziruvu::Move(bool isWon) {
  co_await Seconds(0.5f);
  // Taken as the count before this win: the cookie falls to the place with this index, and step +
  // 1 is shown afterwards. A lost level or a full jar has no animation.
  const int step = Step();
  if (!isWon || step >= QuestManagerV2::TotalStep(quest)) co_return;
  // Remembered so that the lid returns to exactly where it was.
  const float closed = lid->Rect()->anchoredPosition.y;
  // Not awaited, so the lid turns while it rises.
  TweenRotation(lid, 24, 0.3f);
  co_await TweenAnchoredY(lid, closed + 900, 0.3f).Ease(Ease::OutBack);
  // The index of the first pale place: at step 2 it is the third. at() throws if the jar has fewer
  // places than the quest has steps.
  const Vector2 place = cookiesBlocks.at(static_cast<std::size_t>(step))->LocalPosition();
  constexpr int count = 5;
  for (int i = 0; i < count; ++i) {
    SceneObject* cookie = CopyRow(*falling);
    cookie->SetActive(true);
    // Each copy starts 0.1 seconds after the one before and destroys itself on landing, so the
    // template stays for the next win.
    TweenPosition(cookie, place, 0.6f).Delay(0.1f * static_cast<float>(i)).Ease(Ease::InQuad).OnDone(this, [cookie] {
      AudioManager::PlayEffect("prize_tween");
      cookie->Destroy();
    });
  }
  // The first cookie lands now, and the count changes with it.
  co_await Seconds(0.6f);
  ShowStep(step + 1);
  PunchScale(progressText->object, {0.5f, 0.5f}, 0.6f, 1);
  // The last cookie lands 1.0 seconds after the start, and this wait ends at 1.1, so the lid
  // doesn't close on falling cookies.
  co_await Seconds(0.1f * count);
  TweenRotation(lid, 0, 0.3f);
  co_await TweenAnchoredY(lid, closed, 0.3f).Ease(Ease::InSine);
  Sparkle(*progressText->object);
}

std::string DivevidUzaziruvu::Help() const {
  return Step() > 0 ? outside->translate("cookie_rush_help_2",
                                         "The Cookie Jar is at work: boosters are waiting at the start of each level!")
                    : outside->translate("cookierush_help",
                                         "Each win in a row is a cookie, and cookies bring boosters to the start of "
                                         "each level. A lost level empties the jar.");
}

std::string DivevidUzaziruvu::Deadline(const std::string& time) const {
  return Utilities::Replace(outside->translate("seasonal_decor_announcement_3", "Ends in {0}"), "{0}", time);
}
