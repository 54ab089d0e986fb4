/*
 * Registers a window that adds nothing to what WindowBase does.
 */
#include "services/opinions/WSurveyOffer.h"

#include "engine/Classes.h"

template struct Registered<WSurveyOffer>;
