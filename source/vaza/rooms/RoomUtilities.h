#pragma once

// Questions about rooms that the whole game asks.
namespace Utilities {

// Something was bought of every category, as far as the player's record knows them.
bool CheckDecorCategoryComplete(int roomIdx);
// The room of the season that runs, or -1.
int GetCurrentSeasonalRoomIdx();

// --- Downloads. Rooms that the game came with are always there.
// The room can be entered.
bool IsDecorDownloaded(int roomIdx);
// Its pictures, of the newest version or an older one.
enum class RoomArt { Absent, OutOfDate, Present };
RoomArt GetRoomArt(int roomIdx);

}  // namespace Utilities
