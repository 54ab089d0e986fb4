/*
 * Holds the roots of all trees and the list of created components, and runs their hooks so that a
 * std::exception from one is logged and counted and the next still runs. A component enters the
 * lists when UpdateOn first finds its object active, gets OnFirstFrame from RunFirstFrames, and
 * only then the hooks of each frame. Removal takes two steps: the last hooks run and the object
 * goes into a grave, then RunRemovals frees the graves that nothing keeps. Until then pointers to
 * it in the lists stay readable.
 */
#include "engine/World.h"

#include <algorithm>

#include "engine/Callback.h"
#include "engine/Log.h"
#include "engine/Rectangle.h"
#include "engine/RunState.h"

namespace {

// A removed object. Its memory may still be on the call stack, or a routine may still read it.
struct Grave {
  Object* object;
  // Adds to the keeps of that scene object, so that it isn't freed before the component.
  Keep owner;  // what a removed component sat on
};

struct WorldState {
  std::vector<SceneObject*> roots;
  // Removed ones stay until RunRemovals, so that indexes in a running loop don't shift.
  std::vector<Component*> live;       // in order of creation
  std::vector<Component*> newcomers;  // without their first frame yet
  std::vector<Ref<Object>> doomed;
  std::vector<Grave> graves;
};

// Not a RunState: objects have to be removed in order, by Clear.
WorldState world;

RunState<int> faults;

// One failing hook or handler must not keep the others from running.
template <class Run>
void Try(const Object* owner, const char* what, const Run& run) {
  try {
    run();
  } catch (const std::exception& error) {
    ++*faults;
    Log::Error("[" + (owner ? owner->Path() : "Engine") + "] " + what + " ended: " + error.what());
  }
}

bool IsKept(const Object* object) { return object->GetLife()->keeps > 0; }

bool IsKept(const SceneObject* object) {
  // The cast picks the overload above; without it this one would call itself for ever. A kept
  // component holds its whole object, since components buried with it get no graves of their own.
  return IsKept(static_cast<const Object*>(object)) ||
         std::any_of(object->Components().begin(), object->Components().end(),
                     [](Component* component) { return IsKept(static_cast<Object*>(component)); });
}

}  // namespace

void Guard(const Object* owner, const char* what, const std::function<void()>& run) { Try(owner, what, run); }

int World::Faults() { return *faults; }

// --- Roots

const std::vector<SceneObject*>& World::Roots() { return world.roots; }
std::vector<SceneObject*>& World::MutableRoots() { return world.roots; }
void World::AddRoot(SceneObject* object) { world.roots.push_back(object); }
void World::RemoveRoot(SceneObject* object) { std::erase(world.roots, object); }
bool World::IsRoot(const SceneObject* object) {
  return std::find(world.roots.begin(), world.roots.end(), object) != world.roots.end();
}

void World::Show(const std::vector<SceneObject*>& roots) {
  for (SceneObject* root : roots) AddRoot(root);
  for (SceneObject* root : roots) root->UpdateActive();
}

// --- Look-ups

namespace {

// Depth first, a parent before its children. An inactive object hides all below it: with A
// inactive, its active child B is passed over and the search goes on with A's next sibling.
template <class Fits>
SceneObject* FirstActive(const std::vector<SceneObject*>& objects, const Fits& fits) {
  for (SceneObject* object : objects) {
    if (!object->IsActive()) continue;
    if (fits(*object)) return object;
    if (SceneObject* found = FirstActive(object->Children(), fits)) return found;
  }
  return nullptr;
}

}  // namespace

SceneObject* World::FindByName(std::string_view name) {
  return FirstActive(world.roots, [name](const SceneObject& object) { return object.name == name; });
}

SceneObject* World::FindByTag(std::string_view tag) {
  return FirstActive(world.roots, [tag](const SceneObject& object) { return object.tag == tag; });
}

// --- Hooks

void World::UpdateOn(Component* component) {
  using Stage = Component::Stage;
  if (component->stage == Stage::Removed) return;
  // Creation waits for an active object, but not for an enabled component. The stage changes
  // before OnCreate runs, so a nested call can't create it twice.
  if (component->object->IsActiveInTree() && component->stage == Stage::Made) {
    component->stage = Stage::Created;
    world.live.push_back(component);
    world.newcomers.push_back(component);
    Try(component, "OnCreate", [&] { component->OnCreate(); });
  }
  // Worked out after OnCreate, which may have switched the component off. isOn changes before its
  // hook runs, so a call from within that hook finds the new state and doesn't repeat it.
  const bool isOn = component->IsActiveAndEnabled() && component->stage == Stage::Created;
  if (isOn == component->isOn) return;
  component->isOn = isOn;
  if (isOn)
    Try(component, "OnEnable", [&] { component->OnEnable(); });
  else
    Try(component, "OnDisable", [&] { component->OnDisable(); });
}

