#pragma once

#include <string_view>

#include "engine/Component.h"

class Text;

// Leads the title scene: greets the player and goes home at a tap.
class TitleSceneController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Text> playerNameText;
  Ref<Text> versionText;
  void OnButtonClicked(std::string_view name);

 private:
  void UpdateText();
  void NoteVersion();
  void GoHome();
};
