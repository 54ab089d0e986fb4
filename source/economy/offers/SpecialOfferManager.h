#pragma once

#include "engine/Component.h"

// Offers for a limited time. There are none yet.
class SpecialOfferManager final : public Component {};
