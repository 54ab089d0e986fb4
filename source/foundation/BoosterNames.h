#pragma once

#include <array>

// What reward texts call the boosters, in the order of AmuletID. In small letters they name their
// pictures.
inline constexpr std::array boosterNames{"Hammer",       "Saw",         "Scraper",       "Shuffle",
                                         "Double_Drill", "Double_Bomb", "Double_Battery"};
