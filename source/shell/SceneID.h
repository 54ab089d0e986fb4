#pragma once

// The scenes, by their index.
namespace SceneID {
enum : int { Match3Scene, InitScene, TitleScene, DecorScene, TestingScene };
// A level is played there, also by designers who test.
constexpr bool IsLevel(int scene) { return scene == Match3Scene || scene == TestingScene; }
}  // namespace SceneID
