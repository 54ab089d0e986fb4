#include "shell/title/StartGame.h"

#include "engine/Scenes.h"
#include "shell/SceneID.h"

void StartGame() {
  Scenes::Add(SceneID::Match3Scene, "Match3Scene");
  Scenes::Add(SceneID::InitScene, "InitScene");
  Scenes::Add(SceneID::TitleScene, "TitleScene");
  Scenes::Add(SceneID::DecorScene, "DecorScene");
  Scenes::Load(SceneID::InitScene);
}
