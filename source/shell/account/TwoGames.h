#pragma once

#include "engine/Callback.h"
#include "shell/account/RecordChoice.h"

struct PlayerParts;

// Two devices of a player that hadn't heard of each other: only one of their games can go on.
namespace TwoGames {

// Who has to choose is asked; otherwise the answer comes at once. It has to be settled within the same call.
void Ask(const RecordChoice& choice, const PlayerParts& copy, Callback<RecordChoice> onChosen);

}  // namespace TwoGames
