#pragma once

#include <string_view>

class Component;
class SceneObject;

// Calls operations by the names under which components list them in Describe. Buttons and clips name
// them in their files, alone or with a text: "close", "OnButtonClick(close)".
namespace Operations {

// False when the component has none of that name.
bool Call(Component& component, std::string_view call);
// On the first component that has it: on the object, then above it.
bool CallFrom(SceneObject& object, std::string_view call);

}  // namespace Operations
