/*
 * Shows one booster on a button and turns a tap into one of three results: the reason for its
 * lock, arming it, or an offer to buy more. SetTemplate chooses the booster, and Refresh works out
 * its data row, lock and count, again whenever ItemCounter tells of a change. OnClick relies on
 * what Refresh stored, so a template must be set before the first tap. Arming only marks the
 * booster in the current session, where the level picks it up.
 */
#include "session/boosters/BoosterButton.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/boosters/ItemCounter.h"
#include "economy/boosters/WBuyBoosters.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "session/FieldAssistant.h"
#include "session/SessionAssistant.h"
#include "session/boosters/BoosterUI.h"
#include "session/boosters/ISingleUseBooster.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<BoosterButton>;

void BoosterButton::Describe(Fields& f) {
  f("counter", counter)("buttonImg", buttonImg)("icon", icon)("lockIcon", lockIcon)("unlockLevel", unlockLevel);
  f("title", title)("description", description)("cancelSign", cancelSign);
  f.Operation<&BoosterButton::OnClick>("OnClick", this);
}

void BoosterButton::OnCreate() {
  button = object->Get<Button>();
  ItemCounter::itemsChanged->Add(this, &BoosterButton::Refresh);
}

void BoosterButton::SetTemplate(IBooster* booster) {
  boosterTemplate = booster;
  Refresh();
}

AmuletID BoosterButton::GetItemID() const { return boosterTemplate->itemID; }

// --- Its look

void BoosterButton::Refresh() {
  // The button listens from its creation, so a change may arrive before it has a template.
  if (!boosterTemplate) return;
  const std::string name = Utilities::ToLower(EnumName(GetItemID()));
  // Names are compared without case and underscores: a row "Big_Hammer" and a value BigHammer both
  // become "bighammer". A row must exist for each booster shown. Its address is kept, so the table
  // has to stay in place.
  dataRow = &*std::ranges::find_if(BoosterData::Rows(), [&name](const BoosterDataRow& row) {
    return Utilities::ToLower(Utilities::Replace(row.Name, "_", "")) == name;
  });
  isLocked = !Utilities::CheckRequirements(CurrentRoom(), dataRow->Requirements);
  lockIcon->object->SetActive(isLocked);
  // The parent is switched, so the count disappears together with whatever surrounds it.
  counter->object->Parent()->SetActive(!isLocked);
  buttonImg->sprite = Sprite::Find(isLocked ? "tool_button_off" : "tool_button");
  if (isLocked) return ShowLocked();

  const int owned = Amulets().GetCurrentAmuletOwned(dataRow->Idx);
  // With 3 owned it shows "3", with none a "+", which matches the tap: that one leads to the
  // offer.
  counter->SetText(owned > 0 ? std::to_string(owned) : "+");
  if (title) title->SetText(boosterTemplate->Title());
  if (description) description->SetText(boosterTemplate->Description());
}

void BoosterButton::ShowLocked() {
  // Kept for ExplainLock, which builds its own text from the number.
  unlockAtLevel = BoosterData::UnlockLevel(*dataRow);
  unlockLevel->SetText(BoosterData::UnlockText(*dataRow));
  counter->SetText("");
}

void BoosterButton::ShowAsCancel(bool on) {
  cancelSign->SetActive(on);
  counter->object->Parent()->SetActive(!on);
}

// --- A tap

bool BoosterButton::CanUse() const {
  const SessionInfo::Settings& settings = SessionInfo::current->settings;
  // Boosters of single and multiple use are allowed by separate settings of the session.
  const bool isAllowed = boosterTemplate->As<ISingleUseBooster>() ? settings.sBoostersEnable : settings.mBoostersEnable;
  // Arm sets paused, so while one booster is armed no other button can arm a second.
  return isAllowed && FieldAssistant::IsPlayersTurn() && !SessionAssistant::main->paused;
}

void BoosterButton::OnClick() {
  // Comes before the lock, so even the explanation is given only when the player could act.
  if (!CanUse()) return;
  if (isLocked) return ExplainLock();
  if (Amulets().GetCurrentAmuletOwned(dataRow->Idx) > 0)
    Arm();
  else
    OfferMore();
}

void BoosterButton::ExplainLock() const {
  // The stored level counts from zero, so 9 is shown as 10.
  const std::string text = Utilities::InReadingOrder(
      {outside->translate("unlock_booster_game_level", "Unlocks at level"), " ", std::to_string(unlockAtLevel + 1)});
  Tooltips().ShowTooltip("", text, object->Position() - Vector2{0.5f, 0.5f}, TooltipArrow::AUTO, 350, 0.5f, 4,
                         TooltipTheme::Black);
}

// The level sees it in its next frame.
void BoosterButton::Arm() {
  // Set in the tap itself, which closes the other boosters and the pause page before the level
  // reacts.
  SessionAssistant::main->paused = true;
  Dialogues().DialogueEvent(Utilities::ToLower(EnumName(GetItemID())) + "_booster_clicked");
  SessionInfo::current->mBooster = boosterTemplate;
  SessionInfo::current->boosterSelected = true;
  StartRoutine(SetCancelBtnCor());
}

// Later, so that this tap doesn't cancel it.
Routine<> BoosterButton::SetCancelBtnCor() {
  co_await EndOfFrame();
  BoosterUI::main->SetCancelBtn(button);
}

void BoosterButton::OfferMore() const {
  // The offer is filled before its page opens, so that it shows this booster and not the one from
  // an earlier tap.
  FieldAssistant::main->wBuyBoosters->UpdateData(dataRow->Idx, false);
  SessionAssistant::main->ShowStore();
}
