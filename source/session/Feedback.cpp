/*
 * Binds an animation and a text by name; Play takes its words and does nothing with them.
 */
#include "session/Feedback.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Text.h"

static const Registered<Feedback> registered;

void Feedback::Describe(Fields& f) { f("animation", animation)("text", text); }
void Feedback::Play(std::string_view) {}
