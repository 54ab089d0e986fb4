/*
 * Turns the XML of one template or scene into trees of objects with their components and fields.
 * ReadObject makes an object, hooks it into its parent or into roots, and has ReadInto apply the
 * element's attributes and children, which leads back to ReadObject for nested objects. An
 * attribute is tried as a setting of the object itself first, then as a field of a component.
 * Finish has to come after reading, since references are resolved over the whole set of trees;
 * until it succeeds the reader owns them, and its destructor deletes them.
 */
#include "engine/TemplateReader.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <sstream>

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
  // Places that aren't filled are null, and ReadObject skips them: {"Text"} leaves the second one
  // null.
  std::array<const char*, 2> components;
  bool isOnCanvas;
};
constexpr Kind kinds[] = {
    {"object", {}, false},
    {"text", {"Text"}, true},
    {"image", {"Image"}, true},
    {"button", {"Image", "Button"}, true},
    {"sprite", {"SpriteRenderer"}, false},
};

// Null means that the name isn't built in, and MakeObject then looks for a template instead.
const Kind* FindKind(XmlElement element) {
  const auto* found = std::find_if(std::begin(kinds), std::end(kinds),
                                   [element](const Kind& kind) { return kind.element == element.Name(); });
  return found == std::end(kinds) ? nullptr : found;
}

std::string Capitalized(std::string_view text) {
  std::string name(text);
  // The cast to unsigned char matters: toupper is undefined for negative values, which bytes
  // beyond ASCII can be where char is signed.
  name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
  return name;
}

// A text between tags may be broken into lines; it reads on with single blanks.
std::string Joined(std::string_view lines) {
  std::istringstream words{std::string(lines)};
  std::string text;
  for (std::string word; words >> word;) text += (text.empty() ? "" : " ") + word;
  return text;
}

// Words for anchors and pivots.
struct Side {
  std::string_view name;
  // Equal on an axis, they pin the rectangle to a point there; different, they stretch it along
  // that axis.
  Vector2 min, max;
};
constexpr Side sides[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"left", {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},        {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},       {"top left", {0, 1}, {0, 1}},
    {"top right", {1, 1}, {1, 1}},          {"bottom left", {0, 0}, {0, 0}},
    {"bottom right", {1, 0}, {1, 0}},       {"fill", {0, 0}, {1, 1}},
    {"fill left", {0, 0}, {0, 1}},          {"fill right", {1, 0}, {1, 1}},
    {"fill top", {0, 1}, {1, 1}},           {"fill bottom", {0, 0}, {1, 0}},
    {"fill width", {0, 0.5f}, {1, 0.5f}},   {"fill height", {0.5f, 0}, {0.5f, 1}},
};

// A syntax fault leaves as runtime_error on purpose: MakeObject catches only invalid_argument, so
// a fault in a nested template keeps its own file name instead of being blamed on the element that
// uses it.
XmlDocument ParseFile(const std::string& file, const std::string& text) {
  try {
    return XmlDocument::Parse(text);
  } catch (const std::invalid_argument& fault) {
    throw std::runtime_error(file + ", " + fault.what());
  }
}

// Works only for a T whose TypeOf is a ScalarType, as the cast isn't checked. Text that can't be
// read becomes a fault of the element.
template <class T>
void Parse(XmlElement element, std::string_view attribute, std::string_view text, T& value) {
  if (!static_cast<const ScalarType&>(TypeOf<T>()).Read(&value, text))
    throw TemplateFault(element, "wrong " + std::string(attribute) + ": " + std::string(text));
}

