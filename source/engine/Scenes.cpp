/*
 * Switches scenes in two steps: Load and Prepare only note the wanted index, and SwitchIfDue later
 * reads that scene's trees and puts them in place of the old ones. In between the trees wait in
 * the shared state, which owns them until World::Show takes them. A newer request or a failed read
 * drops them through Clear.
 */
#include "engine/Scenes.h"

#include <exception>
#include <map>
#include <utility>
#include <vector>

#include "engine/Breakdown.h"
#include "engine/Log.h"
#include "engine/RunState.h"
#include "engine/Templates.h"
#include "engine/World.h"

namespace Scenes {
namespace {

struct Scene {
  std::string name, file;
};

struct State {
  std::map<int, Scene> scenes;
  int active = -1;
  int next = -1;
  bool isRead = false;              // the next one stands ready
  std::vector<SceneObject*> trees;  // its roots, not live yet
  bool mayNotSwitch = false;
};
RunState<State> state;

}  // namespace

Event<> unloading;
Event<int> loaded;

void Add(int index, std::string name, std::string file) {
  if (file.empty()) file = name;
  state->scenes[index] = {std::move(name), std::move(file)};
}

void Load(int index) {
  if (!state->scenes.contains(index)) return Log::Error("[Scenes] There is no scene " + std::to_string(index));
  Clear();
  state->next = index;
  state->mayNotSwitch = false;
}

void Prepare(int index) {
  Load(index);
  // Must come after Load, which resets the flag.
  state->mayNotSwitch = true;
}

float Progress() { return !IsLoading() ? 1.f : state->isRead ? 0.9f : 0.f; }
void AllowSwitch() { state->mayNotSwitch = false; }

int ActiveIndex() { return state->active; }
const std::string& ActiveName() { return state->scenes[state->active].name; }
bool IsLoading() { return state->next >= 0; }

void SwitchIfDue() {
  if (!IsLoading()) return;
  if (!state->isRead) {
    try {
      state->trees = Templates::LoadScene(state->scenes[state->next].file);
      state->isRead = true;
    } catch (const std::exception& fault) {
      Log::Error(std::string("[Scenes] ") + fault.what());
      // The first scene: there is none to go back to.
      if (state->active < 0) Breakdown::Tell(fault.what());
      return Clear();
    }
  }
  // A prepared scene waits here, already read, call after call until AllowSwitch.
  if (state->mayNotSwitch) return;
  unloading();
  World::Clear(false);
  // The request is emptied before Show and loaded run, so a Load made during either stays noted
  // for the next call.
  state->active = std::exchange(state->next, -1);
  state->isRead = false;
  World::Show(std::exchange(state->trees, {}));
  loaded(state->active);
}

void Clear() {
  for (SceneObject* tree : std::exchange(state->trees, {})) tree->DestroyNow();
  state->next = -1;
  state->isRead = false;
}

}  // namespace Scenes
