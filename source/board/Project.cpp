/*
 * Holds the board's settings and clears its events. Describe names the settings, OnFirstFrame
 * draws the random seed, and ClearDelegates empties the static events, which belong to no single
 * level and would otherwise keep their listeners.
 */
#include "board/Project.h"

#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Random.h"
#include "engine/Setup.h"

template struct Registered<Project>;

void Project::Describe(Fields& f) {
  f("chip_acceleration", chip_acceleration)("chip_max_velocity", chip_max_velocity);
  f("chip_start_velosity", chip_start_velosity)("explosion_multiplier", explosion_multiplier);
  f("refilling_time", refilling_time)("slot_offset", slot_offset);
  f("music_volume_max", music_volume_max)("iosAppID", iosAppID);
}

void Project::OnFirstFrame() { *randomSeed = Random::Range(9, 999); }

std::string Project::InternalAppLink() {
  if (Device::Platform() == "Android") return "market://details?id=" + Device::AppId();
  // Before there is a main Project the app's id can't be read, so the address from the setup is
  // used instead.
  if (Device::Platform() == "iOS" && main) return "https://apps.apple.com/app/id" + main->iosAppID;
  return Setup::Text("page.address");
}

void Project::ClearDelegates() {
  // Takes any number of events of different types and clears them one by one.
  const auto clear = [](auto&... events) { (events.Clear(), ...); };
  // These three calls name each event of the class. A new event has to be added to one of them, or
  // its listeners stay on after the level.
  clear(onChipCrush, onSlotContentPrepareToDestroy, onSlotContentDestroyed, onSomeContentDestroyed,
        onUndestroyableContentHit, onDropItemCollected, onChipMultiply, onChipDestroyLayer, onChipEndDestroy);
  clear(onLevelCreate, onLevelStart, onStartWaitingNextMove, onAllTargetsIsReached, onLevelComplete, onLevelFailed,
        onLevelEnd, onScoreChanged, onReachedTheStar);
  clear(onSwapSuccess, onStartFillingStack, onStackCountChanged, onSuperMatch, onReleaseStack);
}
