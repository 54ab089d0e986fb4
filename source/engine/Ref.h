#pragma once

#include <type_traits>
#include <utility>

#include "engine/Object.h"

// A weak handle on a scene object, a component or one of its interfaces. It tests false once the
// object was removed, and using it then throws DeadReference. Members that point at objects are
// Refs; plain pointers are for parameters and locals that don't outlive the call.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) { Set(target); }
  Ref(const Ref& other) : target(other.target), life(other.life) { Share(); }
  Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), life(std::exchange(other.life, nullptr)) {}
  template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
  Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
  ~Ref() {
    if (life) life->Release();
  }

  Ref& operator=(Ref other) noexcept {
    std::swap(target, other.target);
    std::swap(life, other.life);
    return *this;
  }

  // The object, or none when it was removed or never set.
  T* Get() const { return life && life->object ? target : nullptr; }
  operator T*() const { return Get(); }
  T* operator->() const {
    if (!life || !life->object) throw DeadReference(life);
    return target;
  }
  T& operator*() const { return *operator->(); }

  // True when something was set once, even if it was removed since.
  bool WasSet() const { return life != nullptr; }

 private:
  void Set(T* to) {
    if (!to) return;
    const Object* object;
    if constexpr (std::is_convertible_v<T*, const Object*>) object = to;
    else object = dynamic_cast<const Object*>(to);
    if (!object) return;
    target = to;
    life = object->GetLife();
    Share();
  }
  void Share() {
    if (life) ++life->refs;
  }

  T* target = nullptr;
  Life* life = nullptr;
};
