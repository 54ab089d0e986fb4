#pragma once

#include <functional>
#include <string>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/DateTime.h"

class Text;

// Lets a text show how long something still takes, second by second, also while the game stands still:
//   Countdown::On(*timeText).Show([] { return LifeManager::Instance().GetNextLiveTimeLeft(); });
class Countdown final : public Component {
 public:
  // The countdown of a text; templates need no word of it.
  static Countdown& On(Text& text);

  // Until no seconds are left. Words such as "Offer ends in" stand before the time. What it showed before ends.
  void Show(std::function<double()> secondsLeft, Callback<> onOver = {}, std::string words = "");
  // Until a time of the server's clock.
  void ShowUntil(DateTime end, Callback<> onOver = {}, std::string words = "");
  // The text stays as it is.
  void Stop() { running.Stop(); }

 private:
  Routine<> Run(std::function<double()> secondsLeft, Callback<> onOver, std::string words);
  RunningRoutine running;
};
