/*
 * Keeps the list of living content: Add lets content initialize itself before queries can find it,
 * and Kill takes it out before OnKill runs.
 */
#include "foundation/kit/ILiveContent.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

std::size_t ILiveContent::KindOf(const ILiveContent& content) {
  static std::unordered_map<std::type_index, std::size_t> kinds;
  // The size is read before the insertion, so the first class gets 1; a known class keeps its
  // number.
  return kinds.emplace(typeid(content), kinds.size() + 1).first->second;
}

void ILiveContent::Add(ILiveContent* content) {
  content->Initialize();
  all->push_back(content);
}

void ILiveContent::Kill() {
  const auto place = std::find(all->begin(), all->end(), this);
  if (place != all->end()) all->erase(place);
  OnKill();
  object->Destroy();
}

void ILiveContent::KillEverything() {
  // A copy, because each Kill erases from the list itself.
  const std::vector<Ref<ILiveContent>> living = *all;
  for (const Ref<ILiveContent>& content : living)
    if (content) content->Kill();
  all->clear();
}

bool ILiveContent::EqualContent(const ILiveContent* other) const {
  if (!other) return false;
  if (other == this) return true;
  if (original && other->original) return original.Get() == other->original.Get();
  // Reached when at least one has no original, so one may be the template of the other.
  return other->original.Get() == object || original.Get() == other->object;
}
