/*
 * Fits a picture of a room to the width of the screen and stretches its outer rows over what is
 * left above and below. Show cuts the rows, and Fit sets the scale whenever the component is
 * enabled or the screen changes.
 */
#include "freedecor/RoomPhoto.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Texture.h"

template struct Registered<RoomPhoto>;

void RoomPhoto::Describe(Fields& f) { f("photo", photo)("above", above)("below", below); }

void RoomPhoto::OnEnable() {
  Fit();
  Screen::changed.Add(this, &RoomPhoto::Fit);
}

void RoomPhoto::OnDisable() { Screen::changed.Remove(this); }

void RoomPhoto::Fit() { object->SetLocalScale(Screen::Size().x / object->Rect()->Size().x); }

void RoomPhoto::Show(std::shared_ptr<const Texture> taken) {
  picture = std::move(taken);
  for (const Ref<Image>& part : {photo, above, below}) part->object->SetActive(picture != nullptr);
  if (!picture) return;
  // Both start as copies of the whole picture and are cut to one row: at a height of 1000, rows 0
  // to 1 and 999 to 1000. They are members because the images keep pointers to them.
  highest = lowest = picture->AsSprite();
  highest.area.max.y = 1;
  lowest.area.min.y = lowest.area.max.y - 1;
  highest.size.y = lowest.size.y = 1;
  photo->sprite = &picture->AsSprite();
  above->sprite = &highest;
  below->sprite = &lowest;
}
