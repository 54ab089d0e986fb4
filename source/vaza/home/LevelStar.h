#pragma once

#include "engine/Callback.h"
#include "engine/RunState.h"
#include "engine/Vector2.h"

class SceneObject;

// The stars of won levels. They fill the star box, which is opened when it holds as many as it takes;
// each one takes more than the one before.
class LevelStar {
 public:
  static LevelStar& Instance() { return OneARun<LevelStar>(); }

  int BoxProgress() const;
  int BoxTarget() const;
  bool HasReachedBoxTarget() const { return BoxProgress() >= BoxTarget(); }
  // For a won level. A full box takes no more.
  void IncreaseCounter(int stars);
  // Opens the full box.
  void ShowWindow(Callback<> onClosed);
  // It was opened: the next one begins.
  void StartNextBox();

  // --- The flight of a new star from the play button to the box
  bool ShouldShowStarAnim() const { return showEarnedStar; }
  int PreviousAmount() const { return previousAmount; }
  // Plays it once on the effect, which goes when the star has come.
  void ShowStarAnim(SceneObject& effect, Vector2 source, Vector2 target);

  // --- A bonus star for the next win
  bool shouldEarnBonusStar = false;
  // The box lacks more than one star.
  bool ShouldShowBonusAd() const { return BoxTarget() - BoxProgress() > 1; }
  void ResetBonusStar() { shouldEarnBonusStar = false; }

 private:
  int previousAmount = 0;
  bool showEarnedStar = false;
  bool showBonusStar = false;
};
