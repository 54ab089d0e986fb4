#include "cloud/OnWrite.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "cloud/TreePath.h"

namespace {

using Segments = std::vector<std::string_view>;

struct Listener {
  std::string nodes;
  OnWrite::Run run;
};
// In order of their nodes, since that of the files is one of chance.
std::vector<Listener>& AllListeners() {
  static std::vector<Listener> all;
  return all;
}

bool Fits(std::string_view pattern, std::string_view name) { return pattern == "*" || pattern == name; }

struct WithinListener {
  std::string nodes;
  OnWrite::Within run;
};
std::vector<WithinListener>& AllWithin() {
  static std::vector<WithinListener> all;
  return all;
}

// All nodes of the form that lie at or below the path.
void Collect(const Tree& tree, const std::string& path, const Segments& form, std::size_t depth,
             std::map<std::string, nlohmann::json>& found) {
  if (depth < form.size() && form[depth] != "*")
    return Collect(tree, TreePath::Join(path, form[depth]), form, depth + 1, found);
  if (found.contains(path)) return;
  nlohmann::json node = tree.Read(path);
  if (depth == form.size()) {
    found[path] = std::move(node);
  } else if (node.is_structured()) {
    for (const auto& [name, child] : node.items()) Collect(tree, TreePath::Join(path, name), form, depth + 1, found);
  }
}

// The node itself, when the path leads into it.
void CollectAround(const Tree& tree, const Segments& path, const Segments& form,
                   std::map<std::string, nlohmann::json>& found) {
  std::string place;
  const std::size_t depth = std::min(path.size(), form.size());
  for (std::size_t i = 0; i < depth; ++i) {
    if (!Fits(form[i], path[i])) return;
    place = TreePath::Join(place, path[i]);
  }
  Collect(tree, place, form, depth, found);
}

// The one node of that form around the path, or below it by names that are given; empty when there is none.
std::string NodeAt(const std::string& path, const std::string& nodes) {
  const Segments segments = TreePath::Split(path), form = TreePath::Split(nodes);
  std::string node;
  for (std::size_t i = 0; i < form.size(); ++i) {
    if (i < segments.size() ? !Fits(form[i], segments[i]) : form[i] == "*") return {};
    node = TreePath::Join(node, i < segments.size() ? segments[i] : form[i]);
  }
  return node;
}

std::vector<std::string> Names(const std::string& path, const std::string& nodes) {
  const Segments segments = TreePath::Split(path), form = TreePath::Split(nodes);
  std::vector<std::string> names;
  for (std::size_t i = 0; i < form.size(); ++i)
    if (form[i] == "*") names.emplace_back(segments[i]);
  return names;
}

const nlohmann::json& At(const std::map<std::string, nlohmann::json>& nodes, const std::string& path) {
  static const nlohmann::json none;
  const auto found = nodes.find(path);
  return found == nodes.end() ? none : found->second;
}

}  // namespace

OnWrite::OnWrite(const char* nodes, Run run) {
  AllListeners().insert(std::ranges::upper_bound(AllListeners(), nodes, {}, &Listener::nodes), {nodes, run});
}

void OnWrite::AnywhereIn(const char* nodes, Within run) { AllWithin().push_back({nodes, std::move(run)}); }

OnWrite::Nodes OnWrite::Find(const Tree& tree, const Tree::Values& values) {
  Nodes nodes(AllListeners().size());
  for (const auto& [path, value] : values) {
    const Segments segments = TreePath::Split(path);
    for (std::size_t i = 0; i < nodes.size(); ++i)
      CollectAround(tree, segments, TreePath::Split(AllListeners()[i].nodes), nodes[i]);
  }
  return nodes;
}

void OnWrite::Tell(const Work& work, const std::string& writer, const Nodes& before, const Nodes& after) {
  for (std::size_t i = 0; i < before.size(); ++i) {
    std::map<std::string, nlohmann::json> paths = before[i];
    paths.insert(after[i].begin(), after[i].end());
    for (const auto& [path, ignored] : paths) {
      const nlohmann::json &was = At(before[i], path), &is = At(after[i], path);
      if (was != is) AllListeners()[i].run({work, writer, path, Names(path, AllListeners()[i].nodes), was, is});
    }
  }
}

void OnWrite::TellWithin(const Work& work, const Tree::Values& values) {
  for (const WithinListener& listener : AllWithin()) {
    std::set<std::string> nodes;
    for (const auto& [path, value] : values) nodes.insert(NodeAt(path, listener.nodes));
    nodes.erase("");
    for (const std::string& node : nodes) listener.run(work, node);
  }
}
