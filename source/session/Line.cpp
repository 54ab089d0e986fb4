/*
 * A registered component whose drawing calls are empty: points, thickness and loop are taken but
 * not kept.
 */
#include "session/Line.h"

#include "engine/Classes.h"

static const Registered<Line> registered;

void Line::Describe(Fields&) {}
void Line::OnFrame() {}
void Line::AddPoint(Vector2) {}
void Line::ChangePoint(int, Vector2) {}
void Line::Clear() {}
void Line::SetThickness(float) {}
void Line::SetLoop(bool) {}
void Line::Refresh() {}
