/*
 * Keeps the tree of scene objects: copying, moving, finding, showing and ending them. An object
 * without a parent stands among the roots of World, so each change of place goes either to the
 * parent's list or to World. Place values are stored relative to the parent, and world values are
 * worked out up the chain on each call. Whether an object is shown depends on its own flag and on
 * those above it; UpdateActive carries a change down and has to follow each change of parent or
 * flag.
 */
#include "engine/SceneObject.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Classes.h"
#include "engine/Copier.h"
#include "engine/Rectangle.h"
#include "engine/World.h"

SceneObject* SceneObject::Make(std::string name, SceneObject* parent) {
  auto* object = new SceneObject(std::move(name));
  object->Enter(parent);
  return object;
}

// An object owns its children and components. Nothing here takes it out of its parent's list, so
// that has to happen before a delete.
SceneObject::~SceneObject() {
  for (SceneObject* child : children) delete child;
  for (Component* component : components) delete component;
}

// --- Copies

SceneObject* SceneObject::CopyTree(Copier& copier) const {
  auto* copy = new SceneObject(name);
  copier.Pair(const_cast<SceneObject*>(this), copy);
  copy->tag = tag;
  copy->layer = layer;
  copy->active = active;
  copy->position = position;
  copy->rotation = rotation;
  copy->scale = scale;
  for (const Component* component : components) {
    if (component->isDoomed) continue;
    Component* twin = Classes::Make(Classes::NameOf(*component));
    copier.Pair(const_cast<Component*>(component), twin);
    // Put, unlike Attach, doesn't call World::UpdateOn: that waits until the finished copy enters
    // the tree, when the members are filled.
    copy->Put(twin);
    twin->enabled = component->enabled;
    copier.CopyMembers(*component, *twin);
  }
  for (const SceneObject* child : children) {
    if (child->doomed) continue;
    SceneObject* twin = child->CopyTree(copier);
    // Linked by hand, as Enter would call UpdateActive on a tree that is only half made.
    twin->parent = copy;
    copy->children.push_back(twin);
  }
  return copy;
}

SceneObject* SceneObject::CopyTree() const {
  Copier copier;
  SceneObject* copy = CopyTree(copier);
  // Only now does the copier know all pairs of original and twin, also for members that refer to
  // an object copied later.
  copier.Redirect();
  return copy;
}

SceneObject* SceneObject::Copy(SceneObject* newParent) const {
  SceneObject* copy = CopyTree();
  copy->name += "(Clone)";
  // A copy that becomes a root loses its parent's part of the place, so it takes the world values:
  // local (1, 0) below an unturned, unscaled parent at (10, 0) becomes (11, 0). With a rectangle
  // the local values stay.
  if (!newParent && parent && !rectangle) {
    copy->position = Position();
    copy->rotation = Rotation();
    copy->scale = WorldScale();
  }
  copy->Enter(newParent);
  return copy;
}

// --- Tree

void SceneObject::Enter(SceneObject* newParent) {
  parent = newParent;
  if (parent) parent->children.push_back(this);
  else World::AddRoot(this);
  UpdateActive();
}

void SceneObject::Leave() {
  if (parent) std::erase(parent->children, this);
  else World::RemoveRoot(this);
}

void SceneObject::SetParent(SceneObject* newParent, Keeping keeping) {
  if (newParent == parent) return;
  // IsBelow counts the object itself, so this refuses both itself and its descendants. A loop in
  // the tree would make the walks up to the root endless. It throws before anything has changed.
  if (newParent && newParent->IsBelow(this)) throw std::logic_error(Path() + " can't be put below itself");
  // Read before leaving, since they are worked out through the old parent.
  const Vector2 worldPosition = Position(), worldScale = WorldScale();
  const float worldRotation = Rotation();
  Leave();
  parent = newParent;
  if (parent) parent->children.push_back(this);
  else World::AddRoot(this);
  if (keeping == Keeping::World) {
    const Vector2 outer = parent ? parent->WorldScale() : Vector2{1, 1};
    // World scale 2 below a parent of scale 4 gives 0.5. A parent scaled to 0 on an axis can't be
    // divided out; then the old local scale stays.
    if (outer.x != 0 && outer.y != 0) scale = worldScale / outer;
    SetRotation(worldRotation);
    SetPosition(worldPosition);
  }
  UpdateActive();
}