void World::RunFirstFrames() {
  const std::size_t count = world.newcomers.size();  // those born meanwhile wait for the next frame
  for (std::size_t i = 0; i < count; ++i) {
    Component* component = world.newcomers[i];
    if (!component->isOn) continue;
    component->hadFirstFrame = true;
    Try(component, "OnFirstFrame", [&] { component->OnFirstFrame(); });
  }
  // Those still switched off stay, and get their turn in a later frame.
  std::erase_if(world.newcomers, [](const Component* component) { return component->hadFirstFrame; });
}

void World::RunFrames() {
  // The size is read anew each time, since OnFrame may create components. This pass reaches them
  // too, but hadFirstFrame holds them back.
  for (std::size_t i = 0; i < world.live.size(); ++i) {
    Component* component = world.live[i];
    if (component->isOn && component->hadFirstFrame) Try(component, "OnFrame", [&] { component->OnFrame(); });
  }
}

void World::RunLateFrames() {
  for (std::size_t i = 0; i < world.live.size(); ++i) {
    Component* component = world.live[i];
    if (component->isOn && component->hadFirstFrame) Try(component, "OnLateFrame", [&] { component->OnLateFrame(); });
  }
}

// Also visits components that are switched off or still wait for their first frame.
void World::ForEachComponent(const std::function<void(Component&)>& visit) {
  for (std::size_t i = 0; i < world.live.size(); ++i)
    if (world.live[i]->stage == Component::Stage::Created) Guard(world.live[i], "hook", [&] { visit(*world.live[i]); });
}

// --- Removal

void World::Doomed(Object* object) { world.doomed.push_back(object); }

void World::RunLastHooks(Component* component) {
  if (component->stage == Component::Stage::Removed) return;
  // Switching off first brings OnDisable before OnDestroy. One that still isn't created after this
  // gets no OnDestroy.
  component->enabled = false;
  UpdateOn(component);
  if (component->stage == Component::Stage::Created) Try(component, "OnDestroy", [&] { component->OnDestroy(); });
  component->stage = Component::Stage::Removed;
}

void World::Remove(Component* component) {
  RunLastHooks(component);
  component->EndLife();
  std::erase(component->object->components, component);
  if (component == component->object->rectangle) component->object->rectangle = nullptr;
  world.graves.push_back({component, Keep(component->object)});
}

// The last hooks run while the whole tree can still be referred to.
void World::Remove(SceneObject* object) {
  object->ForEachBelow([](const SceneObject& below) {
    for (std::size_t i = 0; i < below.components.size(); ++i) RunLastHooks(below.components[i]);
  });
  object->Leave();
  Bury(object);
}

void World::Bury(SceneObject* object) {
  for (Component* component : object->components) component->EndLife();
  // Each child gets a grave of its own and the links both ways are cut, so a kept child can
  // outlast its freed parent.
  for (SceneObject* child : std::exchange(object->children, {})) Bury(child);
  object->EndLife();
  object->parent = nullptr;
  world.graves.push_back({object, Keep()});
}

void World::RunRemovals() {
  // Hooks that run here may doom more.
  for (std::size_t i = 0; i < world.doomed.size(); ++i) {
    // A ref that has become null fails both casts and is passed over.
    Object* object = world.doomed[i];
    if (auto* sceneObject = dynamic_cast<SceneObject*>(object))
      sceneObject->DestroyNow();
    else if (auto* component = dynamic_cast<Component*>(object))
      Remove(component);
  }
  world.doomed.clear();

  if (world.graves.empty()) return;
  Routines::DropOrphans();
  const auto isRemoved = [](const Component* component) { return component->stage == Component::Stage::Removed; };
  // The lists let go of removed components before the graves below are freed.
  std::erase_if(world.live, isRemoved);
  std::erase_if(world.newcomers, isRemoved);
  std::erase_if(world.graves, [](const Grave& grave) {
    const auto* sceneObject = dynamic_cast<SceneObject*>(grave.object);
    // What is kept stays in its grave and is tried again at the next call.
    if (sceneObject ? IsKept(sceneObject) : IsKept(grave.object)) return false;
    delete grave.object;
    return true;
  });
}

void World::Clear(bool all) {
  // Last hooks may make new objects, which go as well; but not for ever.
  const auto mustGo = [all](const SceneObject* root) { return all || !root->persistent; };
  for (int round = 0; round < 10 && std::any_of(world.roots.begin(), world.roots.end(), mustGo); ++round) {
    // A copy, since the list changes while roots are destroyed.
    const std::vector<SceneObject*> roots = world.roots;
    for (SceneObject* root : roots)
      if (mustGo(root)) root->DestroyNow();
  }
  RunRemovals();
}
