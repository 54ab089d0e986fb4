/*
 * Binds the camera by the name "controlCamera"; the control routine ends at once, and ObjectAt
 * answers null for every point.
 */
#include "session/ControlAssistant.h"

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<ControlAssistant> registered;

void ControlAssistant::Describe(Fields& f) { f("controlCamera", controlCamera); }
Routine<> ControlAssistant::ControlRoutine(Ref<LevelRule>) { co_return; }
SceneObject* ControlAssistant::ObjectAt(Vector2) { return nullptr; }
