#include "engine/Scenes.h"

#include <map>
#include <stdexcept>

#include "engine/RunState.h"
#include "engine/Templates.h"
#include "engine/World.h"

namespace Scenes {
namespace {

struct Scene {
  std::string name;
  std::string path;
};

struct State {
  std::map<int, Scene> scenes;
  int active = -1;
  int next = -1;
  bool mayNotSwitch = false;  // prepared, and not allowed yet
};
RunState<State> state;

}  // namespace

Event<> unloading;
Event<int> loaded;

void Add(int index, std::string name, std::string path) { state->scenes[index] = {std::move(name), std::move(path)}; }

void Load(int index) {
  if (!state->scenes.contains(index)) throw std::out_of_range("there is no scene " + std::to_string(index));
  state->next = index;
  state->mayNotSwitch = false;
}

void Prepare(int index) {
  Load(index);
  state->mayNotSwitch = true;
}

// Scene files are read within one frame, so nothing lies between 0.9 and the switch.
float Progress() { return state->next < 0 ? 1.f : 0.9f; }
void AllowSwitch() { state->mayNotSwitch = false; }

int ActiveIndex() { return state->active; }
const std::string& ActiveName() { return state->scenes[state->active].name; }
bool IsLoading() { return state->next >= 0; }

void SwitchIfDue() {
  if (state->next < 0 || state->mayNotSwitch) return;
  unloading();
  World::Clear(false);
  state->active = std::exchange(state->next, -1);
  World::Show(Templates::LoadScene(state->scenes[state->active].path));
  loaded(state->active);
}

}  // namespace Scenes
