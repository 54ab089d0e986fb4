#pragma once

#include <functional>
#include <string>

#include "engine/Callback.h"
#include "engine/Routine.h"

class Text;

namespace OfferTime {

// Shows the time left each second, behind words such as "Offer ends in", until it is over. To be run by
// a component.
Routine<> CountDown(Ref<Text> text, std::string words, std::function<double()> timeLeft, Callback<> onOver);

}  // namespace OfferTime
