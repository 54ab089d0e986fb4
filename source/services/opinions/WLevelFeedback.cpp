/*
 * Logs a thumb up or down for the current level and, for a thumb down, writes a letter with the
 * player's state. OnButtonClick and ReportFeedback both ask KindOfLevel, so the event and the
 * letter agree on the kind of level. Joined and BoughtFurniture turn lists from the save into
 * short text for the letter. The letter goes out through Opinions::Write before the window is
 * closed; only a thumb up is thanked.
 */
#include "services/opinions/WLevelFeedback.h"

#include <bit>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/GameConfig.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "services/opinions/Opinions.h"
#include "session/FieldAssistant.h"
#include "session/levelend/AttemptReport.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WLevelFeedback>;

namespace {

using LevelType = BuildConfig::LevelType;

bool IsChallenge() { return LevelData::Instance()->HasPassedNormalLeveling(); }

// What reports call the level, and what the letter does; and how often it was lost. The running try isn't lost yet.
struct Kind {
  std::string report, line;
  int losses;
};
Kind KindOfLevel() {
  const PlayerData& player = SaveManager::playerData();
  const auto level = static_cast<std::size_t>(AttemptReport::Level());
  switch (LevelData::Instance()->CurrentLevelType) {
    case LevelType::LevelOfTheDay: return {"LOTD", "LOTD Level", player.privateData.levelofthedayLoseCounter};
    case LevelType::WeeklyEvent: {
      // The list may be shorter than the level's index, and such a level counts 0 losses. With {2,
      // 1}, level 1 gives 1 and level 2 gives 0.
      const std::vector<int>& losses = player.weeklyEventFailCount;
      return {"WeeklyEvent", "Current Stage", level < losses.size() ? losses[level] : 0};
    }
    case LevelType::Normal: break;
  }
  // Normal levels and challenges share one counter; only the words differ.
  return IsChallenge() ? Kind{"Challenging", "Current Challenge", player.consecutiveFailCount}
                       : Kind{"Level", "Current Level", player.consecutiveFailCount};
}

std::string Joined(const std::vector<int>& numbers) {
  std::string joined;
  // The comma goes before each number but the first: {3, 0, 2} becomes "3,0,2", and an empty list
  // gives an empty text.
  for (const int number : numbers) joined += (joined.empty() ? "" : ",") + std::to_string(number);
  return joined;
}

std::vector<int> BoughtFurniture(const PlayerData& player) {
  std::vector<int> bought;
  for (const std::vector<int>& room : player.privateData.decorItemBought) {
    int count = 0;
    // Each set bit adds one, except bit 0, which is masked out. A value of 11 is binary 1011,
    // becomes 1010 and counts 2. The cast is needed because std::popcount takes only unsigned
    // types.
    for (const int looks : room) count += std::popcount(static_cast<unsigned>(looks) & ~1u);
    bought.push_back(count);
  }
  return bought;
}

}  // namespace

void WLevelFeedback::OnButtonClick(std::string_view name) {
  if (name != "up" && name != "down") return;
  WrapperClass::LogEvent((name == "up" ? "Thumbs Up " : "Thumbs Down ") + KindOfLevel().report,
                         {{"af_level", std::to_string(AttemptReport::Level())}}, true);
  if (name == "down") ReportFeedback();
  Windows().CloseActiveWindow(true, name == "up" ? Callback<>([] { Opinions::Thank(); }) : Callback<>());
}

void WLevelFeedback::ReportFeedback() {
  const PlayerData& player = SaveManager::playerData();
  const BackendUser* user = BackendManager::User();
  const Kind kind = KindOfLevel();
  const ClientRoomDataRow* room = ClientRoomData::Instance().Find(player.publicData.currentRoom);
  // The letter counts levels from 1: a Level() of 11 with 2 losses reads "Current Level (Retries):
  // 12 (2)". Without a user the ID line is left out, and a room that isn't found leaves its name
  // empty.
  Opinions::Write(player.publicData.playerName + "'s Feedback for Lorvane " + FieldAssistant::main->levelText->text,
                  "PLEASE DO NOT WRITE BELOW THIS LINE\n----------------------------------------------\nPlayer Name: " +
                      player.publicData.playerName + (user ? "\nPlayer ID: " + user->UserId : "") + "\n" + kind.line +
                      " (Retries): " + std::to_string(AttemptReport::Level() + 1) + " (" + std::to_string(kind.losses) +
                      ")" + "\nDecor Room: " + (room ? Utilities::Replace(room->Room, "_", " ") : "") +
                      "\nFurniture Purchased: " + Joined(BoughtFurniture(player)) +
                      "\nBoosters and Headstart Boosters: " + Joined(player.privateData.currentAmulet) +
                      "\nCurrent Gem: " + std::to_string(player.privateData.totalGems) +
                      "\nCurrent Money: " + std::to_string(static_cast<int>(player.privateData.totalCoins)) +
                      "\nApp version: " + Device::Version() + "\nBuild-" +
                      Core::Instance()->gameConfig->localBuildConfig.commitID.substr(0, 6));
}
