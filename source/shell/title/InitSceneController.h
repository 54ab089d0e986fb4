#pragma once

#include <optional>
#include <string>

#include "engine/Component.h"
#include "engine/Reply.h"

class Slider;
class Text;

// Leads the first scene: asks a newcomer to agree to the use of data, starts the core behind a picture,
// hears from the cloud what is new and goes on to the title. Without a cloud that takes a moment.
// What has to do with the cloud stands in InitSceneCloud.cpp.
class InitSceneController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<Slider> bar;
  Ref<Text> loadingText;
  Ref<Text> commitIdText;

 private:
  void LoadGDPR();
  void DataConsentAccepted();
  void StartScene();
  Routine<> LoadNextScene();
  // As the player left them.
  void SwitchSounds();
  // For a language whose letters can't be drawn yet.
  Routine<> OfferFonts(std::string language);

  // --- From the cloud
  Routine<> AskCloud();
  static void CopyVariants();
  Routine<> AskToSignInAgain();
  void BeginContent();
  Routine<> AwaitContent();
  void OnContentCame(int packages, int count);
  std::optional<Reply<bool>> content;  // whether all of it came

  // The start has five steps: the core, the cloud, its content, fonts, and the title itself.
  void FinishStep();
  void ShowProgress(float part);
  int stepsDone = 0;
};
