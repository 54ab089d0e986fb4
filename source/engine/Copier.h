#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/Type.h"

class Object;

// Makes deep copies through the lists of members: references inside what was copied lead into the
// copy, and members that shared one value share one copy of it.
class Copier {
 public:
  // Tells that references to `original` have to lead to `copy`.
  void Pair(Object* original, Object* copy) { copies[original] = copy; }

  // Copies all members of a component or record. Call Redirect once everything was copied.
  template <class T>
  void CopyMembers(const T& from, T& to) {
    CopyList([&](Fields& f) { const_cast<T&>(from).Describe(f); }, [&](Fields& f) { to.Describe(f); });
  }
  void Redirect();

 private:
  struct Member {
    const Type* type;
    void* value;
  };
  using Describe = std::function<void(Fields&)>;

  void CopyList(const Describe& from, const Describe& to);
  void Redirect(const Type& type, void* value);

  std::map<const Object*, Object*> copies;
  std::map<const void*, std::shared_ptr<void>> sharedCopies;
  std::vector<Member> toRedirect;
};

// A deep copy of a record.
template <class T>
T CopyRecord(const T& record) {
  T copy;
  Copier copier;
  copier.CopyMembers(record, copy);
  copier.Redirect();
  return copy;
}
