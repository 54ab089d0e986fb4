#pragma once

#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Chooses children of a node. They are ordered by their key, their value or one of their children;
// those that lack that child come last.
class Query {
 public:
  Query();
  ~Query();
  // From the parameters of a request: orderBy ("$key", "$value" or a child's path), equalTo, startAt,
  // endAt, limitToFirst, limitToLast, each as JSON. Others are ignored.
  explicit Query(const std::map<std::string, std::string>& parameters);
  // Some at one end of an order.
  static Query First(const std::string& orderBy, std::size_t count);
  static Query Last(const std::string& orderBy, std::size_t count);

  bool IsEmpty() const { return parameters.empty(); }
  // One of the parameters; null if it wasn't given.
  const nlohmann::json* Find(const char* name) const;
  // The same for queries that choose alike.
  std::string Text() const;
  // The chosen children, in order, by key.
  nlohmann::ordered_json Choose(const nlohmann::json& node) const;

 private:
  // `names` lead to what it's ordered by.
  nlohmann::json Criterion(const std::string& key, const nlohmann::json& child,
                           const std::vector<std::string_view>& names) const;
  bool Fits(const nlohmann::json& criterion) const;

  std::map<std::string, nlohmann::json> parameters;
};
