#pragma once

// Dialogues that code asks for by name: their places in the table.
enum class DialogueID {
  Game_Opening = 0,
  Game_Hammer_Tutorial = 10,
  Game_Saw_Tutorial = 11,
  Game_Trawel_Tutorial = 13,
  Game_Shuffle_Tutorial = 14,
  DoubleDrill_Tutorial = 30,
  DoubleBomb_Tutorial = 31,
  DoubleBattery_Tutorial = 32,
  DailyLogin_Tutorial = 33,
  Last_Level = 109,
};
