/*
 * Runs a script against the game, line by line, and reports the first line that fails. Run
 * prepares a data folder and a Pilot, splits each line into words, finds the act in a table by its
 * first word and checks the number of words before calling it. Acts report failure by throwing;
 * Run catches that, adds the file and line number and takes a last picture. The simulated player,
 * the settings and the data folder are set up anew for each journey, so that one doesn't depend on
 * what ran before.
 */
#include "pilot/Journey.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <map>
#include <sstream>
#include <stdexcept>
#include <utility>
#include <vector>

#include "backend/http/HttpClient.h"
#include "cloud/Accounts.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Vault.h"
#include "engine/World.h"
#include "pilot/DailyPlayer.h"
#include "pilot/Monkey.h"
#include "pilot/Pilot.h"

namespace {

using Words = std::vector<std::string>;

struct Act {
  std::size_t fewest, most;  // words after its own
  void (*run)(Pilot& pilot, const Words& words);
};

// Passes through a float, which holds whole numbers exactly up to 16777216; larger seeds or counts
// may be rounded.
float Number(const std::string& word) {
  double number = 0;
  if (!types::ReadNumber(word, number)) throw std::runtime_error("no number: " + word);
  return static_cast<float>(number);
}

// Word 0 is the act's own; a text that isn't given is empty.
const std::map<std::string, Act> acts = {
    {"start", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Show(words[1]); }}},
    {"newcomer", {0, 0, [](Pilot&, const Words&) {}}},
    {"setting",
     {1, 1,
      [](Pilot&, const Words& words) {
        // TakeArgument gives back a text when it refuses the setting; thrown from here, it ends up
        // in the journey's error with its line.
        const std::string fault = Setup::TakeArgument(words[1]);
        if (!fault.empty()) throw std::runtime_error(fault);
      }}},
    {"wait", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Wait(Number(words[1])); }}},
    {"frames", {1, 1, [](Pilot& pilot, const Words& words) { pilot.SetPace(Number(words[1])); }}},
    {"tap", {1, 2, [](Pilot& pilot, const Words& words) { pilot.Tap(words[1], words[2]); }}},
    {"poke", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Poke(words[1]); }}},
    {"drag", {2, 2, [](Pilot& pilot, const Words& words) { pilot.Drag(words[1], words[2]); }}},
    {"type", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Type(words[1]); }}},
    {"key", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Press(words[1]); }}},
    {"see", {1, 2, [](Pilot& pilot, const Words& words) { pilot.See(words[1], words[2]); }}},
    {"gone", {1, 2, [](Pilot& pilot, const Words& words) { pilot.SeeGone(words[1], words[2]); }}},
    {"rest", {0, 0, [](Pilot& pilot, const Words&) { pilot.Rest(); }}},
    {"shot", {1, 1, [](Pilot& pilot, const Words& words) { pilot.TakePicture(words[1]); }}},
    {"film",
     {2, 4,
      [](Pilot& pilot, const Words& words) {
        pilot.TakeFilm(words[1], Number(words[2]), words[3], words[4].empty() ? 400 : Number(words[4]));
      }}},
    {"open", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Open(words[1]); }}},
    {"give", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Give(words[1]); }}},
    {"news", {0, 1, [](Pilot& pilot, const Words& words) { pilot.HearNews(words[1]); }}},
    {"download", {0, 0, [](Pilot& pilot, const Words&) { pilot.Download(); }}},
    {"furnish",
     {1, 2,
      [](Pilot& pilot, const Words& words) {
        pilot.Furnish(words[1], words[2].empty() ? 100 : static_cast<int>(Number(words[2])));
      }}},
    {"level", {1, 1, [](Pilot& pilot, const Words& words) { pilot.ReachLevel(static_cast<int>(Number(words[1]))); }}},
    {"levels",
     {1, 1,
      [](Pilot&, const Words& words) {
        // Taken from the folder above the assets, so `tests/levels` means the same wherever the
        // program is started.
        const std::string folder = Files::Assets() + "/../" + words[1];
        Setup::Set("levels", folder);
        Setup::TakeArgument("levels=" + folder);  // also after a restart
      }}},
    {"clock", {1, 1, [](Pilot& pilot, const Words& words) { pilot.TurnClock(words[1]); }}},
    {"play", {0, 1, [](Pilot& pilot, const Words& words) { pilot.PlayLevel(words[1]); }}},
    {"listen", {0, 0, [](Pilot& pilot, const Words&) { pilot.Listen(); }}},
    {"fumble", {1, 1, [](Pilot& pilot, const Words& words) { pilot.Fumble(static_cast<int>(Number(words[1]))); }}},
    {"look",
     {0, 0,
      [](Pilot&, const Words&) {
        for (const SceneObject* button : Monkey::ButtonsInReach()) Log::Info("[Journey] can tap " + button->Path());
      }}},
    {"monkey",
     {2, 2,
      [](Pilot& pilot, const Words& words) {
        // The script names the count first and the seed second: `monkey 900 7` makes a Monkey with
        // seed 7 and lets it play 900 things.
        Monkey(pilot, static_cast<std::uint64_t>(Number(words[2]))).Play(static_cast<int>(Number(words[1])));
      }}},
    {"live",
     {2, 2,
      [](Pilot& pilot, const Words& words) {
        DailyPlayer(pilot, static_cast<std::uint64_t>(Number(words[2]))).Live(static_cast<int>(Number(words[1])));
      }}},
    {"mornings",
     {1, 1,
      [](Pilot& pilot, const Words& words) { DailyPlayer(pilot, 1).LookIn(static_cast<int>(Number(words[1]))); }}},
    {"met",
     {1, 99,
      [](Pilot& pilot, const Words& words) {
        // Run pads the words with empty ones up to the most allowed, so the first empty word ends
        // the list.
        for (std::size_t i = 1; i < words.size() && !words[i].empty(); ++i)
          if (!pilot.windows.contains(words[i])) throw std::runtime_error(words[i] + " was never open");
      }}},
    {"screen",
     {2, 2,
      [](Pilot& pilot, const Words& words) {
        pilot.Resize(static_cast<int>(Number(words[1])), static_cast<int>(Number(words[2])));
      }}},
    {"answers",
     {1, 2,
      [](Pilot&, const Words& words) {
        constexpr float patience = 3;  // until a connection counts as dead
        const bool isLost = words[1] == "lost";
        // `answers 2` delays by 2 s. With `lost` the word isn't read as a number, which would
        // throw; the request fails after the 3 s of patience instead.
        const HttpClient::Trouble trouble{.delay = isLost ? patience : Number(words[1]), .isLost = isLost};
        *HttpClient::trouble = [trouble, part = words[2]](const HttpRequest& request) {
          // Without a second word the text to look for is empty, which find meets in any request,
          // so all are meant. The lambda holds copies, as it outlives the words of this line.
          const bool isMeant = (request.address + request.body).find(part) != std::string::npos;
          return isMeant ? trouble : HttpClient::Trouble{};
        };
      }}},
    {"restart", {0, 0, [](Pilot& pilot, const Words&) { pilot.Restart(); }}},
};

