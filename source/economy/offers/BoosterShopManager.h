#pragma once

#include "engine/Component.h"

// The daily shelf of boosters. It is empty yet.
class BoosterShopManager final : public Component {};
