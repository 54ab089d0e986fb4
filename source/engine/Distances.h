#pragma once

#include <cstdint>
#include <vector>

constexpr float farAway = 1e10f;

// For a grid with zeros in a shape and `farAway` elsewhere: the squared distance of each cell from the shape.
void SpreadDistances(std::vector<float>& grid, int width, int height);

// Turns a shape (how far each pixel is covered, 0 to 255) into the distance of each pixel from its
// edge: 128 is the edge itself, more lies inside, and the whole scale spans `range` pixels.
std::vector<std::uint8_t> EdgeDistances(const std::vector<std::uint8_t>& coverage, int width, int height, float range);
