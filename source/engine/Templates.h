#pragma once

#include <string>
#include <string_view>
#include <vector>

class SceneObject;
class XmlElement;

// Object templates: trees of objects in text files under assets/templates, found by the path that
// the code uses ("Windows/AllScene/WInfo"). ARCHITECTURE.md tells how they are written.
class Templates {
 public:
  // The template itself, never shown: to be asked, and copied with SceneObject::Copy. None when
  // there is none of that path; throws, with file and line, when the file has a fault.
  static SceneObject* Find(std::string_view path);
  // A live copy, named as the template. Throws when there is none of that path.
  static SceneObject* Make(std::string_view path, SceneObject* parent = nullptr);
  // Makes a tree built in code a template. The tree itself goes; hide it first if its components
  // shall get no hooks.
  static SceneObject* Add(std::string path, SceneObject* tree);
  // Every path below a folder.
  static std::vector<std::string> List(std::string_view folder = {});
  // Loads a scene: a file whose trees become roots.
  static std::vector<SceneObject*> LoadScene(std::string_view path);

  static void Clear();

 private:
  friend class TemplateReader;
  // A copy that isn't live yet.
  static SceneObject* Copy(std::string_view path);
  // The attributes that all texts of a style share, from assets/styles.xml.
  static XmlElement FindStyle(const std::string& name);
};
