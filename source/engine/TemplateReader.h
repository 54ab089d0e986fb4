#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/FieldReader.h"
#include "engine/Xml.h"

class Component;
class Rectangle;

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
  Rectangle* GetRectangle(SceneObject* object);
  void CompleteSize(SceneObject* object);
  // Gives an object all that an element says of it.
  void ReadInto(SceneObject* object, XmlElement element);
  void ReadComponent(Component* component, XmlElement element);

  using Attributes = std::vector<std::pair<std::string_view, std::string_view>>;
  Attributes AttributesOf(XmlElement element) const;
  void ReadAttributes(SceneObject* object, XmlElement element);
  void ReadAttribute(SceneObject* object, XmlElement element, std::string_view name, std::string_view text);
  bool ReadPlace(SceneObject* object, XmlElement element, std::string_view name, std::string_view text);

  std::string file;
  XmlDocument document;
  std::vector<SceneObject*> roots;
  FieldReader fields;
};
