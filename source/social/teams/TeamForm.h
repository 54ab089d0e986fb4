#pragma once

#include "engine/Component.h"
#include "social/teams/TeamRecords.h"

class Button;
class Image;
class Text;
class TextInput;

// Where a team is founded, for coins, and where its leader changes it: the name then stays.
class TeamForm final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Image> badge;
  Ref<TextInput> teamName, description;
  Ref<Text> kind, level;
  Ref<Button> saveButton;
  Ref<SceneObject> price;  // of a new one
  bool isNew = true;

 private:
  void Begin();
  void ShowChoice();
  void ChooseBadge();
  void ChangeKind();
  void ChangeLevel(int by);
  void Lower() { ChangeLevel(-10); }
  void Raise() { ChangeLevel(10); }
  void Save();
  void OnAnswer(bool isSaved);

  TeamInfo team;
};
