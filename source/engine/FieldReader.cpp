/*
 * Fills described members from template XML, out of an attribute's text or an element with its own
 * attributes and children. Both ways recurse by the kind of the type, and an element of a simple
 * kind is read as text. References are only noted on the way, because their targets may not exist
 * yet; ResolveReferences looks them up at the end. The notes hold raw pointers to the values, so
 * these must not move in between. What doesn't fit is thrown as a TemplateFault with the element
 * at hand.
 */
#include "engine/FieldReader.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/Templates.h"

using types::Trim;

namespace {

// The rest is trimmed after each cut, so "1  2" split at blanks gives two parts. Split at commas,
// "a,,b" gives "a", an empty part and "b", while a comma at the very end adds nothing. The parts
// are views into the given text.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (text = Trim(text); !text.empty();) {
    const std::size_t end = std::min(text.find(separator), text.size());
    parts.push_back(Trim(text.substr(0, end)));
    // Without a further separator end is the size already, and substr would throw for a start
    // beyond it.
    text = Trim(text.substr(std::min(end + 1, text.size())));
  }
  return parts;
}

// The object that a path leads to: its first name stands anywhere below `top`, or is `top` itself.
SceneObject* FindPath(SceneObject* top, std::string_view path) {
  // Children come first, so a match further down wins over `top`.
  for (SceneObject* child : top->Children())
    if (SceneObject* found = FindPath(child, path)) return found;
  const std::size_t slash = path.find('/');
  if (top->name != path.substr(0, slash)) return nullptr;
  // For "Panel/Icon" an object named Panel is asked for "Icon". If it has none, null lets the
  // callers go on to other objects of that name.
  return slash == path.npos ? top : top->Find(path.substr(slash + 1));
}

// What lies nearest: below the object that asks, then below its parents, then in other trees.
SceneObject* FindNear(SceneObject* from, std::string_view path, const std::vector<SceneObject*>& roots) {
  for (SceneObject* top = from; top; top = top->Parent())
    if (SceneObject* found = FindPath(top, path)) return found;
  for (SceneObject* root : roots)
    if (SceneObject* found = FindPath(root, path)) return found;
  return nullptr;
}

}  // namespace

// --- Values

// What an earlier attribute said of this member no longer holds.
void FieldReader::Start(const Members::Member& member, SceneObject* object) {
  // Compared by the whole member, because a noted reference may lie in a list element that the new
  // reading replaces.
  std::erase_if(references, [&](const Reference& reference) { return reference.member == member.value; });
  currentMember = member.value;
  currentObject = object;
}

void FieldReader::Read(const Members::Member& member, XmlElement element, std::string_view text, SceneObject* object) {
  Start(member, object);
  ReadText(element, *member.type, member.value, text);
}

void FieldReader::Read(const Members::Member& member, XmlElement element, SceneObject* object) {
  Start(member, object);
  ReadElement(element, *member.type, member.value);
}

void FieldReader::ReadText(XmlElement element, const Type& type, void* value, std::string_view text) {
  switch (type.kind) {
    case Type::Kind::Reference:
      // The place to search from and the element for a fault message are kept, since both are
      // needed only after reading has ended.
      references.push_back(
          {currentMember, static_cast<const ReferenceType*>(&type), value, std::string(text), currentObject, element});
      break;
    case Type::Kind::Asset:
      if (!static_cast<const AssetType&>(type).Find(value, text))
        throw TemplateFault(element, "there is no picture, sound or clip " + std::string(text));
      break;
    case Type::Kind::List: {
      const auto& list = static_cast<const ListType&>(type);
      const auto parts = Split(text, ',');
      // Emptied first, so that new elements keep nothing of the old ones. A list of fixed size
      // ignores Resize, and Count then tells whether the parts fit.
      list.Resize(value, 0);
      list.Resize(value, parts.size());
      if (list.Count(value) < parts.size()) throw TemplateFault(element, "too many values: " + std::string(text));
      list.ForEach(value, [&](std::size_t i, void* item) {
        // A list of fixed size may be longer than the text: three parts for four elements leave
        // the fourth as it was.
        if (i < parts.size()) ReadText(element, list.Element(), item, parts[i]);
      });
      break;
    }
    case Type::Kind::Map: throw TemplateFault(element, "a map needs an element with one child for each entry");
    case Type::Kind::Optional: {
      const auto& optional = static_cast<const OptionalType&>(type);
      ReadText(element, optional.Element(), optional.Fill(value), text);
      break;
    }
    case Type::Kind::Record: ReadParts(element, static_cast<const RecordType&>(type), value, text); break;
    default:
      if (!static_cast<const ScalarType&>(type).Read(value, text))
        throw TemplateFault(element, "wrong value: " + std::string(text));
  }
}

