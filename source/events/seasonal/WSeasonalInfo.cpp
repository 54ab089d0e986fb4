/*
 * Walks through the lines one tap at a time, with counter as its only state. The first frame shows
 * the first line; each tap shows the next, and the tap after the last stores the visit and closes
 * the window.
 */
#include "events/seasonal/WSeasonalInfo.h"

#include <array>
#include <string>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowController.h"

template struct Registered<WSeasonalInfo>;

// What is said without a translation.
static constexpr std::array lines{
    "Welcome to our Special Event Decor Room!",
    "This special room is open for a limited time only. Finish it before the season ends, and you keep it with all its "
    "furniture!",
    "Furniture in this room costs COUPONS. You get them for won levels, from the Star Box, in Events and Tournaments.",
    "Play every day and try to buy every piece of furniture in time. Good luck!"};

void WSeasonalInfo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("dialogueTMP", dialogueTMP);
}

void WSeasonalInfo::OnFirstFrame() { NextDialogue(); }

void WSeasonalInfo::OnClick(const PointerEvent&) {
  // While a scene loads, taps are dropped, so the window neither advances nor closes then.
  if (Core::Instance()->isLoadingScene) return;
  AudioManager::PlayEffect("button_click");
  NextDialogue();
}

void WSeasonalInfo::NextDialogue() {
  if (counter >= static_cast<int>(lines.size())) return End();
  // counter is raised before the key is built: lines[0] goes with seasonal_decor_window_1,
  // lines[3] with seasonal_decor_window_4.
  const char* line = lines[counter++];
  SetText(*dialogueTMP, outside->translate("seasonal_decor_window_" + std::to_string(counter), line));
}

void WSeasonalInfo::End() {
  PrivateData& player = SaveManager::privateData();
  // Stored only after the last line: a window left earlier leaves no mark.
  player.lastEnterSeasonDecorRoom = static_cast<int>(Season().currentSeasonType);
  player.hasBuySeasonalFirstPack = false;
  SaveManager::SaveGame();
  Controller()->CloseWindow(false, true);
}
