#pragma once

class SceneObject;

// The ribbon with a window's title, which is red.
namespace Ribbon {

void MakePurple(SceneObject& ribbon);

}  // namespace Ribbon
