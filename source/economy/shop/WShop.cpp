#include "economy/shop/WShop.h"

#include "engine/Classes.h"

static const Registered<WShop> registered;
