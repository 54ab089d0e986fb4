#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Vector2.h"

class SceneObject;

// Plays the game as a person does, headless and faster than real time: it looks at what is on the
// screen and taps where things lie. Each act throws std::runtime_error when a person would be stuck.
//
// An object is called by its name or by a path, "WInfo/Positive", which may leave out what lies
// between; a text beside it picks the one that shows just this text.
class Pilot {
 public:
  // Starts a run on a fixed date, with the player's data in that folder.
  Pilot(std::string dataFolder, std::string pictureFolder);
  ~Pilot();
  Pilot(const Pilot&) = delete;
  Pilot& operator=(const Pilot&) = delete;

  // Shows the first scene of the game, also after each restart.
  void PlayGame(bool isNewcomer = false);
  // Shows one template in place of the game.
  void Show(std::string_view templatePath);
  void Wait(float seconds);
  // Waits until the object can be tapped. Fails when something else lies over it.
  void Tap(std::string_view name, std::string_view text = {});
  void Drag(std::string_view from, std::string_view to);
  void Type(std::string_view text);
  void Press(std::string_view key);
  void See(std::string_view name, std::string_view text = {});
  void SeeGone(std::string_view name, std::string_view text = {});
  // Taps and wipes anywhere, as small children do; starts the game again when that has ended it.
  void Fumble(int taps);
  // Makes moves until the level's goals are reached or its moves are out; "badly" makes the poorest,
  // a number makes no more than that.
  void PlayLevel(std::string_view way);
  // Turns the device's clock: "+1d", "+2h", "+30m", "-10s" or a date.
  void TurnClock(std::string_view change);
  // Gives the screen another shape, also after each restart.
  void Resize(int width, int height);
  // Quits and starts again with the same data.
  void Restart();
  // What is on the screen, as a PNG file below the picture folder.
  void TakePicture(std::string_view file);

 private:
  void StartEngine();
  // Lets the game go on until the condition holds; fails with the answer of `otherwise`.
  void WaitUntil(const std::function<bool()>& holds, const std::function<std::string()>& otherwise);
  Vector2 PlaceOf(std::string_view name);

  bool playsGame = false;
  int width = 1600;
  int height = 900;
  std::string dataFolder;
  std::string pictureFolder;
};
