#pragma once

#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/Component.h"

// Every component class that templates, saves and level files can name. One line in the class's own
// source file adds it:
//   template struct Registered<WInfo>;
class Classes {
 public:
  struct Entry {
    std::string name;
    Component* (*make)();
  };

  // All classes, by name, so that the order never depends on the linker.
  static const std::vector<Entry>& All();
  // A new component of that class, on no object yet; none when there is no such class.
  static Component* Make(std::string_view name);
  static const std::string& NameOf(const Component& component);

  // A never started specimen of each class that is a T (a base or an interface), in order of name.
  template <class T>
  static std::vector<T*> Kinds() {
    std::vector<T*> kinds;
    for (Component* specimen : Specimens())
      if (T* kind = dynamic_cast<T*>(specimen)) kinds.push_back(kind);
    return kinds;
  }

  static void Add(std::string_view name, const std::type_info& type, Component* (*make)());

 private:
  static const std::vector<Component*>& Specimens();
};

// The name as written in the code.
template <class T>
constexpr std::string_view ClassName() {
  constexpr std::string_view text = __PRETTY_FUNCTION__;
  constexpr std::size_t start = text.rfind("T = ") + 4;
  return text.substr(start, text.size() - start - 1);
}

template <class T>
struct Registered {
  Registered() = delete;  // there are none: naming the class is enough
  static inline const bool isAdded = [] {
    Classes::Add(ClassName<T>(), typeid(T), [] { return static_cast<Component*>(new T); });
    return true;
  }();
};
