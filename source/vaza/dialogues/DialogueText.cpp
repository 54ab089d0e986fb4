/*
 * Turns a row of the dialogue table into what is shown: the translated text, the speaker's name
 * and the picture. It keeps no state.
 */
#include "vaza/dialogues/DialogueText.h"

#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/language/RightToLeft.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/rooms/ClientRoomData.h"

std::string DialogueText::Of(const DialogueDataRow& line) {
  // The name is prepared on its own and put in after the translation, since the translated text
  // carries the places for it.
  const std::string player = Utilities::TryFixArabicText(SaveManager::publicData().playerName);
  std::string text = Utilities::Replace(outside->translate(line.Text_Key, line.Text), "@<<", "");
  for (const char* place : {"(player_name)", "[PLAYER]"}) text = Utilities::Replace(text, place, player);
  return text;
}

std::string DialogueText::NameOf(const DialogueDataRow& line) {
  // The name in the table is both the key and what is shown when there is no translation.
  return outside->translate(line.CharName, line.CharName);
}

const Sprite* DialogueText::PictureOf(const DialogueDataRow& line) {
  if (line.Char_1.empty()) return nullptr;
  // "Anna" with the mood "Happy" asks for "anna_happy_pose", without a mood for "anna".
  const std::string mood = line.Char_1_Exp.empty() ? "" : "_" + line.Char_1_Exp + "_pose";
  return ClientRoomData::Instance().ClientSprite(Utilities::ToLower(line.Char_1 + mood));
}
