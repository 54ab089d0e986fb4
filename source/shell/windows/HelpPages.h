#pragma once

#include <string>
#include <vector>

#include "shell/windows/WindowBase.h"

class Text;

// Base of windows that explain something page by page, each with a moving picture. Who sees them for the first time
// can close them on the last page only.
class HelpPages : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  std::vector<std::string> descriptionKeys;  // of the texts, one a page
  Ref<Text> description;
  Ref<SceneObject> pictures;  // has a child for each page, which plays its clip when it's shown
  Ref<SceneObject> dot;       // copied for each page
  Ref<SceneObject> prevBtn, nextBtn, closeBtn;

 protected:
  // Where the player's record notes that all was seen.
  virtual bool& Seen() const = 0;
  // The event that tells of it.
  virtual const char* Report() const = 0;

 private:
  void ShowPage();
  void NoteSeen();

  int currentTutorialIdx = 0;
};