// An unset variable or an unknown value means all pictures.
Pilot::Pictures WantedPictures() {
  const char* given = std::getenv("PICTURES");
  const std::string_view wanted = given ? given : "";
  return wanted == "shots" ? Pilot::Pictures::Shots : wanted == "none" ? Pilot::Pictures::None : Pilot::Pictures::All;
}

// A journey meets the same simulated people each time.
int players = 0;
// Hashes a running number, so the ids look random and yet come in the same order. Run sets the
// count back to 0 for that reason.
std::string NextPlayer() { return Vault::Sha256(std::to_string(++players)).substr(0, 28); }

// Words stand between blanks; quotes hold a text with blanks together.
Words Split(const std::string& line) {
  // Reading stops at the first word that begins with #: `see Coins "55" # now` gives see, Coins
  // and 55. A # inside a word is kept.
  Words words;
  std::istringstream rest(line);
  for (std::string word; rest >> std::quoted(word) && !word.starts_with('#');) words.push_back(word);
  return words;
}

}  // namespace

bool Journey::Run() {
  players = 0;
  std::ifstream lines(file);
  if (!lines) return error = file + ": can't be read", false;
  const std::string name = std::filesystem::path(file).stem();
  const std::string pictures = folder + "/pictures", fresh = folder + "/journeys/" + name;
  // Leftovers of the last run would change what the player meets. Only the journey's own folder is
  // emptied, not one given as "folder=...".
  std::filesystem::remove_all(fresh);
  Files::SetData(fresh);  // the settings of the player at this machine are none of the journey's
  const std::string given = Setup::Text("folder"), data = given.empty() ? fresh : given;
  std::filesystem::create_directories(data);
  // With data that was given, the ids are left to the game, as that player isn't a new one.
  if (given.empty()) Accounts::newId = NextPlayer;
  std::filesystem::create_directories(pictures + "/small");

  // Declared before the pilot and therefore destroyed after it, so the pilot still has this
  // journey's settings while it is taken down.
  const Setup::Scope settings;  // the next journey has its own
  Pilot pilot(data, pictures);
  pilot.pictures = WantedPictures();
  int number = 0;
  bool isFirstAct = true;
  try {
    for (std::string line; std::getline(lines, line);) {
      // Blank lines and remarks count too, so that the number in an error is that of the line in
      // the file.
      ++number;
      Words words = Split(line);
      if (words.empty()) continue;
      Log::Info("[Journey] " + line);
      const auto act = acts.find(words[0]);
      if (act == acts.end()) throw std::runtime_error("there is no act " + words[0]);
      if (words.size() - 1 < act->second.fewest || words.size() - 1 > act->second.most)
        throw std::runtime_error("too few or too many words for " + words[0]);
      // Acts may now read each word they know of without asking for the size: `tap Play` grows to
      // three words, the last one empty.
      words.resize(act->second.most + 1);
      // The order of these conditions matters. A setting leaves the flag alone, so several may
      // come before the game starts. `start` clears it without starting the whole game, and later
      // acts then don't start it either.
      if (words[0] != "setting" && std::exchange(isFirstAct, false) && words[0] != "start")
        pilot.PlayGame(words[0] == "newcomer");
      act->second.run(pilot, words);
      // A fault in the game doesn't have to throw, so it is looked for after each act and blamed
      // on the line that has just run.
      if (World::Faults()) throw std::runtime_error("a fault in the game, see the log");
    }
    // Inside the try, so that a film that can't be finished also fails the journey.
    pilot.FinishFilm();
  } catch (const std::exception& failure) {
    error = file + ":" + std::to_string(number) + ": " + failure.what();
    const std::string picture = name + "-failed.png";
    // Even a run that leaves out pictures gets the one of the failure.
    pilot.pictures = Pilot::Pictures::All;
    // The picture may fail as well, for instance when the game is what broke. Its reason is added
    // to the first one and doesn't replace it.
    try {
      pilot.TakePicture(picture);
      error += "\nThe screen then: " + pictures + "/" + picture;
    } catch (const std::exception& noPicture) {
      error += "\n" + std::string(noPicture.what());
    }
  }
  return error.empty();
}
