#pragma once

#include <string>
#include <vector>

class Fields;

// One line of a dialogue: a conversation, or a bubble of a tutorial that points at things.
struct DialogueDataRow {
  std::string Mode;  // "Dialog" for conversations
  std::string Char_1;
  std::string Char_1_Exp;
  std::string CharName;  // key of the name over the bubble
  std::string Text_Key;
  std::string Text;
  // --- Happenings that show and hide it, and those that it raises itself
  std::string AppearTrigger;
  std::string HideTrigger;
  std::string ShowAction;
  std::string HideAction;
  // --- Objects of the screen, by name or path
  std::vector<std::string> Arrow;
  std::vector<std::string> ForceClickObject;
  std::vector<std::string> Highlight;
  // --- Looks
  std::string Position;
  std::string ArrowDirection;
  std::string ArrowScale;
  bool AboveWindow = false;
  bool FlipDisplay = false;
  bool FlipCharacter = false;
  bool IsAsserted = false;

  void Describe(Fields& f);
};

// All lines of all dialogues. They count from 1, downloaded ones after those that the game came with.
class DialogueData {
 public:
  static DialogueData& Instance();
  void Init();
  std::vector<DialogueDataRow> AllRows() const;
  // By its number; none when there is no such line.
  const DialogueDataRow* Line(int number) const;

  std::vector<DialogueDataRow> Rows;
  std::vector<DialogueDataRow> ExtensionRows;
};
