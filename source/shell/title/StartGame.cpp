#include "shell/title/StartGame.h"

#include "engine/Failure.h"
#include "engine/Scenes.h"
#include "engine/Sprite.h"
#include "shell/SceneID.h"

void StartGame() {
  if (Sprite::AllOn("ui").empty()) return Failure::Tell("the list of its pictures is missing or damaged.");
  Scenes::Add(SceneID::Match3Scene, "Match3Scene");
  Scenes::Add(SceneID::InitScene, "InitScene");
  Scenes::Add(SceneID::TitleScene, "TitleScene");
  Scenes::Add(SceneID::DecorScene, "DecorScene");
  Scenes::Add(SceneID::TestingScene, "TestingScene", "Match3Scene");
  Scenes::Load(SceneID::InitScene);
}
