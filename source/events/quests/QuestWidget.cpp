/*
 * The common part of both quests' widgets: it builds the right prefab, slides its panel in and
 * out, and keeps the title, the time left and the help up to date. Make comes first and leaves the
 * panel hidden, then Show places it and has the subclass draw the current step through ShowStep.
 * With a title it also checks the time again and again, and closes itself when the quest is no
 * longer available.
 */
#include "events/quests/QuestWidget.h"

#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/RemoteEventManager.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"

QuestWidget* QuestWidget::Make(QuestManagerV2::QuestType quest, SceneObject* parent) {
  const bool isRack = quest == QuestManagerV2::QuestType::VivuzuDedidu;
  // The prefab must carry a QuestWidget subclass, since the lines below use the component at once.
  SceneObject* object = Templates::Make(
      isRack ? "DecorScene/quest/VivuzuDedidu Container" : "DecorScene/quest/DivevidUzaziruvu Container", parent);
  auto* widget = object->Get<QuestWidget>();
  widget->quest = quest;
  widget->panel->SetActive(false);
  return widget;
}

void QuestWidget::Describe(Fields& f) {
  f("panel", panel)("tooltipTriggerRT", tooltipTriggerRT)("hidden", hidden)("title", title)(
      "cooldownText", cooldownText)("requirementText", requirementText)("helpAt", helpAt)("helpArrow", helpArrow);
  f.Operation<&QuestWidget::OnButtonClicked>("OnButtonClicked", this);
}

void QuestWidget::Show(bool showTitle) {
  panel->SetActive(true);
  // The panel's place in the prefab is where it ends. It is put off by `hidden` first and slides
  // back from there, and CloseThis adds the same offset to leave.
  const Vector2 place = panel->Rect()->anchoredPosition;
  panel->Rect()->anchoredPosition = place + hidden;
  TweenAnchored(panel, place, 0.3f).Ease(Ease::OutSine).RealTime();
  for (SceneObject* part : title) part->SetActive(showTitle);
  const bool isLocked = !QuestManagerV2::Instance().IsActive(quest);
  // The note about the level is for players who see the quest but can't take part yet, and only
  // where the title is shown.
  requirementText->object->Parent()->Parent()->SetActive(showTitle && isLocked);
  requirementText->SetText(RemoteEventManager::UnlockText(QuestManagerV2::LevelToUnlock(quest)));
  ShowStep(Step());
  if (showTitle) Repeat(this, 0, 1, [this] { UpdateCooldown(); }).RealTime();
}

// Once the quest's last day is over, it has nothing more to give.
void QuestWidget::UpdateCooldown() {
  if (!QuestManagerV2::Instance().IsQuestAvailable(quest)) return CloseThis();
  cooldownText->SetText(
      Deadline(CooldownManager::GetCooldownTextFromTimeLeft(QuestManagerV2::EndDate(quest) - outside->now())));
}

void QuestWidget::CloseThis() {
  TweenAnchored(panel, panel->Rect()->anchoredPosition + hidden, 0.2f)
      .Ease(Ease::InOutQuad)
      .RealTime()
      .Id("global")
      .OnDone(this, [this] { object->Destroy(); });
}

void QuestWidget::Sparkle(const SceneObject& place) const {
  Templates::Make("Common/Sparkles", object)->SetPosition(place.Position());
}

void QuestWidget::OnButtonClicked(std::string_view name) {
  if (name == "tooltip")
    Tooltips().ShowTooltip("", Help(), tooltipTriggerRT->Position() + helpAt, helpArrow, 420, 0, 10);
}
