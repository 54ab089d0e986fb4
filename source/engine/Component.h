#pragma once

#include <string>
#include <vector>

#include "engine/Ref.h"
#include "engine/Routines.h"

class Fields;
class SceneObject;

// A piece of behaviour on a scene object. Override only the hooks that you need. Classes that nobody
// extends are final: to find them on an object takes one comparison.
//
// Order: constructor; OnCreate and OnEnable, both inside the call that adds or copies, parents
// first; the opener's own calls; OnFirstFrame; OnFrame each frame; OnLateFrame after tweens and
// clips; OnDisable; OnDestroy. An object that is made hidden gets OnCreate when it is first shown.
// All other operations work at any time, also on templates, which never get a hook.
class Component : public Object {
 public:
  // The object that it sits on; set before any hook, never changes.
  SceneObject* object = nullptr;

  // Names each stored member once; templates, copies and records all use this list.
  virtual void Describe(Fields&) {}

  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnFirstFrame() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  // The app goes to the background or comes back.
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnFocus(bool /*focused*/) {}
  virtual void OnQuit() {}

  // Switched on and on an object that is active in its tree.
  bool IsActiveAndEnabled() const;
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool on);

  // Runs the first step at once, then one a frame until it ends or this component is removed.
  // Hiding the object doesn't stop it.
  RunningRoutine StartRoutine(Routine<> routine) { return Routines::Start(this, std::move(routine)); }
  void StopRoutines() { Routines::StopAll(this); }

  // Removes only this component, at the end of the frame.
  void Destroy();

  std::string Path() const override;

 private:
  friend class SceneObject;
  friend class World;
  enum class Stage { Made, Created, Removed };

  bool enabled = true;
  bool isOn = false;      // OnEnable ran and OnDisable did not
  bool hadFirstFrame = false;
  bool isDoomed = false;
  Stage stage = Stage::Made;
};
