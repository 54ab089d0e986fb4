#pragma once

#include "engine/Component.h"

class Slider;
class Text;

// Leads the first scene: asks a newcomer to agree to the use of data, starts the core behind a
// picture and goes on to the title.
class InitSceneController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Slider> bar;
  Ref<Text> loadingText;

 private:
  void ShowConsentDialog();
  void OnConsentGiven();
  void Continue();
  Routine<> LoadNextScene();
  // As the player left them.
  void SwitchSounds();
  void AskForFonts();
  void ShowProgress(float part);

  bool isAskingForFonts = false;
};
