#include "cloud/OnWrite.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "cloud/Limits.h"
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

struct WithinListener {
  std::string nodes;
  OnWrite::Within run, runForMany;
};
std::vector<WithinListener>& AllWithin() {
  static std::vector<WithinListener> all;
  return all;
}

// Where to look for nodes of the form, which the path is, leads into or lies above: at the node itself, or as far as
// names are given. Empty when there is none.
std::string StartAt(const Segments& path, const Segments& form) {
  if (!TreePath::IsOnWay(path, form)) return {};
  std::string place;
  for (std::size_t i = 0; i < form.size(); ++i) {
    if (i >= path.size() && form[i] == "*") return place;
    place = TreePath::Join(place, i < path.size() ? path[i] : form[i]);
  }
  return place;
}

// All nodes of the form at those places or below them.
std::map<std::string, nlohmann::json> Collect(const Tree& tree, std::set<std::string> places, const Segments& form) {
  std::map<std::string, nlohmann::json> found;
  while (!places.empty()) {
    std::set<std::string> below;
    tree.ForEach(places, [&](const std::string& place) {
      nlohmann::json node = tree.Read(place);
      if (TreePath::Split(place).size() == form.size())
        found[place] = std::move(node);
      else if (node.is_structured())
        for (const auto& [name, child] : node.items())
          below.insert(StartAt(TreePath::Split(TreePath::Join(place, name)), form));
    });
    places = std::move(below);
  }
  return found;
}

// The one node of that form around the path, or below it by names that are given; empty when there is none.
std::string NodeAt(const std::string& path, const std::string& nodes) {
  const Segments form = TreePath::Split(nodes);
  const std::string node = StartAt(TreePath::Split(path), form);
  return TreePath::Split(node).size() == form.size() ? node : std::string();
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

void OnWrite::AnywhereIn(const char* nodes, Within run, Within runForMany) {
  AllWithin().push_back({nodes, std::move(run), std::move(runForMany)});
}

OnWrite::Nodes OnWrite::Find(const Tree& tree, const Tree::Values& values) {
  std::vector<Segments> paths;
  for (const auto& [path, value] : values) paths.push_back(TreePath::Split(path));
  Nodes nodes;
  for (const Listener& listener : AllListeners()) {
    const Segments form = TreePath::Split(listener.nodes);
    std::set<std::string> places;
    for (const Segments& path : paths) places.insert(StartAt(path, form));
    places.erase("");
    nodes.push_back(Collect(tree, std::move(places), form));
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
    const Tree::Limit enough(work.tree, Limits::request / 2);  // who writes there can't help how much there was
    std::set<std::string> nodes;
    for (const auto& [path, value] : values) nodes.insert(NodeAt(path, listener.nodes));
    nodes.erase("");
    constexpr std::size_t many = 10;
    if (nodes.size() > many && listener.runForMany)
      for (const std::string& node : nodes) listener.runForMany(work, node);
    else
      work.tree.ForEach(nodes, [&](const std::string& node) { listener.run(work, node); });
  }
}
