#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/Sprite.h"

class Image;
class Texture;

// Shows a photograph of a room on the whole screen. On a higher one than it was taken for, wall and floor go on above
// and below it, so that none of the furniture is cut off.
class RoomPhoto final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  // Without one there is nothing to see.
  void Show(std::shared_ptr<const Texture> taken);

  Ref<Image> photo, above, below;

 private:
  void Fit();

  std::shared_ptr<const Texture> picture;
  Sprite highest, lowest;  // its first and last row
};
