#pragma once

#include <string>

#include "engine/Vector2.h"
#include "shell/windows/WindowBase.h"

class Image;
class Text;
struct Sprite;

// Explains an event: a title, a text and a picture.
class WEventHelp final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  // Opens it. Without a size it is the usual one, without a picture the template's.
  static WEventHelp* Open(std::string titleText, std::string descText, Vector2 size = {},
                          const Sprite* sprite = nullptr);
  void Init(const std::string& titleText, const std::string& descText, Vector2 size = {},
            const Sprite* sprite = nullptr);

  Ref<SceneObject> rect;  // the panel
  Ref<Text> title;
  Ref<Text> desc;
  Ref<Image> img;
};
