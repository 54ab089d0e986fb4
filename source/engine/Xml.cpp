/*
 * Wraps pugixml for reading and writing XML. An XmlElement is only a handle on a node, while
 * XmlDocument owns the tree, so elements and the string views they return are good only as long as
 * the tree lives. An element that wasn't found holds a null node, from which pugixml reads empty
 * names, texts and lists. Line numbers are counted in the source text that Parse sets.
 */
#include "engine/Xml.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

#include "engine/Fields.h"

// What most attributes are, so that those who only read and write these need no Fields.h.
template const Type& TypeOf<bool>();
template const Type& TypeOf<int>();
template const Type& TypeOf<std::int64_t>();
template const Type& TypeOf<float>();
template const Type& TypeOf<std::string>();

namespace {

pugi::xml_node Node(pugi::xml_node_struct* node) { return pugi::xml_node(node); }

}  // namespace

// --- Elements

std::string_view XmlElement::Name() const { return Node(node).name(); }
std::string_view XmlElement::Text() const { return Node(node).text().get(); }
// pugixml wants a terminating zero, which a string_view needn't have; hence the copy.
void XmlElement::SetText(std::string_view text) { Node(node).text().set(std::string(text).c_str()); }

XmlElement XmlElement::Child(const char* name) const { return XmlElement(Node(node).child(name).internal_object()); }

std::vector<XmlElement> XmlElement::Children(std::string_view name) const {
  std::vector<XmlElement> children;
  for (const pugi::xml_node child : Node(node))
    if (child.type() == pugi::node_element && (name.empty() || name == child.name()))
      children.push_back(XmlElement(child.internal_object()));
  return children;
}

XmlElement XmlElement::Add(std::string_view name) {
  return XmlElement(Node(node).append_child(std::string(name).c_str()).internal_object());
}

// An attribute with an empty value counts too: empty() asks whether the handle is null.
bool XmlElement::Has(const char* attribute) const { return !Node(node).attribute(attribute).empty(); }

std::vector<std::pair<std::string_view, std::string_view>> XmlElement::Attributes() const {
  std::vector<std::pair<std::string_view, std::string_view>> attributes;
  for (const pugi::xml_attribute attribute : Node(node).attributes())
    attributes.emplace_back(attribute.name(), attribute.value());
  return attributes;
}

// When an attribute that isn't needed is missing, `value` stays as it was, so a default set before
// holds. A text that the type can't read throws even then. The cast isn't checked: `type` has to
// be a ScalarType, and `value` has to point to what it describes.
void XmlElement::Read(const char* name, const Type& type, void* value, bool isNeeded) const {
  const pugi::xml_attribute attribute = Node(node).attribute(name);
  if (!attribute && !isNeeded) return;
  if (!attribute) throw std::invalid_argument(std::string(Name()) + " has no attribute " + name);
  if (!static_cast<const ScalarType&>(type).Read(value, attribute.value()))
    throw std::invalid_argument(std::string(Name()) + " has a wrong " + name + ": " + attribute.value());
}

void XmlElement::Write(const char* name, std::string_view text) {
  pugi::xml_attribute attribute = Node(node).attribute(name);
  if (!attribute) attribute = Node(node).append_attribute(name);
  attribute.set_value(std::string(text).c_str());
}

// --- Documents

XmlDocument::XmlDocument() : document(std::make_shared<pugi::xml_document>()) {}

XmlDocument::XmlDocument(std::string_view rootName) : XmlDocument() {
  document->append_child(std::string(rootName).c_str());
}

XmlDocument XmlDocument::Parse(std::string_view text) {
  XmlDocument parsed;
  parsed.source = text;
  const pugi::xml_parse_result result = parsed.document->load_buffer(
      text.data(), text.size(), pugi::parse_default | pugi::parse_trim_pcdata, pugi::encoding_utf8);
  if (!result || !parsed.document->document_element())
    throw std::invalid_argument("line " + std::to_string(parsed.LineAt(result.offset)) + ": " +
                                (result ? "no element" : result.description()));
  return parsed;
}

XmlElement XmlDocument::Root() const { return XmlElement(document->document_element().internal_object()); }

std::string XmlDocument::Write() const {
  std::ostringstream text;
  document->save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
  return text.str();
}

int XmlDocument::LineOf(XmlElement element) const { return LineAt(Node(element.node).offset_debug()); }

int XmlDocument::LineAt(std::ptrdiff_t offset) const {
  const auto end = source.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(source));
  return 1 + static_cast<int>(std::count(source.begin(), end, '\n'));
}
