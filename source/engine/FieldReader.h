#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Fields.h"
#include "engine/Xml.h"

class SceneObject;

// A fault in an element of a template file.
struct TemplateFault : std::runtime_error {
  TemplateFault(XmlElement element, const std::string& what) : std::runtime_error(what), element(element) {}
  XmlElement element;
};

// Fills members with what a template file says. References are noted, and find their objects once
// all of these exist.
class FieldReader {
 public:
  // `object` is where references begin to look.
  void Read(const Members::Member& member, XmlElement element, std::string_view text, SceneObject* object);
  void Read(const Members::Member& member, XmlElement element, SceneObject* object);

  void ResolveReferences(const std::vector<SceneObject*>& roots);

 private:
  struct Reference {
    const void* member;  // the whole member that it is a part of
    const ReferenceType* type;
    void* value;
    std::string target;
    SceneObject* from;
    XmlElement element;
  };

  void Start(const Members::Member& member, SceneObject* object);
  void ReadText(XmlElement element, const Type& type, void* value, std::string_view text);
  void ReadElement(XmlElement element, const Type& type, void* value);
  void ReadRecord(XmlElement element, const RecordType& type, void* record);
  void ReadParts(XmlElement element, const RecordType& type, void* record, std::string_view text);

  std::vector<Reference> references;
  const void* currentMember = nullptr;
  SceneObject* currentObject = nullptr;
};
