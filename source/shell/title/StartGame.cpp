/*
 * Checks that the ui pictures exist, sets the notches, registers the scenes and loads the first;
 * without the pictures no scene is registered.
 */
#include "shell/title/StartGame.h"

#include <sstream>

#include "engine/Breakdown.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/Setup.h"
#include "engine/Sprite.h"
#include "shell/SceneID.h"

void StartGame() {
  if (Sprite::AllOn("ui").empty()) return Breakdown::Tell("the list of its pictures is missing or damaged.");
  float left = 0, right = 0;
  // A number that is missing leaves its 0, so 12 alone gives left 12, right 0.
  std::istringstream(Setup::Text("screen.notches")) >> left >> right;
  Screen::SetNotches(left, right);
  Scenes::Add(SceneID::Match3Scene, "Match3Scene");
  Scenes::Add(SceneID::InitScene, "InitScene");
  Scenes::Add(SceneID::TitleScene, "TitleScene");
  Scenes::Add(SceneID::DecorScene, "DecorScene");
  Scenes::Add(SceneID::TestingScene, "TestingScene", "Match3Scene");
  Scenes::Load(SceneID::InitScene);
}
