#pragma once

#include <string>
#include <string_view>

#include "engine/Routine.h"

// What the level's screen shows at a level's end. Parts of the screen that aren't there are left out,
// so that levels end without a screen too.
namespace LevelEndScreen {

// The music steps back for an effect.
void PlayOverMusic(std::string_view effect);

// The goals are reached: lasts while the cheering does. Coins take the place of the goals, unless
// there are none.
Routine<> ShowComplete(int coins);

// The moves are out, says a word over the board: lasts while the goals that are left shake.
Routine<> ShowMissing();

// The level is won: the board makes room for the stars, or for the rewards of a special level.
void HideLevel();
void ShowResult(bool isSpecialLevel);
void ShowEarned(const std::string& icon, int amount);
void ShowCoupons(const std::string& icon, int amount);
// Doubles the coins for an ad. The button beside it leads on at any time.
void OfferDoubling();
// From now on a tap anywhere does.
void InviteToGoOn();

}  // namespace LevelEndScreen
