#pragma once

// The scenes, by their index.
namespace SceneID {
enum : int { Match3Scene, InitScene, TitleScene, DecorScene, TestingScene };
}