// The short form of a record: its first members in order, with blanks between them.
void FieldReader::ReadParts(XmlElement element, const RecordType& type, void* record, std::string_view text) {
  // Each part goes to one member, so a Vector2 among them gets a single number, which sets both
  // coordinates. Members beyond the last part keep their values.
  Members members;
  type.Describe(record, members);
  const auto parts = Split(text, ' ');
  if (parts.size() > members.all.size()) throw TemplateFault(element, "too many values: " + std::string(text));
  for (std::size_t i = 0; i < parts.size(); ++i)
    ReadText(element, *members.all[i].type, members.all[i].value, parts[i]);
}

void FieldReader::ReadElement(XmlElement element, const Type& type, void* value) {
  const std::vector<XmlElement> children = element.Children();
  // A list without children goes on to the last branch, where its text is split at commas; no text
  // at all makes it empty.
  if (type.kind == Type::Kind::List && !children.empty()) {
    const auto& list = static_cast<const ListType&>(type);
    list.Resize(value, 0);
    list.Resize(value, children.size());
    list.ForEach(value, [&](std::size_t i, void* item) {
      if (i < children.size()) ReadElement(children[i], list.Element(), item);
    });
  } else if (type.kind == Type::Kind::Map) {
    const auto& map = static_cast<const MapType&>(type);
    map.Clear(value);
    for (const XmlElement child : children) {
      // A key that comes twice leads to the same entry, which is then read over again.
      void* entry = map.Insert(value, child.Get<std::string>("key", ""));
      if (!entry) throw TemplateFault(child, "wrong or missing key");
      ReadElement(child, map.Element(), entry);
    }
  } else if (type.kind == Type::Kind::Optional) {
    const auto& optional = static_cast<const OptionalType&>(type);
    ReadElement(element, optional.Element(), optional.Fill(value));
  } else if (type.kind == Type::Kind::Record) {
    ReadRecord(element, static_cast<const RecordType&>(type), value);
  } else {
    ReadText(element, type, value, element.Text());
  }
}

void FieldReader::ReadRecord(XmlElement element, const RecordType& type, void* record) {
  Members members;
  type.Describe(record, members);
  const auto find = [&](XmlElement at, std::string_view name) {
    const Members::Member member = members.Find(name);
    if (!member) throw TemplateFault(at, "there is no field " + std::string(name));
    return member;
  };
  for (const auto& [name, text] : element.Attributes()) {
    // This attribute names the record's entry in a map, as ReadElement reads it, so a member
    // called "key" can only be set by a child element.
    if (name == "key") continue;
    const Members::Member member = find(element, name);
    ReadText(element, *member.type, member.value, text);
  }
  // Children are read after the attributes, so for a member given both ways the child has the last
  // word.
  for (const XmlElement child : element.Children()) {
    const Members::Member member = find(child, child.Name());
    ReadElement(child, *member.type, member.value);
  }
}

// --- References

void FieldReader::ResolveReferences(const std::vector<SceneObject*>& roots) {
  for (const Reference& reference : references) {
    const std::string& target = reference.target;
    // A slash in front asks for a template by name; other paths are searched from the object that
    // was being read.
    SceneObject* found =
        target.starts_with('/') ? Templates::Find(target.substr(1)) : FindNear(reference.from, target, roots);
    // An empty target may find nothing without a fault: SetTarget takes null and clears the
    // reference.
    if (!found && !target.empty()) throw TemplateFault(reference.element, "there is no object " + target);
    if (!reference.type->SetTarget(reference.value, found))
      throw TemplateFault(reference.element, target + " has no component that fits here");
  }
  references.clear();
}
