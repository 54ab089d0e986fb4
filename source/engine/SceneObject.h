#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Component.h"
#include "engine/Matrix.h"

class Copier;
class Rectangle;

// A node of a scene's tree: a name, a place and the components that make it do something.
class SceneObject final : public Object {
 public:
  // What reparenting keeps: the values relative to the parent, or the place in the world.
  enum class Keeping { Local, World };

  // Makes an active object; without a parent it stands at the top of the running scene.
  static SceneObject* Make(std::string name, SceneObject* parent = nullptr);
  // A deep copy, live at once. References inside the tree lead into the copy. Without a parent it
  // keeps its pose, under a parent its local values. Its name ends in "(Clone)" until renamed.
  SceneObject* Copy(SceneObject* parent = nullptr) const;

  std::string name;
  std::string tag;
  std::string layer = "Default";  // "Unblockable" takes taps also while input is blocked

  // --- Tree
  SceneObject* Parent() const { return parent; }
  SceneObject& Root() { return parent ? parent->Root() : *this; }
  const SceneObject& Root() const { return parent ? parent->Root() : *this; }
  const std::vector<SceneObject*>& Children() const { return children; }
  void SetParent(SceneObject* newParent, Keeping keeping = Keeping::World);
  int SiblingIndex() const;
  // Out of range means last.
  void SetSiblingIndex(int index);
  void PutFirst() { SetSiblingIndex(0); }
  void PutLast() { SetSiblingIndex(-1); }
  void PutAfter(const SceneObject& sibling);
  // Also true of the object itself.
  bool IsBelow(const SceneObject* ancestor) const;

  // --- Being shown
  bool IsActive() const { return active; }
  bool IsActiveInTree() const { return activeInTree; }
  void SetActive(bool on);

  // --- Look-ups; hidden objects count
  // A child by name or path "a/b/c".
  SceneObject* Find(std::string_view path) const;
  // Any object below by name, depth first.
  SceneObject* FindBelow(std::string_view name) const;

  // The first component that is a T (a class, a base or an interface), or none.
  template <class T>
  T* Get() const {
    for (Component* component : components)
      if (T* found = dynamic_cast<T*>(component)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    for (Component* component : components)
      if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
    return found;
  }
  // On this object or below it, depth first.
  template <class T>
  T* GetBelow(bool withHidden = false) const {
    if (T* found = Get<T>()) return found;
    for (SceneObject* child : children)
      if (withHidden || child->active)
        if (T* found = child->GetBelow<T>(withHidden)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllBelow(bool withHidden = false) const {
    std::vector<T*> found;
    ForEachBelow([&](const SceneObject& object) {
      for (T* match : object.GetAll<T>()) found.push_back(match);
    }, withHidden);
    return found;
  }
  // On this object or above it.
  template <class T>
  T* GetAbove() const {
    for (const SceneObject* object = this; object; object = object->parent)
      if (T* found = object->Get<T>()) return found;
    return nullptr;
  }
  // Visits this object and all below it, parents first.
  template <class Visit>
  void ForEachBelow(const Visit& visit, bool withHidden = true) const {
    visit(*this);
    for (std::size_t i = 0; i < children.size(); ++i)
      if (withHidden || children[i]->active) children[i]->ForEachBelow(visit, withHidden);
  }

  const std::vector<Component*>& Components() const { return components; }
  template <class T>
  T* Add() {
    auto* component = new T;
    Attach(component);
    return component;
  }
  template <class T>
  T* GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
  }

  // --- Place. Objects with a Rectangle get their local position from its anchors.
  Vector2 LocalPosition() const;
  void SetLocalPosition(Vector2 position);
  Vector2 Position() const;
  void SetPosition(Vector2 position);
  float LocalRotation() const { return rotation; }  // degrees, against the clock
  void SetLocalRotation(float degrees) { rotation = degrees; }
  float Rotation() const;
  void SetRotation(float degrees);
  Vector2 LocalScale() const { return scale; }
  void SetLocalScale(Vector2 newScale) { scale = newScale; }
  void SetLocalScale(float newScale) { scale = {newScale, newScale}; }
  Vector2 WorldScale() const;
  Matrix LocalMatrix() const { return Matrix::Pose(LocalPosition(), rotation, scale); }
  Matrix WorldMatrix() const;
  Rectangle* Rect() const { return rectangle; }

  // --- End
  // Removal at the end of the frame. Until then its fields can be read, references test true and
  // its parent still lists it; drawing, layout and taps skip it at once.
  void Destroy();
  // Removal inside the call.
  void DestroyNow();
  void DestroyChildren();
  bool IsDoomed() const { return doomed || (parent && parent->IsDoomed()); }
  // Keeps it, with all below it, when another scene is loaded.
  void MakePersistent();
  bool IsPersistent() const { return persistent; }
  // A template: never shown, never given a hook; made to be copied.
  bool IsTemplate() const { return Root().isTemplateRoot; }

  std::string Path() const override;

 private:
  friend class Component;
  friend class Rectangle;
  friend class World;
  friend class Templates;
  friend class TemplateReader;

  explicit SceneObject(std::string name) : name(std::move(name)) {}
  ~SceneObject() override;

  // A copy that isn't live yet.
  SceneObject* CopyTree() const;
  SceneObject* CopyTree(Copier& copier) const;
  void Enter(SceneObject* newParent);
  void Leave();
  void Put(Component* component);
  void Attach(Component* component);
  void UpdateActive();

  SceneObject* parent = nullptr;
  std::vector<SceneObject*> children;
  std::vector<Component*> components;
  Rectangle* rectangle = nullptr;
  Vector2 position;
  Vector2 scale{1, 1};
  float rotation = 0;
  bool active = true;
  bool activeInTree = false;
  bool doomed = false;  // itself, not only with its parent
  bool persistent = false;
  bool isTemplateRoot = false;
};
