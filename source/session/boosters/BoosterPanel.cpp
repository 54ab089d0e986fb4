/*
 * Fills a panel with one button for each booster template that has the panel's type and suits the
 * running level. OnEnable throws the old buttons away and rebuilds them through IsOfType and
 * Validate. Validate reads the rule and goals of SessionInfo::current, so the session has to be
 * set up before the panel is enabled. TweenAllBoosters works on the list that OnEnable left
 * behind.
 */
#include "session/boosters/BoosterPanel.h"

#include <algorithm>

#include "board/Capabilities.h"
#include "board/SessionInfo.h"
#include "economy/boosters/AmuletsManager.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Tween.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/Utils.h"
#include "session/boosters/BoosterButton.h"
#include "session/boosters/IMultipleUseBooster.h"
#include "session/boosters/ISingleUseBooster.h"
#include "session/rules/LevelRule.h"

template struct Registered<BoosterPanel>;

void BoosterPanel::Describe(Fields& f) { f("button", button)("type", type); }

void BoosterPanel::OnEnable() {
  allButtons.clear();
  object->DestroyChildren();
  for (IBooster* booster : Content::GetTemplateList<IBooster>()) {
    if (!IsOfType(booster) || !Validate(booster)) continue;
    auto* made = Content::GetItem<BoosterButton>(button->object->name);
    // The booster lessons find their button below the panel by this object name, such as "Hammer".
    made->object->name = EnumName(booster->itemID);
    made->icon->sprite = booster->icon;
    made->object->SetParent(object);
    Utils::Reset(made->object);
    made->SetTemplate(booster);
    allButtons.emplace_back(made);
  }
}

bool BoosterPanel::IsOfType(IBooster* booster) const {
  return type == Type::SingleUse ? booster->As<ISingleUseBooster>() != nullptr
                                 : booster->As<IMultipleUseBooster>() != nullptr;
}

bool BoosterPanel::Validate(IBooster* booster) {
  const SessionInfo& session = *SessionInfo::current;
  if (const auto* tied = booster->As<ILevelRuleExclusive>(); tied && !tied->IsCompatibleWith(session.rule))
    return false;
  const auto* tied = booster->As<IGoalExclusive>();
  // One fitting goal is enough. A booster tied to goals fails in a level without goals, and one
  // without a tie passes.
  return !tied ||
         std::ranges::any_of(session.goals, [tied](ILevelGoal* goal) { return tied->IsCompatibleWithGoal(goal); });
}

void BoosterPanel::TweenAllBoosters() {
  const AmuletsManager& owned = Amulets();
  for (std::size_t i = 0; i < allButtons.size(); ++i) {
    if (owned.GetCurrentAmuletOwned(static_cast<int>(allButtons[i]->GetItemID())) < 1) continue;
    SceneObject* icon = allButtons[i]->icon->object;
    // The delay follows the place in the panel, also counting skipped buttons: if only the third
    // booster is owned, it starts after 2 * 0.5 = 1 second.
    const float delay = static_cast<float>(i) * 0.5f;
    PunchScale(icon, {0.1f, 0.1f}, 0.35f).Delay(delay).Loop(true, 1);
    PunchRotation(icon, 8, 0.8f, 5).Delay(delay).Loop(true, 3);
  }
}
