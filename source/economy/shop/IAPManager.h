#pragma once

#include "engine/Component.h"

// Purchases in the phone's store. There is nothing to buy yet.
class IAPManager final : public Component {};
