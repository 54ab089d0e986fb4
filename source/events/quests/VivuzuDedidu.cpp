/*
 * Draws the booster jars as a rack that is built once from a template, one jar for each step, and
 * then only adjusted. ShowStep sets glass, arrow, wheel and scroll position at once for a given
 * step, while Move plays the way to the next or previous one. Move needs the jars that ShowStep
 * has built, so the widget must be shown first. Neither changes the saved step; only the
 * developers' buttons do that, through QuestManagerV2.
 */
#include "events/quests/VivuzuDedidu.h"

#include <algorithm>
#include <ranges>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/Settings.h"

template struct Registered<VivuzuDedidu>;

namespace {

constexpr float betweenShelves = 430.8f;

// "bomb:2" are two pictures, "moves:2" is one that tells the number.
std::vector<std::string> PicturesOf(int step) {
  // Step 10 brings "bomb:2", "drill:1" and "moves:3", which become four pictures: bomb, bomb,
  // drill and moves_3_icon. Steps below 1 give none, and one beyond the last row makes `at` throw.
  std::vector<std::string> pictures;
  if (step < 1) return pictures;
  const auto& rewards = QuestManagerV2::Rewards(QuestManagerV2::QuestType::VivuzuDedidu);
  for (const std::string& booster : rewards.at(static_cast<std::size_t>(step - 1))) {
    const std::vector<std::string> parts = Utilities::Split(booster, ":");
    if (parts.front() == "moves")
      pictures.push_back("moves_" + parts.back() + "_icon");
    else
      pictures.insert(pictures.end(), static_cast<std::size_t>(Utilities::ParseNumber(parts.back())), parts.front());
  }
  return pictures;
}

void ShowGlass(const SceneObject& jar, bool isShown) {
  for (const char* glass : {"Glass Back", "Glass Front"}) jar.Find(glass)->SetActive(isShown);
}

}  // namespace

void VivuzuDedidu::Describe(Fields& f) {
  QuestWidget::Describe(f);
  f("scrollRect", scrollRect)("jarTemplate", jarTemplate)("arrowGO", arrowGO)("wheelGO", wheelGO);
  f("seasonalBubbleContainerRT", seasonalBubbleContainerRT)("testing", testing);
}

void VivuzuDedidu::FillRack() {
  FillRows(*jarTemplate, std::views::iota(1, QuestManagerV2::TotalStep(quest) + 1), [this](SceneObject& jar, int step) {
    // Each jar stands a whole number of shelves above the template's place: step 1 adds nothing,
    // step 3 adds 861.6.
    jar.Rect()->anchoredPosition.y += betweenShelves * static_cast<float>(step - 1);
    boostersContainers.push_back(&jar);
    jar.Find("Number")->GetBelow<Text>()->SetText(std::to_string(step));
    ShowBoosters(jar, step);
  });
  // The jars have just been added to the rack, so arrow and wheel are moved behind them in the
  // order again.
  arrowGO->PutLast();
  wheelGO->PutLast();
}

// The number of pictures picks both the layout and the size: one stands alone at 172, four share
// the jar at 126 each. `places` and `sizes` must therefore have the same number of entries.
// Pictures beyond the fourth would land on the last place. Without pictures the callback doesn't
// run, so `count - 1` is never used with a count of 0.
void VivuzuDedidu::ShowBoosters(const SceneObject& jar, int step) {
  static const std::vector<std::vector<Vector2>> places{
      {{0, 0}}, {{-62, -6}, {62, -6}}, {{-60, -22}, {62, -16}, {0, 88}}, {{-60, -26}, {60, -26}, {-56, 82}, {56, 82}}};
  constexpr float sizes[]{172, 150, 134, 126};
  const std::vector<std::string> pictures = PicturesOf(step);
  const std::size_t count = std::min(pictures.size(), places.size());
  std::size_t next = 0;
  FillRows(*jar.Find("Boosters/Booster"), pictures, [&](SceneObject& booster, const std::string& picture) {
    booster.Get<Image>()->sprite = Sprite::Find(picture);
    booster.Rect()->SetSize({sizes[count - 1], sizes[count - 1]});
    booster.Rect()->anchoredPosition = places[count - 1][std::min(next++, count - 1)];
  });
}

void VivuzuDedidu::ShowStep(int step) {
  if (boostersContainers.empty()) FillRack();
  testing->SetActive(Settings::Get().cheatActivate);
  // Index 0 is the jar of step 1, so at step 3 the indices 0 to 2 stand open and index 3 is the
  // first under glass.
  for (std::size_t i = 0; i < boostersContainers.size(); ++i)
    ShowGlass(*boostersContainers[i], static_cast<int>(i) >= step);
  // The marks are moved by the difference to the step shown before, not set to a fixed height.
  // That is why shownStep must be updated right after, or a second call would add the same way
  // again.
  for (SceneObject* mark : {arrowGO, wheelGO})
    mark->Rect()->anchoredPosition.y += betweenShelves * static_cast<float>(step - shownStep);
  shownStep = step;
  ScrollToPosition(step, 0);
  const SeasonalManager* season = &Season();
  seasonalBubbleContainerRT->SetActive(Season().IsActiveAndCanClaim("monday"));
  seasonalBubbleContainerRT->GetBelow<Text>()->SetText("<sprite name=seasonal_coupon> x" +
                                                       std::to_string(season->MONDAY_FUNDAY_REWARD));
}

