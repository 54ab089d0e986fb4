#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/Ref.h"
#include "pilot/Books.h"
#include "pilot/Monkey.h"
#include "pilot/Promises.h"

class Pilot;
class SceneObject;

// Somebody who comes back every day: reads what comes up by itself, plays some levels, well or badly, furnishes, and
// tries all buttons, first those that were hardly ever tapped. Now and then there is no cloud. Prints a line a day.
//
// Fails when the day can't go on, when the log has an error, when money isn't in the books, when what a won level
// promised isn't at home, when a window comes by itself over another one, and when more than four greet the player,
// today's door of the calendar aside.
class DailyPlayer {
 public:
  DailyPlayer(Pilot& pilot, std::uint64_t seed);
  ~DailyPlayer();
  void Live(int days);
  // Only looks in each morning.
  void LookIn(int days);

 private:
  void ComeHome();
  // Reads what comes up by itself.
  void Greet();
  void Answer(const SceneObject& window);
  void StartTomorrow();
  void Restart();

  void Act();
  void PlayLevel();
  void Swipe();
  void TapSomething();
  void Tap(const SceneObject& button);
  double Interest(const SceneObject& button) const;

  void Watch();
  void CheckMoney();
  void WatchWindows();

  Pilot& pilot;
  std::uint64_t seed;
  Monkey monkey;
  int levelsToday = 0;
  std::map<std::string, int> taps;  // by kind of button
  double lastAct = 0;
  std::string lastError;  // of the log
  int listener = 0;
  Books books;
  Promises promises;
  Ref<SceneObject> window;  // the top one
};
