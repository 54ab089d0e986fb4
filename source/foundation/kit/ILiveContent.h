#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/RunState.h"
#include "engine/SceneObject.h"

// Base of everything on the board that is made from a template and lives for a while: slots, chips,
// blocks, goals, effects. One list holds all of them in the order in which they came. Queries run
// each frame, so the kind of each object is looked up only once for each type that is asked for:
//   ILiveContent::Count<IChip>([](IChip* chip) { return chip->falling; })
class ILiveContent : public Component {
 public:
  static inline RunState<std::vector<Ref<ILiveContent>>> all;

  // The template that it was copied from; none for objects that the registry did not make.
  Ref<SceneObject> original;

  // Runs when it joins the list. Its place is set after that, by whoever made it.
  virtual void Initialize() {}
  // Runs when it has left the list; the object goes at the end of the frame.
  virtual void OnKill() {}

  static void Add(ILiveContent* content);
  void Kill();
  static void KillEverything();

  // True for the same object, two copies of one template, or a copy and its template.
  bool EqualContent(const ILiveContent* other) const;

  // This object seen as a T (a class, a base or an interface), or none: a dynamic_cast that remembers
  // for each class where its T lies. Templates can be asked too.
  template <class T>
  T* As() {
    std::vector<std::ptrdiff_t>& known = places<T>;
    if (!kind) kind = KindOf(*this);
    if (known.size() <= kind) known.resize(kind + 1, notAsked);
    std::ptrdiff_t& place = known[kind];
    char* const start = reinterpret_cast<char*>(this);
    if (place == notAsked) {
      T* found = dynamic_cast<T*>(this);
      place = found ? reinterpret_cast<char*>(found) - start : noT;
    }
    return place == noT ? nullptr : reinterpret_cast<T*>(start + place);
  }

  // --- Queries over the living. T is a class, a base or an interface; a condition takes a T*, and
  // `from` is a template to whose copies the query keeps. A condition must not make or kill any.
  template <class T, class Condition = std::nullptr_t>
  static std::vector<T*> GetAll(const Condition& condition = nullptr, const ILiveContent* from = nullptr) {
    std::vector<T*> found;
    Search<T>(condition, from, [&](T* content) {
      found.push_back(content);
      return false;
    });
    return found;
  }
  template <class T, class Condition = std::nullptr_t>
  static int Count(const Condition& condition = nullptr, const ILiveContent* from = nullptr) {
    int count = 0;
    Search<T>(condition, from, [&](T*) {
      ++count;
      return false;
    });
    return count;
  }
  template <class T, class Condition = std::nullptr_t>
  static bool Contains(const Condition& condition = nullptr, const ILiveContent* from = nullptr) {
    return Search<T>(condition, from, [](T*) { return true; });
  }

 private:
  // Hands on each match until one is taken; tells whether one was.
  template <class T, class Condition, class Take>
  static bool Search(const Condition& condition, const ILiveContent* from, const Take& take) {
    for (const Ref<ILiveContent>& reference : *all) {
      ILiveContent* content = reference.Get();
      if (!content || (from && content->original.Get() != from->object)) continue;
      T* match = content->As<T>();
      if (!match) continue;
      if constexpr (!std::is_null_pointer_v<Condition>)
        if (!std::invoke(condition, match)) continue;
      if (take(match)) return true;
    }
    return false;
  }

  static constexpr std::ptrdiff_t notAsked = PTRDIFF_MAX, noT = PTRDIFF_MIN;
  template <class T>
  static inline std::vector<std::ptrdiff_t> places;
  static std::size_t KindOf(const ILiveContent& content);
  std::size_t kind = 0;  // a number for its class, from 1; 0 until someone asks
};
