#pragma once

// The boosters that a player can own: the index into the record's counts.
enum class AmuletID { Hammer, Saw, Scraper, Shuffle, DoubleDrill, DoubleBomb, DoubleBattery };
