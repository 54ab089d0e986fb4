#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/Component.h"

// A counter beside the board that players may not know yet.
struct ExplainsItself {
  // The first time in a run; false when there is nothing to say.
  virtual bool ExplainOnce() = 0;
};

// Where events take part in the level's screen. A feature hangs its templates there: a counter when the board was made,
// jars and cookies when the level is won (Feature.h tells of both moments).
//   SceneObject* score = FieldAssistant::main->events->AddCounter("Level/TournamentCounter");
class FieldEvents final : public Component {
 public:
  void Describe(Fields& f) override;

  // Beside the board while it is played, one next to the other.
  SceneObject* AddCounter(std::string_view path) const;
  // Calls `hang` as soon as `holds` says yes, be it in the midst of the level: a slow cloud tells late of an event.
  void HangOnce(std::function<bool()> holds, void (*hang)());
  // Over the won level, until the player goes on. It fills the screen there.
  SceneObject* AddPrize(std::string_view path) const;

  // What they hang on.
  SceneObject* PrizePlace() const { return prizes; }
  // For one that stands on the right, where the person of the won level does.
  static void TakePersonsPlace();

  // When the field was built.
  void SetUpWidgets();
  // When it has appeared: one of the counters explains itself.
  void TryShowTooltip() const;
  // Below a counter: over it the goals have to be read.
  static void Explain(const SceneObject& counter, std::string_view text);

  // The treasure chest takes gems for the won level, unless it was full before. False without a chest.
  bool StartAnimateIAPChest();

 private:
  Routine<> FillChest(bool wasFull, int progressBefore);
  Ref<SceneObject> counters, prizes;
  std::vector<RunningRoutine> awaited;
};
