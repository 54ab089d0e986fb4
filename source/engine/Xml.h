#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/Type.h"

namespace pugi {
class xml_document;
struct xml_node_struct;
}  // namespace pugi

template <class T>
const Type& TypeOf();

// An element of an XmlDocument, which must live as long. Attributes and elements keep their order,
// numbers never follow the locale, truth values are "True" and "False".
class XmlElement {
 public:
  XmlElement() = default;
  // False for an element that isn't there; all that is read from it is missing too.
  explicit operator bool() const { return node != nullptr; }
  friend bool operator==(XmlElement, XmlElement) = default;

  std::string_view Name() const;
  std::string_view Text() const;
  void SetText(std::string_view text);

  // The first child of that name.
  XmlElement Child(const char* name) const;
  // All children, or those of that name.
  std::vector<XmlElement> Children(std::string_view name = {}) const;
  XmlElement Add(std::string_view name);

  bool Has(const char* attribute) const;
  std::vector<std::pair<std::string_view, std::string_view>> Attributes() const;
  // An attribute's value. Throws std::invalid_argument when it has another type, the first form also
  // when it is missing.
  template <class T>
  T Get(const char* attribute) const {
    T value{};
    Read(attribute, TypeOf<T>(), &value, true);
    return value;
  }
  template <class T>
  T Get(const char* attribute, T otherwise) const {
    Read(attribute, TypeOf<T>(), &otherwise, false);
    return otherwise;
  }
  template <class T>
  void Set(const char* attribute, const T& value) {
    if constexpr (std::is_convertible_v<const T&, std::string_view>)
      Write(attribute, value);
    else
      Write(attribute, static_cast<const ScalarType&>(TypeOf<T>()).Write(&value));
  }

 private:
  friend class XmlDocument;
  explicit XmlElement(pugi::xml_node_struct* node) : node(node) {}
  void Read(const char* attribute, const Type& type, void* value, bool isNeeded) const;
  void Write(const char* attribute, std::string_view text);

  pugi::xml_node_struct* node = nullptr;
};

class XmlDocument {
 public:
  // A new document with an empty root element.
  explicit XmlDocument(std::string_view rootName);
  // Throws std::invalid_argument, with the line, when the text is no XML.
  static XmlDocument Parse(std::string_view text);

  XmlElement Root() const;
  // Indented, without a declaration.
  std::string Write() const;
  // Where a parsed element stood.
  int LineOf(XmlElement element) const;

 private:
  XmlDocument();
  int LineAt(std::ptrdiff_t offset) const;

  std::shared_ptr<pugi::xml_document> document;
  std::string source;
};
