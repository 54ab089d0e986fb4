#pragma once

class SceneObject;

// The ribbon with a window's title, which is red.
namespace Ribbon {

void MakePurple(SceneObject& ribbon);
void MakeYellow(SceneObject& ribbon);  // on which red is read

}  // namespace Ribbon
