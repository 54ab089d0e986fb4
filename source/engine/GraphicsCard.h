#pragma once

#include <cstdint>
#include <vector>

#include "engine/Box.h"

class Batch;
class Texture;

// What is known of OpenGL: it keeps the textures on the card and draws what a Batch has gathered.
// All but Forget need a context.
namespace GraphicsCard {

void Open();
void Close();

// Copies a picture onto a part of a texture.
void Paint(const Texture& texture, Vector2 at, int width, int height, const std::vector<std::uint8_t>& picture);

// Draws on a surface of that many pixels.
void Draw(const Batch& batch, Vector2 screenSize, int width, int height);

// Called each frame: new pictures may soon be shown, or not for a while.
void ExpectPictures(bool areLikely);

// Called when a texture goes.
void Forget(const Texture& texture);

}  // namespace GraphicsCard
