#pragma once

#include <string>

struct DialogueDataRow;
struct Sprite;

// What lines of dialogues say, and who says it.
namespace DialogueText {

// In the player's language and with their name.
std::string Of(const DialogueDataRow& line);
std::string NameOf(const DialogueDataRow& line);
// The speaker in the line's mood; none when nobody is seen.
const Sprite* PictureOf(const DialogueDataRow& line);

}  // namespace DialogueText