// A word from the table gives its two corners; other text is read as a point that serves as both.
// So "top left" and the point (0, 1) mean the same.
Side ParseSide(XmlElement element, std::string_view attribute, std::string_view text) {
  for (const Side& side : sides)
    if (side.name == text) return side;
  Vector2 point;
  Parse(element, attribute, text, point);
  return {{}, point, point};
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

Field FieldOf(Component* component, std::string_view name) {
  Members members;
  component->Describe(members);
  return {members.Find(name), component->object};
}

// Of the object's components, or else of the first object below that has such a field.
Field FindField(SceneObject* object, std::string_view name) {
  // The object's own components win over those below, and a child's whole branch is searched
  // before the next child. A bare "text" on a button thus reaches the first label in tree order.
  for (Component* component : object->Components())
    if (const Field field = FieldOf(component, name); field.member) return field;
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

// Only here does a fault get its file and line. Other exceptions pass unchanged, among them those
// of nested templates, which already name their own file.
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
    // The file's name serves only where the root element gives none of its own.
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
  // Emptying roots passes ownership to the caller. If resolving throws, roots is still full and
  // the destructor deletes the trees.
  return std::exchange(roots, {});
}

// --- Objects

SceneObject* TemplateReader::ReadObject(XmlElement element, SceneObject* parent) {
  // Hooked in before anything is read into it, so that a later fault finds it in roots or under
  // its parent, and it is deleted with them.
  SceneObject* object = MakeObject(element);
  object->parent = parent;
  (parent ? parent->children : roots).push_back(object);

  const Kind* kind = FindKind(element);
  if (kind) {
    // The rectangle has to exist before the attributes are read, as "at" goes to anchoredPosition
    // with one and to position without. A plain object gets one only under a parent that has one,
    // or with a Canvas element of its own.
    if (kind->isOnCanvas || (parent && parent->Rect()) || element.Child("Canvas")) GetRectangle(object);
    for (const char* name : kind->components)
      if (name) object->Put(MakeComponent(element, name));
  }
  ReadInto(object, element);
  // Comes after reading, as it depends on the size, anchors and sprite that the element may have
  // set.
  if (kind && kind->isOnCanvas) CompleteSize(object);
  return object;
}

// <use template="Common/GreenButton"/> or, for what stands in Common, <greenButton/>.
SceneObject* TemplateReader::MakeObject(XmlElement element) {
  const std::string name = Capitalized(element.Name());
  if (FindKind(element)) return new SceneObject(name);
  try {
    return Templates::Copy(element.Name() == "use" ? element.Get<std::string>("template", "") : "Common/" + name);
  } catch (const std::invalid_argument& fault) {
    throw TemplateFault(element, fault.what());
  }
}

Component* TemplateReader::MakeComponent(XmlElement element, std::string_view className) {
  if (Component* component = Classes::Make(className)) return component;
  throw TemplateFault(element, "there is no component class " + std::string(className) + ", or it isn't registered");
}

Rectangle* TemplateReader::GetRectangle(SceneObject* object) {
  if (!object->Rect()) {
    object->Put(new Rectangle);
    // Keeps an "at" that was read before the rectangle existed; otherwise at="..." followed by
    // size="..." would lose the place.
    object->Rect()->anchoredPosition = object->position;
  }
  return object->Rect();
}

// Without a size a text has no width to wrap at, and a picture takes its own.
void TemplateReader::CompleteSize(SceneObject* object) {
  const Rectangle& rectangle = *object->Rect();
  // A size that was given, or anchors that stretch, already settle the matter.
  if (rectangle.sizeDelta != Vector2() || rectangle.anchorMin != rectangle.anchorMax) return;
  if (auto* text = object->Get<Text>()) text->wrap = false;
  if (auto* image = object->Get<Image>(); image && image->sprite) image->SetNativeSize();
}

void TemplateReader::ReadInto(SceneObject* object, XmlElement element) {
  ReadAttributes(object, element);
  // A component element changes the one that the object has already, else adds one.
  std::vector<Component*> given = object->Components();
  for (const XmlElement child : element.Children()) {
    // The first letter decides: upper case is a component, lower case a nested object, apart from
    // "set", which reads into an object that is there already.
    if (std::isupper(static_cast<unsigned char>(child.Name()[0]))) {
      const auto old = std::find_if(given.begin(), given.end(),
                                    [&](Component* component) { return Classes::NameOf(*component) == child.Name(); });
      if (old == given.end()) object->Put(MakeComponent(child, child.Name()));
      ReadComponent(old == given.end() ? object->Components().back() : *old, child);
      if (old != given.end()) given.erase(old);
    } else if (child.Name() == "set") {
      const auto path = child.Get<std::string>("object", "");
      SceneObject* inside = object->Find(path);
      if (!inside) inside = object->FindBelow(path);
      if (!inside) throw TemplateFault(child, "there is no object " + path);
      ReadInto(inside, child);
    } else {
      ReadObject(child, object);
    }
  }
}

// --- Attributes

// A style's attributes come before the element's own; anchors first, as sizes depend on them.
TemplateReader::Attributes TemplateReader::AttributesOf(XmlElement element) const {
  Attributes attributes;
  if (element.Has("style")) {
    const auto name = element.Get<std::string>("style");
    const XmlElement style = Templates::FindStyle(name);
    if (!style) throw TemplateFault(element, "there is no style " + name);
    attributes = style.Attributes();
  }
  // The attribute that says which template or object is meant was used elsewhere and must not be
  // looked up as a field.
  const std::string_view ownMeaning = element.Name() == "use" ? "template" : element.Name() == "set" ? "object" : "";
  for (const auto& attribute : element.Attributes())
    if (attribute.first != "style" && attribute.first != ownMeaning) attributes.push_back(attribute);
  // Stable, so that within both groups the style still comes before the element's own, and the
  // later value wins.
  std::stable_partition(attributes.begin(), attributes.end(), [](const auto& one) { return one.first == "anchor"; });
  return attributes;
}

void TemplateReader::ReadAttributes(SceneObject* object, XmlElement element) {
  for (const auto& [name, text] : AttributesOf(element)) ReadAttribute(object, element, name, text);
  // Text between the tags is read last and so overrides a text attribute.
  if (!element.Text().empty()) ReadAttribute(object, element, "text", Joined(element.Text()));
}

// "Label.text" belongs to an object below, "Image.color" to that component.
void TemplateReader::ReadAttribute(SceneObject* object, XmlElement element, std::string_view name,
                                   std::string_view text) {
  Field field{};
  // Splits at the first dot and hands the rest on, so "Panel.Label.text" goes down two objects. A
  // component of the object itself is preferred to an object below of the same name.
  if (const std::size_t dot = name.find('.'); dot != name.npos) {
    const std::string_view owner = name.substr(0, dot);
    Component* component = FindComponent(*object, owner);
    SceneObject* below = component ? nullptr : object->FindBelow(owner);
    if (below) return ReadAttribute(below, element, name.substr(dot + 1), text);
    if (component) field = FieldOf(component, name.substr(dot + 1));
  } else {
    // The object's own settings come first: a component field called "name" or "size" is reached
    // only with its component in front, as in "Image.size".
    if (ReadPlace(object, element, name, text)) return;
    field = FindField(object, name);
  }
  if (!field.member) throw TemplateFault(element, "there is no field " + std::string(name));
  fields.Read(field.member, element, text, field.object);
}

// What is said of the object itself. False for the fields of its components.
bool TemplateReader::ReadPlace(SceneObject* object, XmlElement element, std::string_view name, std::string_view text) {
  const auto read = [&](auto& value) {
    Parse(element, name, text, value);
    return true;
  };
  if (name == "name") return read(object->name);
  if (name == "tag") return read(object->tag);
  if (name == "layer") return read(object->layer);
  if (name == "active") return read(object->active);
  if (name == "scale") return read(object->scale);
  if (name == "rotation") return read(object->rotation);
  if (name == "at") return read(object->Rect() ? object->Rect()->anchoredPosition : object->position);
  if (name == "size") return read(GetRectangle(object)->sizeDelta);
  if (name == "pivot") {
    // A pivot is one point, so of a "fill" word only the lower corner counts.
    GetRectangle(object)->pivot = ParseSide(element, name, text).min;
    return true;
  }
  if (name != "anchor" && name != "margin") return false;

  Rectangle& rectangle = *GetRectangle(object);
  Vector2 margin;
  if (name == "margin") {
    read(margin);
  } else {
    const Side side = ParseSide(element, name, text);
    rectangle.anchorMin = side.min;
    rectangle.anchorMax = side.max;
  }
  // What fills its parent has no size of its own.
  if (rectangle.anchorMin.x != rectangle.anchorMax.x) rectangle.sizeDelta.x = -2 * margin.x;
  if (rectangle.anchorMin.y != rectangle.anchorMax.y) rectangle.sizeDelta.y = -2 * margin.y;
  return true;
}

// Stricter than ReadAttribute: names are looked up in this component alone, without dots or a
// search below. Child elements are fields too, for values that don't fit into an attribute.
void TemplateReader::ReadComponent(Component* component, XmlElement element) {
  Members members;
  component->Describe(members);
  const auto find = [&](XmlElement at, std::string_view name) {
    const Members::Member member = members.Find(name);
    if (!member) throw TemplateFault(at, Classes::NameOf(*component) + " has no field " + std::string(name));
    return member;
  };
  for (const auto& [name, text] : AttributesOf(element))
    fields.Read(find(element, name), element, text, component->object);
  for (const XmlElement child : element.Children()) fields.Read(find(child, child.Name()), child, component->object);
}
