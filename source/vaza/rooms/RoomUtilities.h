#pragma once

// Questions about rooms that the whole game asks.
namespace Utilities {

// Something was bought of every category, as far as the player's record knows them.
bool CheckDecorCategoryComplete(int roomIdx);
// The room of the season that runs, or -1.
int GetCurrentSeasonalRoomIdx();

}  // namespace Utilities
