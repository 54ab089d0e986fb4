#pragma once

#include <optional>
#include <string>

#include "backend/auth/Sessions.h"
#include "backend/cloud/Failure.h"
#include "engine/Callback.h"

// Who comes to a cloud by another address than before, as "localhost" in place of "127.0.0.1", is still the same
// player there.
namespace KnownSession {

// Asks the cloud which of the sessions it knows that the device keeps for other addresses. It has to prove that: its
// secret then goes there. None if there is none, and a failure when nobody has answered.
void Find(const std::string& address, const std::string& realm, Callback<std::optional<Session>, Failure> onDone);

}  // namespace KnownSession
