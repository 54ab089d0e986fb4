#pragma once

#include <string>
#include <string_view>

#include "engine/Event.h"

// The scenes of the game, by their index. The switch happens between two frames: all objects go
// that are not persistent, then the new ones come.
namespace Scenes {

// Tells which scene stands behind an index. Its file in assets/scenes has the same name, if none is given.
void Add(int index, std::string name, std::string file = {});

// Loads with the next change of frames.
void Load(int index);

// Loads in the background: progress stops at exactly 0.9 until the switch is allowed. A scene with a
// fault is logged, and the old one stays.
void Prepare(int index);
float Progress();
void AllowSwitch();

int ActiveIndex();
const std::string& ActiveName();
bool IsLoading();

extern Event<> unloading;  // before the old objects go
extern Event<int> loaded;  // after the new ones exist

// The engine's part of a frame.
void SwitchIfDue();
// Drops what was loaded and not shown.
void Clear();

}  // namespace Scenes
