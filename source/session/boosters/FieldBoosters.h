#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Tween.h"

class BoosterPlacement;
class Text;

// Puts the boosters onto the board that the player chose before the level or gained in it, and hands over
// the first one of each kind. Its sources are named by topic.
class FieldBoosters final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  // Before play starts, and when it goes on after bought moves.
  Routine<> AddHeadStartBooster();
  // Each text is a count and a name: "1 drill".
  void SummonBooster(std::vector<std::string> requests, Callback<> onComplete);

  // --- The lessons that hand the player a first booster, by dialogue: it comes down, then it flies to its
  // button. Only the first of a level does.
  void TutorialBoosterCall(int dialogue);
  void TweenBooster(int dialogue);

  // --- One for an ad when few moves are left, once a level
  void ShowBoosterAdsButton();
  void HideBoosterAdsButton();
  void WatchBoosterAd();
  bool hasWatchedBoosterAds = false;

  // An ad that played beside the game gives another star for this level.
  void OnAudioAdRewardedEvent();
  Ref<SceneObject> uiBonusStar;
  Ref<SceneObject> lvlCompleteDoubleStarText;

 private:
  using Run = std::shared_ptr<BoosterPlacement>;
  static Routine<> Place(Run run, std::string chip, int count, std::string effect);
  static Routine<> Finish(Run run);
  static Routine<> OpenJars(Run run);
  Routine<> Summon(std::vector<std::string> requests, Callback<> onComplete);

  // --- Lessons
  struct Lesson;
  static const Lesson* FindLesson(int dialogue);
  void OnLessonEnded(int dialogue);
  void OfferGift(const Lesson& lesson);
  static Text* CounterOf(const Lesson& lesson);
  void TakeGift(SceneObject& backdrop, const Lesson& lesson);
  Routine<> TweenBoosterCor(int dialogue);
  static Tween CountUp(Text* counter);
  Ref<SceneObject> tutorialItem;
  bool hasTween = false;
  bool isGiftTaken = false;

  // --- Ads
  static Routine<> Beckon(Ref<SceneObject> button);
  void OnBoosterAdsGranted();
  Ref<SceneObject> boosterAdsGO;

  bool firstInit = true;  // until the first boosters are placed
};
