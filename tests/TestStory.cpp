#include <map>
#include <set>

#include "GameFixture.h"
#include "board/levels/LevelData.h"
#include "engine/Random.h"
#include "engine/Scenes.h"
#include "foundation/DataTexts.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "pilot/Packages.h"
#include "pilot/Pilot.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/Language.h"
#include "shell/language/LocalizationTable.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/dialogues/DialogueText.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// What brings about a trigger: a tap on an object, an action, or another trigger that it follows by itself.
const std::map<std::string, std::set<std::string>> causes{
    {"client_room_button_showed", {"Rooms"}},
    {"scene_loaded", {"Client Item 0/Regular/Enter"}},
    {"play_button_clicked", {"Play"}},
    {"decor_shop_selection_showed", {"Sofa Marker"}},
    {"decor_bought", {"Looks"}},
    {"prestige_filled", {"decor_bought"}},
    {"show_transformation_complete", {"show_transformation"}},
    {"window_opened", {"Star Box", "Tasks"}},
    {"headstart_booster_selected", {"Booster Double Drill", "Booster Double Bomb", "Booster Double Battery"}},
    {"chip_matched", {"t:Slot", "Slot_3x3"}},
    {"bomb_mix_triggered", {"Slot_4x4"}},
    {"booster_used", {"t:Slot"}},
    {"hammer_tweened", {"tween_hammer"}},
    {"saw_tweened", {"tween_saw"}},
    {"scraper_tweened", {"tween_scraper"}},
    {"shuffle_tweened", {"tween_shuffle"}},
    {"hammer_booster_clicked", {"Hammer"}},
    {"saw_booster_clicked", {"Saw"}},
    {"scraper_booster_clicked", {"Scraper"}},
    {"shuffle_booster_clicked", {"Shuffle"}},
};

bool Brings(const std::string& trigger, const DialogueDataRow& line) {
  const auto cause = causes.find(trigger);
  if (cause == causes.end()) return false;
  const auto brings = [&](const std::string& what) { return cause->second.contains(what); };
  return brings(line.ShowAction) || brings(line.HideAction) || brings(line.HideTrigger) ||
         std::any_of(line.ForceClickObject.begin(), line.ForceClickObject.end(), brings);
}

// With all that is downloaded.
struct WholeGame : Game {
  WholeGame() {
    Core::Instance()->Init();
    Packages::Open();
  }
};

struct Fixture : WholeGame {
  const std::vector<DialogueDataRow> lines = DialogueData::Instance().AllRows();
  const std::vector<DialogueEventDataRow> events = DialogueEventData::Instance().AllRows();
  PlayerData& player = SaveManager::playerData();
};

// A player who furnishes in an order of their own. Scenes are only named: none has to be loaded.
struct Reader : Fixture {
  bool IsDue(const DialogueEventDataRow& event) const {
    std::vector<std::string> requirements = event.Requirement;
    return !player.privateData.dialogueShowed[static_cast<std::size_t>(event.Id)] &&
           std::erase(requirements, "currentscene:" + scene) &&
           Utilities::CheckRequirements(player.publicData.currentRoom, requirements);
  }
  // All that is due, one after the other, as the game does. Gives how many there were.
  int Tell() {
    for (int count = 0;; ++count) {
      const auto due = std::find_if(events.begin(), events.end(), [this](const auto& event) { return IsDue(event); });
      if (due == events.end()) return count;
      if (due->Events == "Decor_Tutorial_1") Buy("Sofa");
      player.privateData.dialogueShowed[static_cast<std::size_t>(due->Id)] = true;
      told.push_back(due->Id);
    }
  }
  void Buy(std::string_view category) {
    const int room = player.publicData.currentRoom;
    DecorManager().Build(DecorData::Instance().CategoryIndexOf(room, category), 1);
  }
  std::vector<int> Missing() const {
    std::vector<int> missing;
    const int room = player.publicData.currentRoom;
    for (int category = 0; category < DecorData::Instance().CategoryCount(room); ++category)
      if (!DecorManager().IsOwned(room, category)) missing.push_back(category);
    return missing;
  }

  std::string scene = "DecorScene";
  std::vector<int> told;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "every line of the story is told once, can be read in each language and leads on") {
  std::vector<int> told(lines.size() + 1);
  for (std::size_t id = 0; id < events.size(); ++id) {
    const DialogueEventDataRow& event = events[id];
    CAPTURE(event.Events);
    CHECK(event.Id == static_cast<int>(id));
    CHECK(DialogueData::Instance().Line(event.DialogueStart)->AppearTrigger.empty());
    for (int number = event.DialogueStart; number <= event.DialogueEnd; ++number) {
      ++told.at(static_cast<std::size_t>(number));
      const DialogueDataRow& line = *DialogueData::Instance().Line(number);
      const DialogueDataRow* next = number < event.DialogueEnd ? DialogueData::Instance().Line(number + 1) : nullptr;
      CAPTURE(number);
      CHECK((line.Char_1.empty() || DialogueText::PictureOf(line)));
      // It goes when it has brought about what it waits for, and so does the next one come.
      if (!line.HideTrigger.empty()) {
        CHECK(Brings(line.HideTrigger, line));
        CHECK((!next || (!next->AppearTrigger.empty() && next->AppearTrigger != line.HideTrigger)));
      }
      if (next && !next->AppearTrigger.empty()) CHECK(Brings(next->AppearTrigger, line));
    }
  }
  CHECK(std::count(told.begin() + 1, told.end(), 1) == static_cast<std::ptrdiff_t>(lines.size()));

  constexpr std::size_t longest = 180;  // bytes; Arabic letters take two
  for (const std::string& language : LocalizationTable::Instance()->Languages()) {
    if (!Language::FontsOf(language).empty()) continue;  // downloaded; may lag behind
    LocalizationTable::Instance()->SetCurrentLanguage(language);
    for (const DialogueDataRow& line : lines)
      for (const std::string& key : {line.Text_Key, line.CharName}) {
        if (key.empty()) continue;
        CAPTURE(language + " " + key);
        const std::string* text = LocalizationTable::Instance()->Find(key);
        REQUIRE(text);
        CHECK(text->size() <= longest);
      }
  }
}

