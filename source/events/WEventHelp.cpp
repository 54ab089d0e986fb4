/*
 * Opens the help window of an event and fills it with the caller's title, text, size and picture.
 */
#include "events/WEventHelp.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WEventHelp>;

void WEventHelp::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("rect", rect)("title", title)("desc", desc)("img", img);
}

WEventHelp* WEventHelp::Open(std::string titleText, std::string descText, Vector2 size, const Sprite* sprite) {
  // The template must carry a WEventHelp, since the result is used unchecked.
  auto* help = Windows().ShowWindow("AllScene/WEventHelp")->Get<WEventHelp>();
  help->Init(titleText, descText, size, sprite);
  return help;
}

void WEventHelp::Init(const std::string& titleText, const std::string& descText, Vector2 size, const Sprite* sprite) {
  // Only a size equal to the default Vector2 means the usual 1685 by 980; any other is taken as it
  // is.
  rect->Rect()->SetSize(size == Vector2() ? Vector2{1685, 980} : size);
  SetText(*title, titleText);
  SetText(*desc, descText);
  if (sprite) img->sprite = sprite;
}
