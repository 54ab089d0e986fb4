#include "board/SlotRenderer.h"

#include "engine/Classes.h"

static const Registered<SlotRenderer> registered;

void SlotRenderer::Describe(Fields&) {}
