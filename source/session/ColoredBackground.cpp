/*
 * A registered component whose handlers are empty: setting a target color or emptying it leaves
 * everything as it is.
 */
#include "session/ColoredBackground.h"

#include "engine/Classes.h"
#include "engine/Image.h"

static const Registered<ColoredBackground> registered;

void ColoredBackground::Describe(Fields&) {}
void ColoredBackground::OnCreate() {}
void ColoredBackground::OnFrame() {}
void ColoredBackground::SetTargetColor(Color, float) {}
void ColoredBackground::SetEmpty() {}
