#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// An opaque colour, 0xRRGGBB.
using Colour = uint32_t;

// The light, main, deep and line tone of a material.
using Tones = std::array<Colour, 4>;

// The colour of "#RRGGBB", and back.
Colour ParseColour(const std::string& text);
std::string FormatColour(Colour colour);

// Two materials: the second replaces the first.
using Change = std::pair<Tones, Tones>;
// A colour near one of a material's tones becomes the same tone of the other. Of several materials the nearest counts.
Colour ChangeTone(Colour colour, const std::vector<Change>& changes);

// Another hue for colours whose own is near `from`: red 0, yellow 60, green 120, blue 240.
Colour TurnHue(Colour colour, double from, double to);
