#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/FieldReader.h"
#include "engine/Xml.h"

class Component;

// Builds the trees of one template or scene file; ARCHITECTURE.md tells how these are written. A
// fault is thrown as std::runtime_error that names file and line.
class TemplateReader {
 public:
  TemplateReader(const std::string& file, const std::string& text);
  ~TemplateReader();

  // The tree of a template, or all trees of a scene; their references are still empty.
  SceneObject* ReadTemplate(const std::string& name);
  void ReadScene();
  // Lets references find their objects, and hands the trees over.
  std::vector<SceneObject*> Finish();

 private:
  template <class Act>
  void Try(const Act& act);

  SceneObject* ReadObject(XmlElement element, SceneObject* parent);
  SceneObject* MakeObject(XmlElement element);
  Component* MakeComponent(XmlElement element, std::string_view className);
  void AddRectangle(SceneObject* object);
  // Gives an object all that an element says of it.
  void ReadInto(SceneObject* object, XmlElement element);
  void ReadPlace(SceneObject* object, XmlElement element);
  void ReadFields(SceneObject* object, XmlElement element);
  void ReadComponent(Component* component, XmlElement element);
  template <class Set>
  void ForEachAttribute(XmlElement element, const Set& set);

  std::string file;
  XmlDocument document;
  std::vector<SceneObject*> roots;
  FieldReader fields;
};
