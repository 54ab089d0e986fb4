#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/SceneObject.h"

// All that lives: the roots of the running scene and the persistent ones, in scene order, and the
// hooks that they get each frame.
class World {
 public:
  static const std::vector<SceneObject*>& Roots();

  // Look-ups over all loaded objects that are active, in scene order.
  static SceneObject* FindByName(std::string_view name);
  static SceneObject* FindByTag(std::string_view tag);
  template <class T>
  static T* Find(bool withHidden = false) {
    for (SceneObject* root : Roots())
      if (withHidden || root->IsActive())
        if (T* found = root->GetBelow<T>(withHidden)) return found;
    return nullptr;
  }
  template <class T>
  static std::vector<T*> FindAll(bool withHidden = false) {
    std::vector<T*> found;
    for (SceneObject* root : Roots())
      if (withHidden || root->IsActive())
        for (T* match : root->GetAllBelow<T>(withHidden)) found.push_back(match);
    return found;
  }

  // Shows the trees of a scene: all of them exist before any hook runs.
  static void Show(const std::vector<SceneObject*>& roots);

  // The engine's parts of a frame.
  static void RunFirstFrames();
  static void RunFrames();
  static void RunLateFrames();
  static void RunRemovals();
  static void ForEachComponent(const std::function<void(Component&)>& visit);

  // Removes all objects that are not persistent; with `all` those too.
  static void Clear(bool all);
  // How many hooks, handlers and routines of this run were ended by an error.
  static int Faults();

 private:
  friend class Component;
  friend class SceneObject;

  static std::vector<SceneObject*>& MutableRoots();
  static void AddRoot(SceneObject* object);
  static void RemoveRoot(SceneObject* object);
  static bool IsRoot(const SceneObject* object);
  // Brings a component's hooks in line with whether it is switched on now.
  static void UpdateOn(Component* component);
  // To be removed at the end of the frame.
  static void Doomed(Object* object);
  static void Remove(SceneObject* object);
  static void Remove(Component* component);
  static void RunLastHooks(Component* component);
  static void Bury(SceneObject* object);
};
