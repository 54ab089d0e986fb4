#include "services/opinions/WSurveyOffer.h"

#include "engine/Classes.h"

static const Registered<WSurveyOffer> registered;
