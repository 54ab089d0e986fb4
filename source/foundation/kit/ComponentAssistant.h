#pragma once

#include <vector>

#include "engine/RunState.h"
#include "engine/SceneObject.h"

// Base of the board's managers, of which a scene has one each. The newest is the one in charge:
//   class Content : public ComponentAssistant<Content> { ... };
//   if (Content::main) Content::main->Initialize();
template <class T>
class ComponentAssistant : public Component {
 public:
  class Main {
   public:
    // None before the first was made, and after the newest was removed.
    T* Get() const {
      for (auto newest = made->rbegin(); newest != made->rend(); ++newest) {
        ComponentAssistant* assistant = newest->Get();
        if (!assistant) return nullptr;
        if (assistant->object && !assistant->object->IsTemplate()) return static_cast<T*>(assistant);
      }
      return nullptr;
    }
    operator T*() const { return Get(); }
    T* operator->() const {
      T* assistant = Get();
      if (!assistant) throw DeadReference(nullptr);
      return assistant;
    }
  };
  static constexpr Main main{};

 protected:
  ComponentAssistant() {
    std::erase_if(*made, [](const Ref<ComponentAssistant>& old) { return !old; });
    made->push_back(this);
  }

 private:
  // Templates and specimens are among them, as nothing tells them apart while they are being made.
  static inline RunState<std::vector<Ref<ComponentAssistant>>> made;
};
