#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/DateTime.h"
#include "engine/RunState.h"
#include "foundation/PlayerData.h"

enum class GlobalPanelType;

// Keeps the live record of the player and is the only code that stores it on this device.
class SaveManager {
 public:
  static constexpr int INITIAL_COINS = 55;
  static constexpr int INITIAL_POINTS = 40;

  // The live record. An early look loads the stored one, or begins a new one when there is none.
  static PlayerData& playerData();
  static PrivateData& privateData() { return playerData().privateData; }
  static PublicData& publicData() { return playerData().publicData; }
  static bool IsLoaded();

  // --- Start
  // The stored record, or none. A file that can't be read is put aside, and the copy before it counts.
  static std::optional<PlayerData> LoadGame();
  // Makes a record the live one; without one a new player begins, and all preferences go.
  static void Init(std::optional<PlayerData> loaded, Callback<bool> onDone = {});
  // Sets what a record lacks or can't hold.
  static void SetDefaultPlayerDataValue(PlayerData& player);
  // Lengthens the lists to what the game's tables need. True when the cloud's copy should get it too.
  static bool ModifyLoadedVariables(PlayerData& player);
  static int AvailableRoomCount();
  // Back to the record as it was when it became the live one.
  static void RevertSaveGame();

  // --- Saving. Features call it after each change.
  // Dropped before the start has ended and during a dialogue; the next request saves everything.
  // A request that can wait is written half a second after the last one.
  static void SaveGame(bool writeImmediately = true);
  // Tells, in a later frame, whether the record as it is now is on the disk. When no save is allowed, the
  // next one decides.
  static void SaveGameAndTell(Callback<bool> onTried);
  static bool IsAwaited();  // by somebody who isn't told yet
  // What belongs together is stored together: saves that are asked for meanwhile wait for its end.
  //   const SaveManager::Together together;
  class Together {
   public:
    Together();
    ~Together();
    Together(const Together&) = delete;
  };
  // Waits until all is on the disk. To be called when the game may be ended from outside.
  static void Finish();
  // The epoch when nothing was saved yet.
  static DateTime GetLocalSaveTime();
  static bool DoesSaveGameExist();
  // Deletes the save and begins a new player.
  static bool DeleteSaveGame();

  // --- The cloud's copy
  struct PartsRead {
    bool privateData = false;
    bool publicData = false;
    bool socialData = false;
  };
  // Fills the three parts from their JSON texts. A part is taken whole or not at all; an empty text
  // leaves it as it is and counts as read. Tells the callback whether any part was read.
  static PartsRead PopulateSaveData(std::string_view privateJson, std::string_view publicJson,
                                    std::string_view socialJson, Callback<bool> onComplete = {});

  // Sets a balance and saves.
  static void SetCurrencyValue(GlobalPanelType currency, int value);

  // --- Words between the start, the title scene and the features
  static RunState<bool> playerDataFetched;    // the cloud's copy arrived
  static RunState<bool> forceLoadServerData;  // the cloud's copy shall replace this one
  static RunState<bool> shouldSyncData;       // this record has what the cloud's copy lacks
};

// The one that is furnished at home.
inline int CurrentRoom() { return SaveManager::publicData().currentRoom; }
