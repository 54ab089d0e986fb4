#pragma once

#include "engine/Graphic.h"
#include "engine/Texture.h"

// Blurs all that lies behind it, also while that moves. Its rectangle fills the screen.
class Blur final : public Graphic {
 public:
  void Draw(Painter& painter) override;

  // A blurred picture has so few pixels, whatever it shows: nothing small is left on it.
  static constexpr int width = 288, height = 162;
  static Texture::Pixels Soften(const Texture::Pixels& pixels);

 private:
  Texture behind{width, height, nullptr, Texture::Kind::Behind};
};
