/*
 * Keeps templates by name and hands them out, as they are or as copies. They come from items
 * already set or from paths, which may be read from a text list. Initialize looks the paths up, at
 * OnCreate or at the first query, whichever is earlier. MakeLive makes copies that remember their
 * template, and OriginalOf leads from a component back to it.
 */
#include "foundation/kit/Content.h"

#include <sstream>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "engine/Templates.h"

template struct Registered<Content>;

void Content::Item::Describe(Fields& f) { f("item", item)("path", path); }

void Content::Describe(Fields& f) { f("list", list)("cItems", cItems)("SDSymbols", SDSymbols); }

void Content::OnCreate() {
  if (!initialized) Initialize();
}

void Content::ReadList() {
  const std::optional<std::string> text = Resources::Text(list);
  if (!text) return Log::Error("[Content] There is no list of templates " + list);
  std::istringstream lines(*text);
  for (std::string line; std::getline(lines, line);)
    if (!line.empty()) cItems.push_back({nullptr, line});
}

void Content::Initialize() {
  if (cItems.empty() && !list.empty()) ReadList();
  for (Item& item : cItems)
    if (!item.item && !item.path.empty()) item.item = Templates::Find(item.path);
  // Drops what wasn't found, so the loop below can follow item.item without a test.
  std::erase_if(cItems, [](const Item& item) {
    if (!item.item) Log::Warning("[Content] There is no template " + item.path);
    return !item.item;
  });

  // Filled aside and moved in at the end, so two templates of one name throw before content or
  // initialized change.
  std::map<std::string, Ref<SceneObject>, std::less<>> byName;
  for (const Item& item : cItems)
    if (!byName.emplace(item.item->name, item.item).second)
      throw std::invalid_argument("Two templates are named " + item.item->name);
  content = std::move(byName);
  initialized = true;
}

const std::vector<Content::Item>& Content::Items() {
  static const std::vector<Item> none;
  if (!main) return none;
  if (!main->initialized) main->Initialize();
  return main->cItems;
}

SceneObject* Content::GetTemplate(std::string_view key) {
  // Items does the late Initialize, and a list with something in it also proves that main exists.
  if (Items().empty()) return nullptr;
  const auto found = main->content.find(key);
  return found == main->content.end() ? nullptr : found->second.Get();
}

SceneObject* Content::GetItem(std::string_view key) {
  const SceneObject* found = GetTemplate(key);
  return found ? found->Copy() : nullptr;
}

SceneObject* Content::OriginalOf(const Component* reference) {
  const auto* live = dynamic_cast<const ILiveContent*>(reference);
  if (live && live->original) return live->original;
  // The name only leads to a candidate; the reference must sit on that very object, so a plain
  // copy of the same name throws.
  SceneObject* found = reference ? GetTemplate(reference->object->name) : nullptr;
  if (!found || found != reference->object)
    throw std::invalid_argument(
        "This is a wrong reference. Use only original references from Content manager or instances which was created "
        "by original reference.");
  return found;
}

SceneObject* Content::MakeLive(SceneObject* original) {
  if (!original->Get<ILiveContent>()) throw std::invalid_argument("The ref type must be assignable from ILiveContent");
  SceneObject* copy = original->Copy();
  copy->name = original->name;
  auto* content = copy->Get<ILiveContent>();
  // Set before Add, and what OriginalOf later returns for this copy.
  content->original = original;
  ILiveContent::Add(content);
  return copy;
}
