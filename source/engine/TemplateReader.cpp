#include "engine/TemplateReader.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Text.h"

namespace {

// Elements that make an object, and the components that it gets.
struct Kind {
  std::string_view element;
  std::array<const char*, 2> components;
  bool isOnCanvas;
};
constexpr Kind kinds[] = {
    {"object", {}, false},       {"text", {"Text"}, true},
    {"image", {"Image"}, true},  {"button", {"Image", "Button"}, true},
    {"sprite", {"SpriteRenderer"}, false},
};

const Kind* FindKind(XmlElement element) {
  const auto* found = std::find_if(std::begin(kinds), std::end(kinds),
                                   [element](const Kind& kind) { return kind.element == element.Name(); });
  return found == std::end(kinds) ? nullptr : found;
}

std::string Capitalized(std::string_view text) {
  std::string name(text);
  name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
  return name;
}

// Words for anchors and pivots.
struct Side {
  std::string_view name;
  Vector2 min, max;
};
constexpr Side sides[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}},
    {"left", {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},
    {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},
    {"top left", {0, 1}, {0, 1}},
    {"top right", {1, 1}, {1, 1}},
    {"bottom left", {0, 0}, {0, 0}},
    {"bottom right", {1, 0}, {1, 0}},
    {"fill", {0, 0}, {1, 1}},
    {"fill left", {0, 0}, {0, 1}},
    {"fill right", {1, 0}, {1, 1}},
    {"fill top", {0, 1}, {1, 1}},
    {"fill bottom", {0, 0}, {1, 0}},
    {"fill width", {0, 0.5f}, {1, 0.5f}},
    {"fill height", {0.5f, 0}, {0.5f, 1}},
};

// Attributes that say something of the object itself; all others are fields of its components.
constexpr std::string_view ownAttributes[] = {"name",   "tag",  "layer", "active",   "at",       "size",   "anchor",
                                              "margin", "pivot", "scale", "rotation", "template", "object", "style"};

XmlDocument ParseFile(const std::string& file, const std::string& text) {
  try {
    return XmlDocument::Parse(text);
  } catch (const std::invalid_argument& fault) {
    throw std::runtime_error(file + ", " + fault.what());
  }
}

template <class T>
T Get(XmlElement element, const char* attribute, T otherwise) {
  try {
    return element.Get(attribute, std::move(otherwise));
  } catch (const std::invalid_argument& fault) {
    throw TemplateFault(element, fault.what());
  }
}

Side GetSide(XmlElement element, const char* attribute) {
  const std::string text = element.Get<std::string>(attribute);
  for (const Side& side : sides)
    if (side.name == text) return side;
  const auto point = Get(element, attribute, Vector2());
  return {{}, point, point};
}

bool HasAnyOf(XmlElement element, std::initializer_list<const char*> attributes) {
  return std::any_of(attributes.begin(), attributes.end(), [element](const char* name) { return element.Has(name); });
}

Component* FindComponent(const SceneObject& object, std::string_view className) {
  for (Component* component : object.Components())
    if (Classes::NameOf(*component) == className) return component;
  return nullptr;
}

struct Field {
  Members::Member member;
  SceneObject* object;
};

// "text" is a field of the object's components, or else of the first object below that has one;
// "Label.text" one of an object below, "Image.color" one of that component.
Field FindField(SceneObject* object, std::string_view name) {
  const std::size_t dot = name.rfind('.');
  if (dot != name.npos) {
    const std::string_view owner = name.substr(0, dot);
    name.remove_prefix(dot + 1);
    if (Component* component = FindComponent(*object, owner)) {
      Members members;
      component->Describe(members);
      return {members.Find(name), object};
    }
    object = object->FindBelow(owner);
    return object ? FindField(object, name) : Field();
  }
  for (Component* component : object->Components()) {
    Members members;
    component->Describe(members);
    if (const auto member = members.Find(name)) return {member, object};
  }
  for (SceneObject* child : object->Children())
    if (const Field field = FindField(child, name); field.member) return field;
  return {};
}

}  // namespace

TemplateReader::TemplateReader(const std::string& file, const std::string& text)
    : file(file), document(ParseFile(file, text)) {}

TemplateReader::~TemplateReader() {
  for (SceneObject* root : roots) delete root;
}

template <class Act>
void TemplateReader::Try(const Act& act) {
  try {
    act();
  } catch (const TemplateFault& fault) {
    throw std::runtime_error(file + ", line " + std::to_string(document.LineOf(fault.element)) + ": " + fault.what());
  }
}

SceneObject* TemplateReader::ReadTemplate(const std::string& name) {
  Try([&] {
    SceneObject* root = ReadObject(document.Root(), nullptr);
    if (!document.Root().Has("name")) root->name = name;
    root->isTemplateRoot = true;
  });
  return roots.front();
}

void TemplateReader::ReadScene() {
  Try([&] {
    for (const XmlElement element : document.Root().Children()) ReadObject(element, nullptr);
  });
}

std::vector<SceneObject*> TemplateReader::Finish() {
  Try([&] { fields.ResolveReferences(roots); });
  return std::exchange(roots, {});
}

// --- Objects

SceneObject* TemplateReader::ReadObject(XmlElement element, SceneObject* parent) {
  SceneObject* object = MakeObject(element);
  object->parent = parent;
  (parent ? parent->children : roots).push_back(object);

  const Kind* kind = FindKind(element);
  if (kind) {
    if (kind->isOnCanvas || (parent && parent->Rect()) || element.Child("Canvas")) AddRectangle(object);
    for (const char* name : kind->components)
      if (name) object->Put(MakeComponent(element, name));
  }
  // Without a size a text has no width to wrap at, and a picture takes its own.
  const bool needsSize = kind && kind->isOnCanvas && !HasAnyOf(element, {"size", "anchor"});
  if (auto* text = object->Get<Text>(); needsSize && text) text->wrap = false;
  ReadInto(object, element);
  if (auto* image = object->Get<Image>(); needsSize && image && image->sprite) image->SetNativeSize();
  return object;
}

