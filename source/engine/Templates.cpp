/*
 * Keeps templates by path, reading each file when it is first asked for, and hands out copies of
 * the kept trees. Find fills the entries through a TemplateReader, which comes back to Copy for
 * templates used inside others; the state of an entry is what reveals a template that uses itself.
 * Trees found here belong to the entries until Clear, while copies and scenes go to the caller.
 */
#include "engine/Templates.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/Files.h"
#include "engine/SceneObject.h"
#include "engine/TemplateReader.h"

namespace {

struct TemplateEntry {
  SceneObject* tree = nullptr;  // none while its file is read
  bool isComplete = false;      // references found their objects
};

struct TemplatesState {
  std::map<std::string, TemplateEntry, std::less<>> entries;
  // Read at the first need of a style and kept until Clear.
  std::optional<XmlDocument> styles;
};
// Not a RunState: the trees have to be deleted, by Clear.
TemplatesState templates;

std::string Folder() { return Files::Assets() + "/templates"; }

}  // namespace

SceneObject* Templates::Find(std::string_view path) {
  if (const auto found = templates.entries.find(path); found != templates.entries.end()) {
    if (!found->second.tree) throw std::invalid_argument("the template " + std::string(path) + " uses itself");
    return found->second.tree;
  }
  const std::string file = Files::Below(Folder(), path);
  const auto text = file.empty() ? std::nullopt : Files::Read(file + ".xml");
  // Not remembered, so a file that is added later is found by the next call.
  if (!text) return nullptr;

  // Entered before reading, so that a nested use of the same path meets an entry without a tree.
  // The reference stays valid while nested templates add theirs, as a map doesn't move its
  // entries.
  TemplateEntry& entry = templates.entries[std::string(path)];
  try {
    TemplateReader reader("templates/" + std::string(path) + ".xml", *text);
    // "Common/GreenButton" gives "GreenButton"; without a slash, rfind's npos plus 1 is 0 and the
    // whole path is the name.
    entry.tree = reader.ReadTemplate(std::string(path.substr(path.rfind('/') + 1)));
    reader.Finish();
    entry.isComplete = true;
    return entry.tree;
  } catch (...) {
    // By now the reader has gone and deleted its trees. Without the erase, the next Find would
    // report a template that uses itself instead of the real fault.
    templates.entries.erase(std::string(path));
    throw;
  }
}

SceneObject* Templates::Copy(std::string_view path) {
  const SceneObject* tree = Find(path);
  if (!tree) throw std::invalid_argument("there is no template " + std::string(path));
  // The tree is there already while Finish resolves its references, but a copy made then would
  // have them empty.
  if (!templates.entries.find(path)->second.isComplete)
    throw std::invalid_argument("the template " + std::string(path) + " uses itself");
  return tree->CopyTree();
}

SceneObject* Templates::Make(std::string_view path, SceneObject* parent) {
  SceneObject* copy = Copy(path);
  copy->Enter(parent);
  return copy;
}

SceneObject* Templates::Add(std::string path, SceneObject* tree) {
  SceneObject* copy = tree->CopyTree();
  copy->isTemplateRoot = true;
  // Only after the copy is made, which reads from it.
  tree->DestroyNow();
  TemplateEntry& entry = templates.entries[std::move(path)];
  delete entry.tree;
  entry = {copy, true};
  return copy;
}

std::vector<std::string> Templates::List(std::string_view folder) {
  std::vector<std::string> paths;
  const auto add = [&](const std::string& path) {
    if (folder.empty() || path.starts_with(std::string(folder) + "/")) paths.push_back(path);
  };
  // With an error code, a missing folder gives an empty loop instead of an exception.
  std::error_code error;
  for (const auto& file : std::filesystem::recursive_directory_iterator(Folder(), error))
    if (file.path().extension() == ".xml") add(file.path().lexically_relative(Folder()).replace_extension().string());
  for (const auto& [path, entry] : templates.entries) add(path);
  std::sort(paths.begin(), paths.end());
  // A template that was both read and found on disk is in the list twice; unique needs the sorted
  // order to see it.
  paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
  return paths;
}

std::vector<SceneObject*> Templates::LoadScene(std::string_view path) {
  const std::string file = Files::Below(Files::Assets() + "/scenes", path);
  const auto text = file.empty() ? std::nullopt : Files::Read(file + ".xml");
  if (!text) throw std::invalid_argument("there is no scene " + std::string(path));
  TemplateReader reader("scenes/" + std::string(path) + ".xml", *text);
  reader.ReadScene();
  return reader.Finish();
}

XmlElement Templates::FindStyle(const std::string& name) {
  if (!templates.styles)
    templates.styles = XmlDocument::Parse(Files::Read(Files::Assets() + "/styles.xml").value_or("<styles/>"));
  return templates.styles->Root().Child(name.c_str());
}

void Templates::Clear() {
  for (const auto& [path, entry] : templates.entries) delete entry.tree;
  templates = {};
}
