#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;
class Image;
class Text;
struct Sprite;

// A photo that was just taken.
struct ScreenshotData {
  std::string filePath;
  const Sprite* sprite = nullptr;
  Callback<> closedAction;
};

// Shows the photo of a room. The player may keep it, and show it to friends.
class WScreenshotSaved final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

 private:
  void Save(Callback<> whenSaved);
  void Share();
  void ShareWith(std::string link);

  Ref<Text> titleText;
  Ref<Text> descText;
  Ref<Button> btnSave;
  Ref<SceneObject> btnShare;
  Ref<Image> photo;
  Ref<Image> client, helper;

  std::string path;
  Callback<> closeAction;
};
