#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <vector>

#include "engine/Random.h"
#include "foundation/kit/URandom.h"

// What the board asks of its lists and maps and the standard library has no short word for. "None"
// is the element type's own empty value.
namespace Utils {

// The value under a key, or none.
template <class Map>
typename Map::mapped_type Get(const Map& map, const typename Map::key_type& key) {
  const auto found = map.find(key);
  return found == map.end() ? typename Map::mapped_type() : found->second;
}

// The element at an index, or none behind the end.
template <class T>
T Get(const std::vector<T>& list, std::size_t index) {
  return index < list.size() ? list[index] : T();
}

template <class List, class Condition>
bool Contains(const List& list, const Condition& condition) {
  return std::any_of(list.begin(), list.end(), condition);
}

template <class List, class Condition>
int Count(const List& list, const Condition& condition) {
  return static_cast<int>(std::count_if(list.begin(), list.end(), condition));
}

// The first element with the greatest value, or none.
template <class T, class Selector>
T GetMax(const std::vector<T>& list, const Selector& selector) {
  T found{};
  auto best = static_cast<decltype(selector(found))>(std::numeric_limits<std::int32_t>::min());
  for (const T& element : list)
    if (const auto value = selector(element); value > best) {
      best = value;
      found = element;
    }
  return found;
}

// The first element with the least value, or none.
template <class T, class Selector>
T GetMin(const std::vector<T>& list, const Selector& selector) {
  T found{};
  auto best = std::numeric_limits<decltype(selector(found))>::max();
  for (const T& element : list)
    if (const auto value = selector(element); value < best) {
      best = value;
      found = element;
    }
  return found;
}

template <class T>
T GetRandom(const std::vector<T>& list) {
  return list.empty() ? T() : Random::Choice(list);
}
template <class T>
T GetRandom(const std::vector<T>& list, URandom& random, std::string_view key = {}) {
  return list.empty() ? T() : list[random.Range(0, static_cast<int>(list.size()) - 1, key)];
}

// The same elements in another order, in which none keeps its place.
template <class T>
std::vector<T> Unsort(std::vector<T> list, URandom* random = nullptr) {
  for (int i = static_cast<int>(list.size()) - 1; i > 0; --i)
    std::swap(list[i], list[random ? random->Range(0, i - 1) : Random::Range(0, i)]);
  return list;
}

}  // namespace Utils
