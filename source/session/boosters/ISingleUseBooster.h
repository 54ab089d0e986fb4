#pragma once

#include "session/boosters/IBooster.h"

// Works at once and is paid each time: there is nothing to cancel.
class ISingleUseBooster : public IBooster {};
