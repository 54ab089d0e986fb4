#pragma once

#include "shell/windows/WindowBase.h"

// Offers a survey. There is none yet: only its close button acts.
class WSurveyOffer final : public WindowBase {};