// <use template="Common/GreenButton"/> or, for what stands in Common, <greenButton/>.
SceneObject* TemplateReader::MakeObject(XmlElement element) {
  const std::string name = Capitalized(element.Name());
  if (FindKind(element)) return new SceneObject(name);
  try {
    return Templates::Copy(element.Name() == "use" ? Get<std::string>(element, "template", "") : "Common/" + name);
  } catch (const std::invalid_argument& fault) {
    throw TemplateFault(element, fault.what());
  }
}

Component* TemplateReader::MakeComponent(XmlElement element, std::string_view className) {
  if (Component* component = Classes::Make(className)) return component;
  throw TemplateFault(element, "there is no component class " + std::string(className) + ", or it isn't registered");
}

void TemplateReader::AddRectangle(SceneObject* object) {
  auto* rectangle = new Rectangle;
  object->Put(rectangle);
  rectangle->anchoredPosition = {};
}

void TemplateReader::ReadInto(SceneObject* object, XmlElement element) {
  ReadPlace(object, element);
  ReadFields(object, element);
  // A component element changes the one that the object has already, else adds one.
  std::vector<Component*> given = object->Components();
  for (const XmlElement child : element.Children()) {
    if (std::isupper(static_cast<unsigned char>(child.Name()[0]))) {
      const auto old = std::find_if(given.begin(), given.end(),
                                    [&](Component* component) { return Classes::NameOf(*component) == child.Name(); });
      if (old == given.end()) object->Put(MakeComponent(child, child.Name()));
      ReadComponent(old == given.end() ? object->Components().back() : *old, child);
      if (old != given.end()) given.erase(old);
    } else if (child.Name() == "set") {
      const auto path = Get<std::string>(child, "object", "");
      SceneObject* inside = object->Find(path);
      if (!inside) inside = object->FindBelow(path);
      if (!inside) throw TemplateFault(child, "there is no object " + path);
      ReadInto(inside, child);
    } else {
      ReadObject(child, object);
    }
  }
}

void TemplateReader::ReadPlace(SceneObject* object, XmlElement element) {
  object->name = Get(element, "name", object->name);
  object->tag = Get(element, "tag", object->tag);
  object->layer = Get(element, "layer", object->layer);
  object->active = Get(element, "active", object->active);
  object->scale = Get(element, "scale", object->scale);
  object->rotation = Get(element, "rotation", object->rotation);
  if (!object->Rect() && HasAnyOf(element, {"size", "anchor", "margin", "pivot"})) AddRectangle(object);
  Rectangle* rectangle = object->Rect();
  if (!rectangle) {
    object->position = Get(element, "at", object->position);
    return;
  }
  if (element.Has("anchor")) {
    const Side side = GetSide(element, "anchor");
    rectangle->anchorMin = side.min;
    rectangle->anchorMax = side.max;
    if (side.min.x != side.max.x) rectangle->sizeDelta.x = 0;
    if (side.min.y != side.max.y) rectangle->sizeDelta.y = 0;
  }
  if (element.Has("pivot")) rectangle->pivot = GetSide(element, "pivot").min;
  rectangle->anchoredPosition = Get(element, "at", rectangle->anchoredPosition);
  rectangle->sizeDelta = Get(element, "size", rectangle->sizeDelta);
  if (element.Has("margin")) {
    const Vector2 margin = Get(element, "margin", Vector2());
    if (rectangle->anchorMin.x != rectangle->anchorMax.x) rectangle->sizeDelta.x = -2 * margin.x;
    if (rectangle->anchorMin.y != rectangle->anchorMax.y) rectangle->sizeDelta.y = -2 * margin.y;
  }
}

// --- Fields

// A style's attributes come before the element's own.
template <class Set>
void TemplateReader::ForEachAttribute(XmlElement element, const Set& set) {
  if (element.Has("style")) {
    const auto name = element.Get<std::string>("style");
    const XmlElement style = Templates::FindStyle(name);
    if (!style) throw TemplateFault(element, "there is no style " + name);
    for (const auto& [field, text] : style.Attributes()) set(field, text);
  }
  for (const auto& [field, text] : element.Attributes())
    if (field != "style") set(field, text);
}

void TemplateReader::ReadFields(SceneObject* object, XmlElement element) {
  const auto set = [&](std::string_view name, std::string_view text) {
    if (std::find(std::begin(ownAttributes), std::end(ownAttributes), name) != std::end(ownAttributes)) return;
    const Field field = FindField(object, name);
    if (!field.member) throw TemplateFault(element, "there is no field " + std::string(name));
    fields.Read(field.member, element, text, field.object);
  };
  ForEachAttribute(element, set);
  if (!element.Text().empty()) set("text", element.Text());
}

void TemplateReader::ReadComponent(Component* component, XmlElement element) {
  Members members;
  component->Describe(members);
  const auto find = [&](XmlElement at, std::string_view name) {
    const Members::Member member = members.Find(name);
    if (!member) throw TemplateFault(at, Classes::NameOf(*component) + " has no field " + std::string(name));
    return member;
  };
  ForEachAttribute(element, [&](std::string_view name, std::string_view text) {
    if (name == "enabled") component->SetEnabled(Get(element, "enabled", true));
    else fields.Read(find(element, name), element, text, component->object);
  });
  for (const XmlElement child : element.Children()) fields.Read(find(child, child.Name()), child, component->object);
}