int SceneObject::SiblingIndex() const {
  const auto& siblings = parent ? parent->children : World::Roots();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = parent ? parent->children : World::MutableRoots();
  std::erase(siblings, this);
  // An index out of range, such as -1, puts the object last.
  if (index < 0 || index > static_cast<int>(siblings.size())) siblings.push_back(this);
  else siblings.insert(siblings.begin() + index, this);
}

void SceneObject::PutAfter(const SceneObject& sibling) {
  const int index = sibling.SiblingIndex();
  // SetSiblingIndex first takes this object out, which moves later siblings down by one. In A B C,
  // A goes after C with index 2, and C goes after A with index 1. Both need the same parent.
  SetSiblingIndex(SiblingIndex() < index ? index : index + 1);
}

bool SceneObject::IsBelow(const SceneObject* ancestor) const {
  for (const SceneObject* above = this; above; above = above->parent)
    if (above == ancestor) return true;
  return false;
}

SceneObject* SceneObject::Find(std::string_view path) const {
  const std::size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (SceneObject* child : children) {
    if (child->name != first) continue;
    if (slash == std::string_view::npos) return child;
    // Of several children with the same name, the next is tried when the rest of the path isn't
    // found below this one.
    if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view wanted) const {
  for (SceneObject* child : children) {
    if (child->name == wanted) return child;
    if (SceneObject* found = child->FindBelow(wanted)) return found;
  }
  return nullptr;
}

std::string SceneObject::Path() const { return parent ? parent->Path() + "/" + name : name; }

// --- Being shown

void SceneObject::SetActive(bool on) {
  active = on;
  UpdateActive();
}

void SceneObject::UpdateActive() {
  const bool now = active && (parent ? parent->activeInTree : World::IsRoot(this));
  if (now == activeInTree) return;
  // Set before the hooks run: one that hides the object again starts an inner call, which sees the
  // change and passes it down, while the loops here end because activeInTree no longer equals now.
  activeInTree = now;
  // Hooks may add or remove components and children, or hide the object again.
  for (std::size_t i = 0; i < components.size() && activeInTree == now; ++i) World::UpdateOn(components[i]);
  for (std::size_t i = 0; i < children.size() && activeInTree == now; ++i) children[i]->UpdateActive();
}

// --- Components

void SceneObject::Put(Component* component) {
  component->object = this;
  components.push_back(component);
  if (auto* rect = dynamic_cast<Rectangle*>(component)) {
    // The rectangle takes over the position set so far; from here on LocalPosition and
    // SetLocalPosition go through it and no longer use the field.
    rect->SetLocalPosition(position);
    rectangle = rect;
  }
}

void SceneObject::Attach(Component* component) {
  Put(component);
  if (activeInTree) World::UpdateOn(component);
}

// --- Place

Vector2 SceneObject::LocalPosition() const { return rectangle ? rectangle->LocalPosition() : position; }

void SceneObject::SetLocalPosition(Vector2 newPosition) {
  if (rectangle) rectangle->SetLocalPosition(newPosition);
  else position = newPosition;
}

Matrix SceneObject::WorldMatrix() const { return parent ? parent->WorldMatrix() * LocalMatrix() : LocalMatrix(); }

Vector2 SceneObject::Position() const { return parent ? parent->WorldMatrix() * LocalPosition() : LocalPosition(); }

void SceneObject::SetPosition(Vector2 newPosition) {
  SetLocalPosition(parent ? parent->WorldMatrix().Inverse() * newPosition : newPosition);
}

float SceneObject::Rotation() const { return parent ? parent->Rotation() + rotation : rotation; }

// Turning to 90 degrees below a parent at 30 stores 60.
void SceneObject::SetRotation(float degrees) { rotation = parent ? degrees - parent->Rotation() : degrees; }

Vector2 SceneObject::WorldScale() const { return parent ? parent->WorldScale() * scale : scale; }

// --- End

void SceneObject::Destroy() {
  // World is told once, however often this is called.
  if (doomed) return;
  doomed = true;
  World::Doomed(this);
}

void SceneObject::DestroyNow() {
  if (!Alive()) return;
  doomed = true;
  // Switched off first, so that components and children are updated while the object still has its
  // place in the tree.
  active = false;
  UpdateActive();
  World::Remove(this);
}

void SceneObject::DestroyChildren() {
  for (std::size_t i = 0; i < children.size(); ++i) children[i]->Destroy();
}

void SceneObject::MakePersistent() { Root().persistent = true; }
