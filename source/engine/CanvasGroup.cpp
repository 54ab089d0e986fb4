#include "engine/CanvasGroup.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<CanvasGroup> registered;

void CanvasGroup::Describe(Fields& f) { f("alpha", alpha)("interactable", interactable)("blocksTouches", blocksTouches); }
