/*
 * Asks whether the player will answer a question, then offers four options and logs the one that
 * is sent. Choose keeps chosen, the checks and the submit button in step. When the window closes,
 * OnWindowClosed presses play on the title, if there is one.
 */
#include "services/opinions/WSurveyFB.h"

#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "services/WrapperClass.h"
#include "shell/title/TitleSceneController.h"

template struct Registered<WSurveyFB>;

void WSurveyFB::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("ask", ask)("options", options)("checks", checks)("submitButton", submitButton);
}

void WSurveyFB::OnFirstFrame() {
  WrapperClass::LogEvent("Show FB Survey", {}, true);
  options->SetActive(false);
  // With -1 no check matches and submit is off, so an answer has to be picked first.
  Choose(-1);
}

void WSurveyFB::OnButtonClick(std::string_view name) {
  constexpr float TWEEN_DURATION = 0.5f;
  if (name == "yes") {
    WrapperClass::LogEvent("FB Survey Yes", {}, true);
    // The buttons under ask must not react again during the half second of the fade.
    ask->Get<CanvasGroup>()->interactable = false;
    TweenAlpha(ask, 0, TWEEN_DURATION).OnDone(this, [this] {
      ask->SetActive(false);
      options->SetActive(true);
      options->Get<CanvasGroup>()->alpha = 0;
      TweenAlpha(options, 1, TWEEN_DURATION);
    });
  } else if (name == "no") {
    WrapperClass::LogEvent("FB Survey No", {}, true);
    CloseWindow();
  } else if (name == "submit" && chosen >= 0) {
    // Options count from 0 in the code and from 1 in the event: button "3" is logged as Survey
    // Option 4.
    WrapperClass::LogEvent("Survey Option " + std::to_string(chosen + 1), {}, true);
    WrapperClass::LogEvent("Complete FB Survey", {}, true);
    CloseWindow();
  } else if (name.size() == 1 && name[0] >= '0' && name[0] <= '3') {
    Choose(name[0] - '0');
  }
}

void WSurveyFB::Choose(int option) {
  chosen = option;
  for (int i = 0; i < static_cast<int>(checks.size()); ++i) checks[static_cast<std::size_t>(i)]->SetActive(i == option);
  submitButton->Get<Button>()->SetInteractable(option >= 0);
}

void WSurveyFB::OnWindowClosed() {
  if (TitleSceneController* title = World::Find<TitleSceneController>()) title->OnButtonClicked("play");
}
