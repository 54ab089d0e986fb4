#pragma once

#include <string>
#include <vector>

#include "engine/Classes.h"
#include "engine/Log.h"
#include "engine/RunState.h"
#include "engine/World.h"

// Base of the few components that exist once in a run and live through every scene. The first look
// finds the instance in the loaded scenes or makes it. Once it is gone it stays gone, so callers get
// none while the game quits.
template <class T>
class Singleton : public Component {
 public:
  static T* Instance() {
    const std::string type(ClassName<T>());
    if (*applicationIsQuitting) {
      Log::Warning("[Singleton] Instance '" + type +
                   "' already destroyed on application quit. Won't create again - returning null.");
      return nullptr;
    }
    if (*instance) return *instance;

    const std::vector<T*> found = World::FindAll<T>();
    if (found.size() > 1)
      Log::Error(
          "[Singleton] Something went really wrong  - there should never be more than 1 singleton! "
          "Reopenning the scene might fix it.");
    if (found.size() == 1) Log::Debug("[Singleton] Using instance already created: " + found.front()->object->name);
    *instance = found.empty() ? Make(type) : found.front();
    return *instance;
  }

  void OnDestroy() final { *applicationIsQuitting = true; }

 private:
  static T* Make(const std::string& type) {
    SceneObject* object = SceneObject::Make("(singleton) " + type);
    object->MakePersistent();
    T* made = object->Add<T>();
    *instance = made;
    Log::Debug("[Singleton] An instance of " + type + " is needed in the scene, so '" + object->name +
               "' was created and stays through all scenes.");
    if constexpr (requires { made->OnSingletonCreated(); }) made->OnSingletonCreated();
    return made;
  }

  static inline RunState<Ref<T>> instance;
  static inline RunState<bool> applicationIsQuitting;
};
