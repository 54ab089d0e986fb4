/*
 * Fills the page of daily rewards from copies of the records that DailyReward hands out. Show does
 * it in one go: the button that claims everything, a row for each reward, then the place of the
 * list. The rules and amounts stay in DailyReward; a row only turns its answers into texts, bars
 * and a button. Taps go back there by id, and a claim made in a row is then reported to the WBonus
 * above.
 */
#include "events/daily/DailyRewardWindow.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "events/daily/DailyReward.h"
#include "events/daily/WBonus.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"

template struct Registered<DailyRewardWindow>;

void DailyRewardWindow::Describe(Fields& f) {
  f("rewardItemTemplate", rewardItemTemplate)("claimBtn", claimBtn)("list", list);
}

void DailyRewardWindow::Show() {
  const std::vector<DailyRewardItem> active = DailyReward::GetAllActiveDailyReward();
  claimBtn->SetActive(DailyReward::AnyRewardToClaim());
  FillRows(*rewardItemTemplate, active,
           [this](SceneObject& row, const DailyRewardItem& reward) { FillRow(row, reward); });
  constexpr float many = 66, one = -36;  // a single row lies in the middle
  // An empty list takes the place of a single row.
  list->Rect()->anchoredPosition.y = active.size() > 1 ? many : one;
}

void DailyRewardWindow::FillRow(SceneObject& row, const DailyRewardItem& reward) {
  const auto show = [&row](const char* name, const std::string& text) {
    Text* line = row.FindBelow(name)->Get<Text>();
    line->SetText(text);
    Utilities::CheckArabicMultiline(line);
  };
  show("Title", outside->translate(reward.id, Utilities::ToTitleCaseWithSpaces(reward.id)));
  show("Description", Utilities::WithValue(outside->translate("reward_per_day", "Reward / Day"),
                                           DailyReward::GetDailyRewardString(reward)) +
                          "\n" +
                          Utilities::WithValue(outside->translate("reward_left", "Reward(s) left"),
                                               DailyReward::GetRewardLeftString(reward)));
  show("Day", Utilities::Replace(outside->translate("day_txt", "Day {0}"), "{0}", DailyReward::GetDayString(reward)));
  row.FindBelow("Claimed")->Get<Slider>()->SetValue(DailyReward::ClaimedPart(reward));
  row.FindBelow("Unclaimed")->Get<Slider>()->SetValue(DailyReward::PartWithDue(reward));
  const Sprite* picture = Core::Instance()->PictureOf(reward.id);
  // A reward without a picture of its own shows the one for gems.
  row.FindBelow("Icon")->Get<Image>()->sprite = picture ? picture : Core::Instance()->PictureOf("dailyreward_gem");
  SceneObject* claim = row.FindBelow("Claim");
  claim->SetActive(DailyReward::RewardCanClaim(reward));
  // Keeps the id and not the reward, which belongs to Show's local list and is gone by the time of
  // a tap. The claim comes first, so that WBonus finds the record already changed.
  claim->Get<Button>()->clicked.Add(this, [this, id = reward.id] {
    DailyReward::ClaimDailyReward(id);
    object->GetAbove<WBonus>()->OnDailyClaimed();
  });
}

void DailyRewardWindow::OnButtonClicked(std::string_view name) {
  if (name == "claim_all") DailyReward::ClaimAllDailyReward();
}
