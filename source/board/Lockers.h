#pragma once

#include <algorithm>
#include <vector>

#include "foundation/kit/ILiveContent.h"

// Things on the board that others wait for: while one is in the list, nothing falls, or no goal is
// checked. A thing that was removed counts no longer, so a forgotten entry can't stop the game.
class Lockers {
 public:
  void Add(ILiveContent* content) { list.push_back(content); }
  void Remove(const ILiveContent* content) {
    const auto found = std::find(list.begin(), list.end(), content);
    if (found != list.end()) list.erase(found);
  }
  void Clear() { list.clear(); }
  bool IsEmpty() {
    if (!list.empty()) std::erase_if(list, [](const Ref<ILiveContent>& content) { return !content; });
    return list.empty();
  }

 private:
  std::vector<Ref<ILiveContent>> list;
};
