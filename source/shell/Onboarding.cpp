/*
 * Notes a newcomer's step in the private record and saves the game at once.
 */
#include "shell/Onboarding.h"

#include <algorithm>

#include "foundation/SaveManager.h"
#include "shell/Core.h"

bool Onboarding::Pass(const char* step) {
  std::vector<std::string>& passed = SaveManager::privateData().onboardingCheck;
  const bool isKnown = std::find(passed.begin(), passed.end(), step) != passed.end();
  // Once the closing step is in the list, every later step is refused here.
  if (isKnown || Core::Instance()->AlreadyCompleteOnboarding()) return false;
  passed.push_back(step);
  SaveManager::SaveGame();
  return true;
}
