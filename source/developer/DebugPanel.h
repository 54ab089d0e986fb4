#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "foundation/kit/ComponentAssistant.h"

class CanvasGroup;
class Image;
class Text;

// For developers, over a level: what is logged, each line once, and commands. A button for each category shows or
// hides its rows; locked, the panel lets taps through. All of it goes with the level.
class DebugPanel final : public ComponentAssistant<DebugPanel> {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  // A button that runs the action. Nothing without a panel.
  static void AddDelegate(const std::string& name, std::function<void()> action);
  // Sets the row of that name, as in "score: 120".
  static void Log(const std::string& name, const std::string& category, const std::string& text);

  void OnButtonClick(std::string_view name);
  void SetLocked(bool isLocked);
  // All rows of the log; commands and categories stay.
  void Clear();
  void ShowAll(bool isShown);
  // Whether the game's own log comes here.
  void ToggleDefaultLog();
  void Close();

  Ref<SceneObject> textItemTemplate;
  Ref<SceneObject> buttonItemTemplate;
  Ref<SceneObject> categoryItemTemplate;
  Ref<SceneObject> controlPanel;
  Ref<SceneObject> unlockPanel;
  Ref<Image> deflogButton;
  Ref<CanvasGroup> group;
  bool lockOnStart = true;

 private:
  static constexpr const char* delegatesCategory = "Delegates";
  struct Category {
    bool isShown = true;
    Ref<SceneObject> button;
  };
  struct Row {
    std::string category;
    Ref<SceneObject> object;
  };
  void Set(const std::string& key, const std::string& category, const std::string& text);
  Row& AddRow(const std::string& key, const std::string& category, SceneObject& model);
  void AddCategory(const std::string& name);
  void Refresh();

  std::map<std::string, Category> categories;
  std::map<std::string, Row> rows;
  bool locked = false;
  bool ignoreDefLog = false;
};
