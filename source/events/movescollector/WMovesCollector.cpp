/*
 * Draws the targets along a bar, lets the player claim the reached ones and hides the close button
 * while one is claimable. Targets and count are copied at the first frame, and the rows go by the
 * same index as the targets. Claim marks are read live from MovesCollector, so a click claims
 * there first and then redraws its row from the new mark. The text with the time left is refreshed
 * repeatedly and follows the live event, not the copies.
 */
#include "events/movescollector/WMovesCollector.h"

#include <algorithm>
#include <any>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Slider.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/EventPanel.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WMovesCollector>;

void WMovesCollector::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("timeLeftText", timeLeftText)("descText", descText)("closeButton", closeButton)("progressSlider", progressSlider);
  f("rewardTemplateRT", rewardTemplateRT)("window", window);
}

// The cast throws for data of another type, so whoever opens the window has to pass a
// WMovesCollectorData.
void WMovesCollector::InitWithData(const std::any& data) { initData = std::any_cast<WMovesCollectorData>(data); }

void WMovesCollector::OnFirstFrame() {
  targets = MovesCollector::Instance().Targets();
  moves = MovesCollector::Instance().currentMovesCount();
  FillRows(*rewardTemplateRT, targets, [this](SceneObject& item, const MovesCollector::Target&) {
    // Added before ShowTarget runs, so the row's index is the new size less one and matches its
    // target.
    rewardList.push_back(&item);
    ShowTarget(item, rewardList.size() - 1);
  });
  progressSlider->SetValue(static_cast<float>(moves) /
                           static_cast<float>(std::max(MovesCollector::Instance().LastTarget(), 1)));
  // Finds the first target above the count, which relies on ascending targets. With 20 moves and
  // targets of 10, 25 and 40 it is 25, and the text asks for 5 more.
  const auto next = std::ranges::find_if(targets, [this](const auto& target) { return target.moves > moves; });
  SetText(*descText, next == targets.end()
                         ? outside->translate("congratulations", "Congratulations")
                         : Utilities::Replace(outside->translate("moves_friday_desc",
                                                                 "Moves to save in won levels for the next prize: {0}"),
                                              "{0}", std::to_string(next->moves - moves)));
  // Decides whether the close button is active, which the size below depends on.
  CheckCloseButton();
  constexpr float roomForClaims = 110;
  // With nothing to claim the room for the claim buttons is cut off. This happens once, so the
  // window keeps its height when the last claim is made.
  if (closeButton->object->IsActive()) window->SetSize(window->Size() - Vector2{0, roomForClaims});
  Repeat(this, 0, 1, [this] { UpdateView(); }).RealTime();
}

// Each stands at its place on the bar. Two rewards need a plate twice as wide.
void WMovesCollector::ShowTarget(SceneObject& item, std::size_t index) {
  const MovesCollector::Target& target = targets[index];
  // The share of the last target sets the place: on a bar 600 wide, a target of 25 out of 50
  // stands at 300.
  const float way = item.Parent()->Rect()->Size().x;
  item.Rect()->anchoredPosition.x =
      way * static_cast<float>(target.moves) / static_cast<float>(std::max(MovesCollector::Instance().LastTarget(), 1));
  item.Find("Moves Target")->Get<Text>()->SetText(std::to_string(target.moves));
  SceneObject* plate = item.Find("Reward");
  if (target.rewards.size() > 1) plate->Rect()->SetSize({300, plate->Rect()->Size().y});
  // Read anew on each call, since a claim draws the same row again.
  const bool isClaimed = MovesCollector::Instance().IsClaimed(index), canClaim = CanClaim(index);
  FillRows(*plate->Find("Images/Image"), target.rewards, [&](SceneObject& cell, const RegularData& reward) {
    RewardView::Fill(cell, reward);
    if (!isClaimed) return;
    cell.FindBelow("Icon")->Get<Image>()->sprite = Sprite::Find("clear_icon");
    cell.FindBelow("Amount")->SetActive(false);
  });
  for (SceneObject* part : {plate, plate->Find("Arrow")})
    part->Get<Image>()->color = canClaim ? Color() : Color::Parse("#808080", {});
  item.Find("Glow")->SetActive(canClaim);
  plate->Find("Badge")->SetActive(canClaim);
  SceneObject* claim = item.Find("Claim Button");
  claim->SetActive(canClaim);
  // The row is drawn again after a claim, so the earlier handler goes first. Otherwise one click
  // would run two.
  claim->Get<Button>()->clicked.Remove(this);
  claim->Get<Button>()->clicked.Add(this, [this, index] { OnRewardClick(index); });
}

// The count is the one from the opening, but the mark is live: what PayLeft has paid meanwhile
// can't be claimed again.
bool WMovesCollector::CanClaim(std::size_t index) const {
  return moves >= targets[index].moves && !MovesCollector::Instance().IsClaimed(index);
}

void WMovesCollector::CheckCloseButton() {
  bool isOneLeft = false;
  for (std::size_t i = 0; i < targets.size(); ++i) isOneLeft |= CanClaim(i);
  closeButton->object->SetActive(!isOneLeft);
}

void WMovesCollector::OnRewardClick(std::size_t index) {
  // Between drawing and click the target may have been paid, so the condition is tested again.
  if (!CanClaim(index)) return;
  MovesCollector::Instance().Claim(index, targets[index].rewards);
  ShowTarget(*rewardList[index], index);
  PunchScale(rewardList[index]->Find("Reward"), {0.15f, 0.15f}, 0.4f, 2);
  // Comes after the claim, as the new mark may have removed the last reason to hide the button.
  CheckCloseButton();
}

void WMovesCollector::UpdateView() {
  const std::string time = CooldownManager::GetCooldownTextFromTimeLeft(MovesCollector::GetEndDate() - outside->now());
  // The end of the event goes before the praise for claiming all, and the time is shown when
  // neither holds.
  timeLeftText->SetText(!MovesCollector::Instance().IsAnyEventAvailable()
                            ? outside->translate("event_expired_desc", "This event is over")
                        : MovesCollector::Instance().IsAllClaimed()
                            ? outside->translate("event_complete_desc", "You have won them all!")
                            : Utilities::InReadingOrder({outside->translate("time_left", "Time left"), ": ", time}));
}

// Also the back key waits until all is claimed.
void WMovesCollector::OnButtonClick(std::string_view name) {
  if (name == "close" && closeButton->object->IsActive()) CloseWindow();
}

void WMovesCollector::OnWindowClosed() {
  // Outside the home scene the event panel comes back, which the button had slid out. At home the
  // head start window follows if the opener asked for it.
  if (!DecorSceneController::Find())
    EventPanel::Instance().TweenInItem();
  else if (initData.showWindowOnClosed)
    Windows().ShowWindow("Decor/WHeadStartBooster");
}

// --- By itself

static void ShowOnce() {
  static RunState<bool> wasShown;
  // The result of Open is kept, so an attempt that returns false leaves the next one free to try
  // again.
  if (!HomePopUp::IsCalm() && !*wasShown) *wasShown = HomePopUp::Open("Decor/WMovesCollector", WMovesCollectorData{});
}
// Offered while moves can still be won: a full basket doesn't open the window this way.
static const HomePopUp popUp("moves collector", &ShowOnce, [] { return MovesCollector::Instance().CanPopUpWindow(); });
