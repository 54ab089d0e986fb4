#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"
#include "engine/Vector2.h"
#include "events/quests/QuestManagerV2.h"
#include "shell/TooltipManager.h"

class Text;

// The jar or the rack of a weekday's quest, at the right edge of the screen: beside the window before a level, and at
// the end of one.
class QuestWidget : public Component {
 public:
  // That quest's, hidden yet.
  static QuestWidget* Make(QuestManagerV2::QuestType quest, SceneObject* parent);
  void Describe(Fields& f) override;

  // Slides in as the quest stands; for players who choose their boosters with its title, its time and help.
  void Show(bool showTitle);
  // Moves on from there by a level that was won or lost, before that counts.
  virtual Routine<> Move(bool isWon) = 0;
  void CloseThis();
  virtual void OnButtonClicked(std::string_view name);

 protected:
  virtual void ShowStep(int step) = 0;
  virtual std::string Help() const = 0;
  // How the label tells the time that is left.
  virtual std::string Deadline(const std::string& time) const { return time; }
  int Step() const { return QuestManagerV2::Instance().CurrentStep(quest); }
  // Sparkles where something new is.
  void Sparkle(const SceneObject& place) const;

  QuestManagerV2::QuestType quest{};

 private:
  void UpdateCooldown();

  Ref<SceneObject> panel;
  Ref<SceneObject> tooltipTriggerRT;
  Vector2 helpAt{-2.6f, 0};  // where the bubble of the help points, from there
  TooltipArrow helpArrow = TooltipArrow::LEFT;
  Vector2 hidden;  // how far it lies away until it's shown
  std::vector<Ref<SceneObject>> title;
  Ref<Text> cooldownText, requirementText;
};
