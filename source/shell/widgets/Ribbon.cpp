#include "shell/widgets/Ribbon.h"

#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"

void Ribbon::MakePurple(SceneObject& ribbon) {
  ribbon.Find("Plate")->Get<Image>()->sprite = Sprite::Find("shop_title_bg_purple");
  ribbon.Find("Title")->Get<Text>()->outlineColor = Color::Parse("#35185C", {});
}
