/*
 * Shows a word of praise with its sound: Play finds it by name among the running rule's bonuses,
 * and Say sets the text and starts the animation.
 */
#include "session/view/Feedback.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "session/rules/LevelRule.h"
#include "shell/AudioAssistant.h"
#include "shell/language/LocalizationAssistant.h"

template struct Registered<Feedback>;

void Feedback::Describe(Fields& f) { f("animation", animation)("text", text); }

void Feedback::Play(std::string_view name) {
  if (!main || !SessionInfo::current || main->animation->IsPlaying()) return;
  for (const ScoreBonus& bonus : SessionInfo::current->rule->scoreBonus) {
    if (bonus.name != name) continue;
    AudioAssistant::Shot(bonus.clip);
    return Say(LocalizationAssistant::main ? LocalizationAssistant::main->Item(bonus.text) : bonus.text);
  }
}

// Doesn't ask whether words are still on show, so a direct call replaces them.
void Feedback::Say(std::string_view words) {
  if (!main) return;
  main->text->SetText(words);
  main->animation->Play("Praise");
}
