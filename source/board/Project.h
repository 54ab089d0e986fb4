#pragma once

#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/RunState.h"
#include "foundation/kit/ComponentAssistant.h"

class ISlotContent;
class Slot;

// The board's settings, and its events: through them rule, contents, goals and counters learn of
// each other. Listeners leave by themselves when they are removed, and all leave at a level's end.
class Project final : public ComponentAssistant<Project> {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  float chip_acceleration = 20;  // units a second, each second
  float chip_max_velocity = 17;
  float chip_start_velosity = 4;
  float explosion_multiplier = 1;
  int refilling_time = 30;   // minutes for a life
  float slot_offset = 0.7f;  // from one slot to the next
  float music_volume_max = 0.4f;
  std::string iosAppID;

  // Lets one level have the same colours again while the scene runs.
  static inline RunState<int> randomSeed;
  // Where the game is had: its page in the platform's shop, or on the web.
  static std::string InternalAppLink();

  // --- Contents
  static inline Event<> onChipCrush;  // a destruction began
  // A frame later, or when a content is replaced. Goals count it, neighbours take damage.
  static inline Event<ISlotContent*> onSlotContentPrepareToDestroy;
  static inline Event<ISlotContent*> onSlotContentDestroyed;  // it has left its slot
  static inline Event<> onSomeContentDestroyed;
  static inline Event<ISlotContent*> onUndestroyableContentHit;
  static inline Event<ISlotContent*> onDropItemCollected;

  // --- How many of a kind of blocker are left, with its name
  static inline Event<int> onChipMultiply;
  static inline Event<int, std::string> onChipDestroyLayer;
  static inline Event<int, std::string> onChipEndDestroy;

  // --- The level
  static inline Event<> onLevelCreate;
  static inline Event<> onLevelStart;
  static inline Event<> onStartWaitingNextMove;
  static inline Event<> onAllTargetsIsReached;
  static inline Event<> onLevelComplete;
  static inline Event<> onLevelFailed;
  static inline Event<> onLevelEnd;  // either way
  static inline Event<> onScoreChanged;
  static inline Event<> onReachedTheStar;

  // --- The swap and chain rules
  static inline Event<> onSwapSuccess;
  static inline Event<> onStartFillingStack;
  static inline Event<> onStackCountChanged;
  static inline Event<> onSuperMatch;
  static inline Event<std::vector<Slot*>> onReleaseStack;

  // Nobody listens any longer.
  static void ClearDelegates();
};
