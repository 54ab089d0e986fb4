/*
 * Checks a request's parameters once, when the query is made, so that what follows can rely on
 * their types. Choose then gives each child a criterion, keeps those that fit, sorts them and cuts
 * the list at its ends. One order, IsBefore, serves both the bounds and the sorting.
 */
#include "cloud/Query.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <tuple>
#include <vector>

#include "cloud/Refusal.h"
#include "cloud/TreePath.h"

namespace {

constexpr std::array names{"orderBy", "equalTo", "startAt", "endAt", "limitToFirst", "limitToLast"};

// Flags, then numbers, then texts, and what is missing last.
bool IsBefore(const nlohmann::json& a, const nlohmann::json& b) {
  const auto rank = [](const nlohmann::json& value) {
    return value.is_boolean() ? 0 : value.is_number() ? 1 : value.is_string() ? 2 : value.is_null() ? 4 : 3;
  };
  if (rank(a) != rank(b)) return rank(a) < rank(b);
  // Two lists or objects, or two nulls, count as equal; none of them is compared by content.
  return rank(a) < 3 && a < b;
}

}  // namespace

Query::Query() = default;
Query::~Query() = default;

Query::Query(const std::map<std::string, std::string>& given) {
  for (const char* name : names) {
    const auto found = given.find(name);
    if (found == given.end()) continue;
    nlohmann::json value = nlohmann::json::parse(found->second, nullptr, false);
    const bool isLimit = std::string_view(name).starts_with("limit");
    // Comparing pointers is enough for orderBy, as the name comes out of that same array. Limits
    // of -1 or 2.5 are refused here, so Choose can read them as sizes.
    if (value.is_structured() || value.is_discarded() || (isLimit && !value.is_number_unsigned()) ||
        (name == names[0] && !value.is_string()))
      throw Refusal{400, std::string(name) + " can't be read"};
    parameters[name] = std::move(value);
  }
}

Query Query::First(const std::string& orderBy, std::size_t count) {
  // The constructor parses JSON, so the bare name needs its quotes.
  return Query({{"orderBy", nlohmann::json(orderBy).dump()}, {"limitToFirst", std::to_string(count)}});
}

Query Query::Last(const std::string& orderBy, std::size_t count) {
  return Query({{"orderBy", nlohmann::json(orderBy).dump()}, {"limitToLast", std::to_string(count)}});
}

std::string Query::Text() const { return IsEmpty() ? std::string() : nlohmann::json(parameters).dump(); }

const nlohmann::json* Query::Find(const char* name) const {
  const auto found = parameters.find(name);
  return found == parameters.end() ? nullptr : &found->second;
}

nlohmann::json Query::Criterion(const std::string& key, const nlohmann::json& child,
                                const std::vector<std::string_view>& names) const {
  const nlohmann::json* order = Find("orderBy");
  if (!order || *order == "$key") return key;
  if (*order == "$value") return child;
  const nlohmann::json* value = &child;
  for (const std::string_view name : names) {
    const auto found = value->is_object() ? value->find(name) : value->end();
    // A step that leads nowhere gives null, which sorts behind everything else.
    if (found == value->end()) return nullptr;
    value = &*found;
  }
  return *value;
}

bool Query::Fits(const nlohmann::json& criterion) const {
  const nlohmann::json *equal = Find("equalTo"), *first = Find("startAt"), *last = Find("endAt");
  // Both bounds belong to the range. Since texts and null rank behind numbers, startAt 5 alone
  // also keeps "a" and children without a criterion, while endAt 5 drops them.
  return (!equal || criterion == *equal) && (!first || !IsBefore(criterion, *first)) &&
         (!last || !IsBefore(*last, criterion));
}

nlohmann::ordered_json Query::Choose(const nlohmann::json& node) const {
  struct Row {
    nlohmann::json criterion;
    std::string key;
    const nlohmann::json* child;
  };
  const nlohmann::json* order = Find("orderBy");
  const std::vector<std::string_view> names =
      TreePath::Split(order ? std::string_view(order->get_ref<const std::string&>()) : std::string_view());
  std::vector<Row> rows;
  for (const auto& [key, child] : node.items())
    if (!child.is_null())
      if (nlohmann::json criterion = Criterion(key, child, names); Fits(criterion))
        rows.push_back({std::move(criterion), key, &child});
  // Stable, so that children with equal criteria stay in the node's own order.
  std::stable_sort(rows.begin(), rows.end(),
                   [](const Row& a, const Row& b) { return IsBefore(a.criterion, b.criterion); });

  // A limit beyond the rows must do nothing: resize would add empty ones. With both limits the
  // second cuts what the first left: of five rows, 3 first and then 2 last leave the second and
  // third.
  if (const nlohmann::json* limit = Find("limitToFirst"); limit && *limit < rows.size())
    rows.resize(limit->get<std::size_t>());
  if (const nlohmann::json* limit = Find("limitToLast"); limit && *limit < rows.size())
    rows.erase(rows.begin(), rows.end() - limit->get<std::ptrdiff_t>());

  // Each key comes once. The usual way to add one looks through all that are there.
  nlohmann::ordered_json::object_t chosen;
  for (const Row& row : rows) chosen.emplace_back(row.key, *row.child);
  return chosen;
}
