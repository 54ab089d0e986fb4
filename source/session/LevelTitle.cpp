/*
 * Writes the current level's title. Only a normal level after the normal leveling is passed goes
 * on to red letters and a yellow ribbon on the title's parent.
 */
#include "session/LevelTitle.h"

#include "board/levels/LevelData.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/Ribbon.h"

void LevelTitle::Show(Text& title) {
  const LevelData& level = *LevelData::Instance();
  title.SetText(level.Title(level.CurrentLevelType));
  Utilities::CheckArabicMultiline(&title);
  if (!level.IsNormal() || !level.HasPassedNormalLeveling()) return;
  title.color = {1, 0.19f, 0.19f};
  Ribbon::MakeYellow(*title.object->Parent());
}
