/*
 * Sessions aren't kept between runs: saving does nothing, loading gives null, and only deleting
 * the stored key has an effect.
 */
#include "engine/Preferences.h"
#include "session/SessionInfo.h"

void SessionInfo::Save(bool) const {}
std::string SessionInfo::ToXml() const { return {}; }
void SessionInfo::RemoveSavedSession() { Preferences::Delete(sessionSaveKey); }
std::shared_ptr<SessionInfo> SessionInfo::Load() { return nullptr; }
std::shared_ptr<SessionInfo> SessionInfo::FromXml(std::string_view) { return nullptr; }
