/*
 * Fills the row of TargetPanel from the selected level's design. The goals are the running
 * session's for PreviewType::Current, otherwise the templates that the design names; each is
 * paired with its entry in the design, whose goal then makes the preview counters.
 */
#include "session/view/TargetPanelPreview.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "board/goals/ILevelGoal.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "foundation/kit/Content.h"

template struct Registered<TargetPanelPreview>;

void TargetPanelPreview::Describe(Fields& f) { f("type", type); }

std::vector<TargetCounter*> TargetPanelPreview::EmitCounters() {
  std::vector<TargetCounter*> emitted;
  // The design is needed for Current too, so without a selected level the row stays empty even
  // while one runs.
  if (!LevelDesign::selected) return emitted;
  LevelDesign& design = *LevelDesign::selected.Get();

  std::vector<ILevelGoal*> goals;
  if (type == PreviewType::Current) {
    if (SessionInfo::current) goals.assign(SessionInfo::current->goals.begin(), SessionInfo::current->goals.end());
  } else {
    goals = Content::GetTemplateList<ILevelGoal>([&](ILevelGoal* goal) {
      // Here the very same template is asked for, while the pairing below goes by EqualContent.
      return std::any_of(design.goals.begin(), design.goals.end(),
                         [&](const LevelGoalInfo& info) { return info.goal == goal; });
    });
  }
  for (ILevelGoal* goal : goals) {
    const auto info = std::find_if(design.goals.begin(), design.goals.end(),
                                   [&](const LevelGoalInfo& one) { return one.goal && one.goal->EqualContent(goal); });
    // A goal that the design does not list gets no counter.
    if (info == design.goals.end()) continue;
    const std::vector<TargetCounter*> made = info->goal->GetPreviewCounters(*goal, design, *info, type);
    emitted.insert(emitted.end(), made.begin(), made.end());
  }
  return emitted;
}