// The last jar that was reached stands lowest.
void VivuzuDedidu::ScrollToPosition(int step, float seconds) {
  const SceneObject *content = scrollRect->content, *rack = jarTemplate->Parent();
  // What the view can't show at once is the whole way that scrolling can take. A position of 1 is
  // the end of that way, so the height of the shelves below is divided by it. With a scale of 1,
  // step 3 has 861.6 below it; if 3000 are out of view, that gives about 0.29. The lower bound of
  // 1 avoids a division by zero when everything fits, and the upper one stops at the top.
  const float height = content->Rect()->Size().y - scrollRect->object->Rect()->Size().y;
  const float below = betweenShelves * rack->LocalScale().y * static_cast<float>(std::max(step - 1, 0));
  const float from = scrollRect->NormalizedPosition().y, to = std::min(below / std::max(height, 1.f), 1.f);
  if (seconds <= 0) return scrollRect->SetNormalizedPosition({0, to});
  TweenValue(scrollRect, from, to, seconds, [this](float part) { scrollRect->SetNormalizedPosition({0, part}); });
}

Routine<> VivuzuDedidu::Move(bool isWon) {
  co_await Seconds(0.5f);
  // The result isn't counted yet, so Step() still tells where the player stood before the level.
  const int before = Step(), step = std::clamp(before + (isWon ? 1 : -1), 0, QuestManagerV2::TotalStep(quest));
  // A win on the top shelf or a loss below the first one moves nothing.
  if (step == before) co_return;
  // The higher of both steps names the jar that changes: from 3 to 4 it is opened, from 4 to 3 it
  // is closed, and both times it is jar 4 at index 3.
  const Ref<SceneObject> jar = boostersContainers.at(static_cast<std::size_t>(std::max(step, before) - 1));
  const Ref<SceneObject> back = jar->Find("Glass Back"), front = jar->Find("Glass Front");
  ScrollToPosition(step, 1);
  const float way = betweenShelves * (isWon ? 1.f : -1.f);
  TweenRotation(wheelGO, isWon ? 360.f : -360.f, 1);
  TweenAnchoredY(wheelGO, wheelGO->Rect()->anchoredPosition.y + way, 1);
  // Won, the glass is lifted off once the arrow has come; lost, it comes down before that leaves.
  constexpr float lift = 250;
  for (const Ref<SceneObject>& glass : {back, front}) {
    const float place = glass->Rect()->anchoredPosition.y;
    glass->SetActive(true);
    if (!isWon) glass->Rect()->anchoredPosition.y = place + lift;
    // The delay after a win is as long as the arrow's way of one second, so the glass rises when
    // the arrow has arrived. The half second awaited further down covers that lift before the
    // glass is switched off.
    TweenAnchoredY(glass, isWon ? place + lift : place, 0.5f).Delay(isWon ? 1 : 0).Ease(Ease::InOutSine);
  }
  co_await TweenAnchoredY(arrowGO, arrowGO->Rect()->anchoredPosition.y + way, 1);
  if (!isWon) co_return;
  Sparkle(*jar);
  co_await Seconds(0.5f);
  ShowGlass(*jar, false);
}

// --- Buttons

void VivuzuDedidu::OnButtonClicked(std::string_view name) {
  QuestWidget::OnButtonClicked(name);
  if (name == "seasonal") ShowWhereCouponsWait();
  if ((name == "max" || name == "min") && Settings::Get().cheatActivate) {
    // As many rounds as there are steps reach either end from anywhere. The result must be set
    // anew each time, because UpdateStep clears it.
    for (int level = 0; level < QuestManagerV2::TotalStep(quest); ++level) {
      QuestManagerV2::Instance().UpdateQuestStatus(name == "max" ? 1 : 2);
      QuestManagerV2::Instance().UpdateStep(quest);
    }
    ShowStep(Step());
  }
}

// The bubble leaves the view of the uppermost jar free on the way.
void VivuzuDedidu::ShowWhereCouponsWait() {
  // The bubble fades out, the rack scrolls to the top in one second, and the delay of the same
  // length brings the bubble back on arrival.
  constexpr float fade = 0.3f, way = 1;
  TweenAlpha(seasonalBubbleContainerRT, 0, fade);
  ScrollToPosition(QuestManagerV2::TotalStep(quest), way);
  TweenAlpha(seasonalBubbleContainerRT, 1, fade).Delay(way);
}

std::string VivuzuDedidu::Help() const {
  return outside->translate("boosterjars_help",
                            "Booster Jars give you boosters at the start of every level. Each win leads one shelf up, "
                            "each loss one down.");
}
