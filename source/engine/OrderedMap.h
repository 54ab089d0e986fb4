#pragma once

#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

// A map that keeps its entries in the order in which they came, as stored records need it.
template <class K, class V>
class OrderedMap {
 public:
  using value_type = std::pair<K, V>;
  using key_type = K;
  using mapped_type = V;
  using iterator = typename std::vector<value_type>::iterator;
  using const_iterator = typename std::vector<value_type>::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> all) {
    for (const auto& [key, value] : all) (*this)[key] = value;
  }

  iterator begin() { return entries.begin(); }
  iterator end() { return entries.end(); }
  const_iterator begin() const { return entries.begin(); }
  const_iterator end() const { return entries.end(); }
  std::size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }

  bool contains(const K& key) const { return places.contains(key); }
  iterator find(const K& key) { return begin() + Place(key); }
  const_iterator find(const K& key) const { return begin() + Place(key); }
  V& at(const K& key) { return entries.at(Place(key)).second; }
  const V& at(const K& key) const { return entries.at(Place(key)).second; }
  // The value of the key, made at the end if it is new.
  V& operator[](const K& key) {
    const auto [place, isNew] = places.try_emplace(key, entries.size());
    if (isNew) entries.emplace_back(key, V());
    return entries[place->second].second;
  }

  // Takes as long as there are entries behind it.
  std::size_t erase(const K& key) {
    const auto found = find(key);
    if (found == end()) return 0;
    places.erase(key);
    for (auto later = entries.erase(found); later != end(); ++later) --places[later->first];
    return 1;
  }
  void clear() {
    entries.clear();
    places.clear();
  }

  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries == b.entries; }

 private:
  std::size_t Place(const K& key) const {
    const auto found = places.find(key);
    return found == places.end() ? entries.size() : found->second;
  }

  std::vector<value_type> entries;
  std::unordered_map<K, std::size_t> places;
};
