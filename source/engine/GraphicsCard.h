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

// Called each frame. While new pictures are likely, memory for them is kept ready, else it's given back
// (ReadyMemory.h).
void ExpectPictures(bool areLikely);

// Called when a texture goes.
void Forget(const Texture& texture);

}  // namespace GraphicsCard
