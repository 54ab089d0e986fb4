#pragma once

#include "engine/Component.h"

// Watches the connection. There is nothing to connect to yet.
class ConnectionManager final : public Component {};
