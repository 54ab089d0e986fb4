#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Vector2.h"

class Film;
class SceneObject;

// Plays the game as a person does, headless and faster than real time: it looks at what is on the
// screen and taps where things lie. Each act throws std::runtime_error when a person would be stuck.
//
// An object is called by its name or by a path, "WInfo/Positive", which may leave out what lies
// between; a text beside it picks the one that shows just this text. Of several it is the first, and
// only what has come to rest counts: a person can't read a running counter.
class Pilot {
 public:
  // Starts a run on a fixed date, with the player's data in that folder.
  Pilot(std::string dataFolder, std::string pictureFolder);
  ~Pilot();
  Pilot(const Pilot&) = delete;
  Pilot& operator=(const Pilot&) = delete;

  // Called after each, for whoever keeps watch.
  std::function<void()> eachFrame;
  // How often each window has come to the top since the journey began.
  std::map<std::string, int> windows;

  // Shows the first scene of the game, also after each restart.
  void PlayGame(bool isNewcomer = false);
  // Shows one template in place of the game.
  void Show(std::string_view templatePath);
  void Wait(float seconds);
  // Its middle is on the screen, and nothing else lies over it.
  static bool CanBeTapped(const SceneObject& object);
  // Waits until the object can be tapped. Fails when something else lies over it.
  void Tap(std::string_view name, std::string_view text = {});
  // Taps where it is now, though it still moves or goes.
  void Poke(std::string_view name);
  void TapAt(Vector2 place);
  void Drag(std::string_view from, std::string_view to);
  void Type(std::string_view text);
  void Press(std::string_view key);
  SceneObject* See(std::string_view name, std::string_view text = {});
  void SeeGone(std::string_view name, std::string_view text = {});
  // Does nothing until the whole picture stands still, as it has to after a while.
  void Rest();
  // Taps and wipes anywhere, as small children do; starts the game again when that has ended it.
  void Fumble(int taps);
  // Makes moves until the level's goals are reached, and gets more when they run out; "badly" makes the
  // poorest until its moves are out, a number makes no more than that.
  void PlayLevel(std::string_view way);
  // Hears a dialogue to its end: taps what it marks, or anywhere.
  void Listen();
  // Turns the device's clock: "+1d", "+2h", "+30m", "-10s" or a date.
  void TurnClock(std::string_view change);
  // Gives the screen another shape, also after each restart.
  void Resize(int width, int height);
  // Shows that many frames a second, also after each restart.
  void SetPace(float frames) { step = 1 / frames; }
  // Quits and starts again with the same data.
  void Restart();
  // Tests need neither films nor, where they take long, files: what is on the screen is drawn all the same.
  enum class Pictures { All, Shots, None };
  Pictures pictures = Pictures::All;
  // What is on the screen, as a PNG or JPEG file below the picture folder.
  void TakePicture(std::string_view file);
  // From now on, through all that follows, a picture every 50 ms on one sheet. It shows the whole
  // screen or a square of that many canvas units around an object.
  void TakeFilm(std::string_view file, float seconds, std::string_view around = {}, float units = 0);
  // Plays on until the film that runs is full.
  void FinishFilm();

  // --- What a person can't do, to come quickly to what a journey is about
  // Opens a window, or what else has sample data (Sample.h).
  void Open(std::string_view sample);
  // "250 money|2 hammer"
  void Give(std::string_view rewards);
  // Makes that level the next one, and shows the home anew.
  void ReachLevel(int level);
  // Agrees to what the home wants to download, and waits until it is there.
  void Download();
  // At home, closes what comes up by itself, until that window does; without one, until all of it has come.
  void HearNews(std::string_view window = {});
  // Moves to a room of which that many pieces were bought, each in another look than the one before. Its
  // gifts were taken.
  void Furnish(std::string_view room, int pieces);

 private:
  void StartEngine();
  void Frame();
  void NoteWindow();
  // Waits until the game has started and no scene is being loaded.
  void WaitForScene();
  // After the player's record was changed.
  void ShowHomeAnew();
  // Lets the game go on until the condition holds; fails with the answer of `otherwise`.
  void WaitUntil(const std::function<bool()>& holds, const std::function<std::string()>& otherwise);
  // Waits for the first object of that name that is fit, and until it rests.
  SceneObject* WaitForRest(std::string_view name, std::string_view text,
                           const std::function<bool(const SceneObject&)>& isFit,
                           const std::function<std::string()>& otherwise);

  bool playsGame = false;
  float step = 1 / 60.f;  // seconds of a frame
  int width = 1600;
  int height = 900;
  std::string dataFolder;
  std::string pictureFolder;
  std::string topWindow;
  std::unique_ptr<Film> film;
};