constexpr int lastLesson = 70;  // the level after the last that brings one

TEST_CASE_FIXTURE(Reader, "in whatever order people furnish, they hear the whole story and each ending last") {
  for (std::uint64_t seed = 1; seed <= 40; ++seed) {
    CAPTURE(seed);
    Random::Seed(seed);
    SaveManager::DeleteSaveGame();
    told.clear();
    Tell();
    for (const ClientRoomDataRow& room : ClientRoomData::Instance().AllRows()) {
      player.publicData.currentRoom = room.RoomIdx;
      while (!Missing().empty() || player.publicData.currentLevelPlayed < lastLesson) {
        scene = "Match3Scene";
        CHECK(Tell() <= 1);
        ++player.publicData.currentLevelPlayed;
        if (Random::Range(0, 3) == 0) continue;  // straight on to the next level
        scene = "DecorScene";
        Tell();
        for (int wishes = Random::Range(0, 4); wishes > 0 && !Missing().empty(); --wishes) {
          DecorManager().Build(Random::Choice(Missing()), 1);
          Tell();
        }
      }
    }
    for (const DialogueEventDataRow& event : events) {
      const auto needs = [&](std::string_view what) {
        return std::count(event.Requirement.begin(), event.Requirement.end(), what) > 0;
      };
      const bool waits = needs("ALWAYS_LOCKED") || needs("CHECK_FROM_CODE");
      CHECK_MESSAGE(std::count(told.begin(), told.end(), event.Id) == !waits, event.Events);
    }
    // All that is told of a room comes before its end.
    for (int ending : {29, 63, 84, 104, 108}) {
      const auto end = std::find(told.begin(), told.end(), ending);
      const std::string& room = events[static_cast<std::size_t>(ending)].Requirement.back();
      for (auto later = end + 1; later < told.end(); ++later)
        CHECK(std::ranges::count(events[static_cast<std::size_t>(*later)].Requirement, room) == 0);
    }
  }
}

namespace {

// Fits the player's record to what a dialogue asks for.
void Fulfil(const std::string& requirement) {
  PlayerData& player = SaveManager::playerData();
  const std::size_t colon = requirement.find(':');
  const std::string key = requirement.substr(0, colon), value = requirement.substr(colon + 1);
  const auto room = [](const std::string& name) { return ClientRoomData::Instance().IndexOf(name); };
  if (key == "game_level")
    player.publicData.currentLevelPlayed = Utilities::ParseNumber(value.substr(value.rfind(' ') + 1));
  if (key == "force_decor") player.publicData.currentRoom = room(value);
  if (key == "total_category_bought" && value.starts_with(">="))  // behind the room that it counts
    for (int category = 0; !Utilities::CheckRequirements(player.publicData.currentRoom, requirement); ++category)
      DecorManager().Build(category, 1);
  if (key == "decor_bought" || key == "all_decor_category_bought") {
    const std::string name = value.substr(0, value.find_first_of("- "));
    player.publicData.currentRoom = room(name);
    for (int category = 0; category < DecorData::Instance().CategoryCount(room(name)); ++category)
      if (key == "all_decor_category_bought" ||
          value.starts_with(name + "-" + DecorData::Instance().First(room(name), category)->Category + " "))
        DecorManager().Build(category, 1);
  }
}

}  // namespace

// While somebody speaks nothing is saved: a line that never goes on would cost the player all since.
TEST_CASE("every dialogue can be heard to its end, at home and in real levels") {
  const Folder folder;
  Pilot pilot(folder.path, folder.path);
  pilot.PlayGame();
  pilot.Tap("Background");
  pilot.See("Play");
  Packages::Open();
  for (const DialogueEventDataRow& event : DialogueEventData::Instance().AllRows()) {
    const auto needs = [&](std::string_view what) {
      return std::count(event.Requirement.begin(), event.Requirement.end(), what) > 0;
    };
    if (needs("ALWAYS_LOCKED") || needs("CHECK_FROM_CODE")) continue;
    CAPTURE(event.Events);
    PlayerData& player = SaveManager::playerData();
    player.privateData.dialogueShowed[static_cast<std::size_t>(event.Id)] = false;
    for (auto& room : player.privateData.decorItemBought)
      for (int& looks : room) looks &= 1;      // the first one is everybody's
    player.publicData.currentLevelPlayed = 1;  // later ones bring windows of their own
    for (const std::string& requirement : event.Requirement) Fulfil(requirement);
    Core::Instance()->LoadScene(needs("currentscene:DecorScene") ? SceneID::DecorScene : SceneID::Match3Scene);
    pilot.Listen();
    CHECK(player.privateData.dialogueShowed[static_cast<std::size_t>(event.Id)]);
    CHECK(World::Faults() == 0);
  }
  // One is told when there are no more levels.
  PlayerData& player = SaveManager::playerData();
  player.privateData.dialogueShowed.assign(DialogueEventData::Instance().AllRows().size(), true);
  player.privateData.dialogueShowed[static_cast<std::size_t>(DialogueID::Last_Level)] = false;
  player.publicData.currentLevelPlayed = LevelData::Instance()->CurrentLevelCount();
  Core::Instance()->LoadScene(SceneID::DecorScene);
  pilot.Listen();
  CHECK(Dialogues().IsDialogueShown(DialogueID::Last_Level));
}
