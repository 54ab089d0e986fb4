#pragma once

#include "Colours.h"

class Surface;

// Lays a line of an even width around all that is painted.
void AddOutline(const Surface& surface, double width, Colour colour);

// Keeps the shape and paints it in one colour.
void Fill(const Surface& surface, Colour colour);

// Takes most of the colour away and darkens a little: switched off.
void MakeGrey(const Surface& surface);

// Paints the picture anew in one material: bright becomes its light tone, dark its line tone.
void MapTones(const Surface& surface, const Tones& lightToDark);

// The pale shape of a thing that is not there yet, with a cream edge and a thin brown line.
void MakeWanted(const Surface& surface, double pixelsPerUnit);

// Tan lines on cream, as in a sketch book.
void MakeSketch(const Surface& surface);
