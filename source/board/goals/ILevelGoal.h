#pragma once

#include <functional>
#include <string>
#include <vector>

#include "board/ContentSound.h"
#include "board/levels/LevelDesign.h"
#include "engine/Event.h"
#include "foundation/kit/ILiveContent.h"

class CollectionEffect;
class ISlotContent;
class SessionInfo;
class Slot;
class TargetCounter;
enum class PreviewType;

// Base of what has to be reached in a level. A goal counts the board's events and keeps its counters
// on the screen up to date. Its template answers for levels that aren't played.
class ILevelGoal : public ILiveContent {
 public:
  void Initialize() override;

  virtual bool IsComplete() = 0;
  virtual bool IsFailed() { return false; }
  virtual int GetCurrentTargetLeft() { return 0; }
  // The event after which the counters are shown anew, besides the goal's own counting.
  virtual Event<>* GetControlEvent() { return nullptr; }
  // New counters for the running level.
  virtual std::vector<TargetCounter*> GetCurrentCounters(SessionInfo& session) = 0;
  // New counters for other screens; `goal` is the live goal or its template.
  virtual std::vector<TargetCounter*> GetPreviewCounters(ILevelGoal& goal, LevelDesign& design, LevelGoalInfo& info,
                                                         PreviewType type) = 0;
  // Reads its settings and begins to listen.
  virtual void SetInfo(LevelGoalInfo&, SessionInfo&) {}
  virtual void ShowValue(TargetCounter& counter) = 0;
  // What a slot is worth for this goal.
  virtual int GetAssess(Slot& slot) = 0;
  virtual void Serialize(XmlElement) const {}
  virtual void Deserialize(XmlElement, LevelGoalInfo&) {}

  std::string howToPlay;  // key of a text that is shown with the goals, for one that doesn't explain itself

  void SubsribeToUpdate(TargetCounter* counter);
  // Shows the present value on all counters that aren't complete.
  void Control();
  void ForceUpdateCounters() { Control(); }

 protected:
  // A new counter like the template, for this goal; none without a template.
  TargetCounter* MakeCounter(const TargetCounter* counterTemplate);
  // What most goals with one counter show on other screens.
  std::vector<TargetCounter*> MakePreview(const TargetCounter* counterTemplate, ILevelGoal& goal, PreviewType type,
                                          int target);
  // Sends the content's icon to a counter; `onLanded` runs when it is there, or at once when there is
  // nothing to send or nowhere to go.
  void SendIcon(const Ref<CollectionEffect>& icon, ISlotContent& content, TargetCounter* to,
                std::function<void()> onLanded);
  // The score of what lies on top in a slot.
  static int RewardOf(const Slot& slot);

  std::vector<Ref<TargetCounter>> counters;
  Ref<ContentSound> sound;
  Event<>* control = nullptr;
};

// Which way the window of a deep level moves.
enum class DeepLevelDirection { Down, Up };

// A goal that tells where the window of a deep level has to go.
struct IDeepLevelGoal {
  virtual DeepLevelDirection GetDirection() const { return DeepLevelDirection::Down; }
  // By how many rows.
  virtual int ChangeDeepIndex() = 0;
};

// A goal that waits for other counters too. The goal panel puts the live ones in their templates' place.
struct IDependable {
  std::vector<Ref<TargetCounter>> dependency;
};
