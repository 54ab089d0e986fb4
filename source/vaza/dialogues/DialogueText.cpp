#include "vaza/dialogues/DialogueText.h"

#include <string_view>

#include "engine/Sprite.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "vaza/dialogues/DialogueData.h"

namespace {

void Replace(std::string& text, std::string_view what, std::string_view with) {
  for (std::size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
    text.replace(at, what.size(), with);
}

}  // namespace

std::string DialogueText::Of(const DialogueDataRow& line) {
  std::string text = outside->translate(line.Text_Key, line.Text);
  const std::string& player = SaveManager::playerData().publicData.playerName;
  for (std::string_view place : {"(player_name)", "[PLAYER]"}) Replace(text, place, player);
  Replace(text, "@<<", "");
  return text;
}

std::string DialogueText::NameOf(const DialogueDataRow& line) {
  return outside->translate(line.CharName, line.CharName);
}

const Sprite* DialogueText::PictureOf(const DialogueDataRow& line) {
  if (line.Char_1.empty()) return nullptr;
  const std::string mood = line.Char_1_Exp.empty() ? "" : "_" + line.Char_1_Exp + "_pose";
  return Sprite::Find(Utilities::ToLower(line.Char_1 + mood));
}
