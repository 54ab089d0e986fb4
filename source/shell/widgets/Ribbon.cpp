/*
 * Repaints a title ribbon by changing its plate's sprite and its title's outline together, so that
 * the two colours match.
 */
#include "shell/widgets/Ribbon.h"

#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"

// The ribbon needs a child "Plate" with an Image and a child "Title" with a Text.
static void Paint(SceneObject& ribbon, const char* plate, const char* outline) {
  ribbon.Find("Plate")->Get<Image>()->sprite = Sprite::Find(plate);
  ribbon.Find("Title")->Get<Text>()->outlineColor = Color::Parse(outline, {});
}

void Ribbon::MakePurple(SceneObject& ribbon) { Paint(ribbon, "shop_title_bg_purple", "#35185C"); }
void Ribbon::MakeYellow(SceneObject& ribbon) { Paint(ribbon, "shop_title_bg_yellow", "#75163A"); }
