/*
 * Mixes the chips through the level rule and waits until none is falling. Work switches
 * boosterMode to Gravity, which Logic in TapBooster resets afterwards.
 */
#include "session/boosters/TornadoBooster.h"

#include "board/IChip.h"
#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "session/boosters/BoosterAssistant.h"
#include "session/rules/LevelRule.h"
#include "shell/AudioManager.h"

template struct Registered<TornadoBooster>;

std::vector<std::string> TornadoBooster::RequriedLocalizationKeys() const {
  std::vector<std::string> keys = TapBooster::RequriedLocalizationKeys();
  keys.push_back(MixingLocalizedKey());
  return keys;
}

Routine<> TornadoBooster::Work() {
  BoosterAssistant::main->boosterMode = PlayingMode::Gravity;
  co_await Seconds(0.1f);
  AudioManager::PlayEffect("Shuffle");
  SessionInfo::current->rule->Shuffle(false);
  // Waits once before the first check, so chips get 0.1 seconds to start falling.
  do co_await Seconds(0.1f);
  while (ILiveContent::Contains<IChip>([](const IChip* chip) { return chip->falling; }));
}
