#pragma once

#include <map>
#include <string>
#include <vector>

class Fields;

// One dialogue: when it may begin, and which lines it has.
struct DialogueEventDataRow {
  int Id = 0;          // its place in the table
  std::string Events;  // its name in reports
  std::vector<std::string> Requirement;
  int DialogueStart = 0;  // its first line and its last one, counted from 1
  int DialogueEnd = 0;

  void Describe(Fields& f);
};

// The table of dialogues, and which of the later rooms are told already ("room_3").
class DialogueEventData {
 public:
  static DialogueEventData& Instance();
  void Init();
  std::vector<DialogueEventDataRow> AllRows() const;
  // None when there is no such dialogue.
  const DialogueEventDataRow* Find(int id) const;

  std::vector<DialogueEventDataRow> Rows;
  std::vector<DialogueEventDataRow> ExtensionRows;
  std::map<std::string, bool> AvailableDialogueRoom;
  // A downloaded room opens once it has its story.
  bool IsTold(int room) const;
};
