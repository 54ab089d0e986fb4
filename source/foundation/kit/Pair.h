/*
 * Makes {1, 2} and {2, 1} the same key for unordered containers: equality tries both orders, and
 * the hash is a sum, which ignores order.
 */
#pragma once

#include <functional>

// Two values whose order doesn't count.
template <class T>
struct Pair {
  T a;
  T b;

  friend bool operator==(const Pair& one, const Pair& other) {
    return (one.a == other.a && one.b == other.b) || (one.a == other.b && one.b == other.a);
  }
};

template <class T>
struct std::hash<Pair<T>> {
  std::size_t operator()(const Pair<T>& pair) const { return std::hash<T>()(pair.a) + std::hash<T>()(pair.b); }
};
