/*
 * Offers the operation "Leave" by name, so that the scene can call it; it loads the decor scene.
 */
#include "session/LeaveLevel.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "shell/Core.h"
#include "shell/SceneID.h"

static const Registered<LeaveLevel> registered;

void LeaveLevel::Describe(Fields& f) { f.Operation<&LeaveLevel::Leave>("Leave", this); }
void LeaveLevel::Leave() { Core::Instance()->LoadScene(SceneID::DecorScene); }
