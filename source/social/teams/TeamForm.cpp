/*
 * Serves both to found a team and to edit one, told apart by isNew. The field team is a draft:
 * Begin loads it, the buttons change it and ShowChoice paints it, while name and description stay
 * in their inputs until Save reads them. Save checks the draft, locks the button and sends it to
 * the TeamManager. The answer takes the coins for a new team, tells a failure and, if the form
 * still exists, frees it again.
 */
#include "social/teams/TeamForm.h"

#include <algorithm>

#include "board/levels/LevelData.h"
#include "cloud/TeamAnswers.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "social/teams/TeamItem.h"
#include "social/teams/TeamManager.h"
#include "social/teams/WSelectBadge.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<TeamForm>;

namespace {

// The price that is shown, checked and taken here. TeamManager::CreateTeam reports "-1000" as a
// text of its own, so the two have to change together.
constexpr double coins = 1000;
constexpr int lowest = 30;

void TellFault(const char* key, const char* text) { Windows().ShowInfo({.message = outside->translate(key, text)}); }

// An empty fault means success and says nothing.
void TellWhyNot(const std::string& fault) {
  if (fault == TeamAnswers::tooManyFounded)
    HomePopUp::Tell("create_team_tomorrow", "Too many teams were founded from your network today. Try again tomorrow.");
  else if (!fault.empty())
    HomePopUp::Tell("create_team_failed", "That didn't work. Try once more.");
}

}  // namespace

void TeamForm::Describe(Fields& f) {
  f("badge", badge)("teamName", teamName)("description", description)("kind", kind)("level", level);
  f("saveButton", saveButton)("price", price)("isNew", isNew);
  f.Operation<&TeamForm::ChooseBadge>("ChooseBadge", this);
  f.Operation<&TeamForm::ChangeKind>("ChangeKind", this);
  f.Operation<&TeamForm::Lower>("Lower", this);
  f.Operation<&TeamForm::Raise>("Raise", this);
  f.Operation<&TeamForm::Save>("Save", this);
}

void TeamForm::OnFirstFrame() {
  // The name is fixed once the team exists; TeamManager::EditTeam doesn't send it either.
  teamName->interactable = isNew;
  price->SetActive(isNew);
  price->GetBelow<Text>()->SetText(Utilities::AddCommas(coins));
  // Coins won or spent while the form is open change whether the button looks affordable.
  Coins().OnValueUpdated.Add(this, &TeamForm::ShowChoice);
  Begin();
}

void TeamForm::Begin() {
  // The draft is a copy, so changes that are never saved don't touch the manager's team.
  team = isNew ? TeamInfo{.badge = "badge_1", .required_level = lowest} : OurTeam().MyTeamInfo();
  teamName->SetValue(team.name);
  description->SetValue(team.description);
  ShowChoice();
}

void TeamForm::ShowChoice() {
  badge->sprite = Sprite::Find(team.badge);
  kind->SetText(TeamItem::Kind(team.open));
  level->SetText(std::to_string(team.required_level));
  PriceButton::SetAffordable(*saveButton, !isNew || Coins().HasAmount(coins));
}

void TeamForm::ChooseBadge() {
  Windows().ShowWindow("Decor/WSelectBadge", WSelectBadge::OnBadgeSelected{this, [this](std::string chosen) {
                                                                             team.badge = chosen;
                                                                             ShowChoice();
                                                                           }});
}

void TeamForm::ChangeKind() {
  team.open = !team.open;
  ShowChoice();
}

void TeamForm::ChangeLevel(int by) {
  // At 30 a step down stays at 30. With 95 levels a step up from 90 stops at 95, and the next step
  // down gives 85. std::clamp needs the level count to be at least the lowest value.
  team.required_level = std::clamp(team.required_level + by, lowest, LevelData::Instance()->CurrentLevelCount());
  ShowChoice();
}

void TeamForm::Save() {
  TeamManager& manager = OurTeam();
  team.name = teamName->Value();
  team.description = description->Value();
  // Holds for an empty name as well as for one of nothing but spaces.
  if (team.name.find_first_not_of(' ') == team.name.npos)
    return TellFault("invalid_team_name", "The team needs a name.");
  if (isNew && !Coins().HasAmount(coins)) return TellFault("not_enough_coins", "Not enough coins");
  team.country = SaveManager::publicData().country;
  // Locked until OnAnswer, or a second tap would send the team twice.
  saveButton->SetInteractable(false);
  // The team is paid once it's there, also when the form no longer is.
  const auto onAnswer = [form = Ref(this), isNew = isNew](const std::string& fault) {
    // Coins go only after success, so a failed try is free. The copied isNew is used because the
    // form may be gone by now.
    if (isNew && fault.empty()) Coins().Subtract(coins, true, "create_team");
    TellWhyNot(fault);
    if (form) form->OnAnswer(fault.empty());
  };
  // Bound to Core, since an answer bound to the form would depend on the form being there.
  if (isNew)
    manager.CreateTeam(team, {Core::Instance(), onAnswer});
  else
    manager.EditTeam(team, {Core::Instance(), onAnswer});
}

void TeamForm::OnAnswer(bool isSaved) {
  saveButton->SetInteractable(true);
  if (!isSaved) return;
  // An edited team closes the window around the form; a founding form stays and starts over with
  // an empty draft.
  if (!isNew) return object->GetAbove<WindowController>()->CloseWindow();
  Begin();  // for the next one
}
