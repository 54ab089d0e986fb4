#include "session/view/Feedback.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "session/SessionInfo.h"
#include "shell/AudioAssistant.h"
#include "shell/language/LocalizationAssistant.h"

static const Registered<Feedback> registered;

void Feedback::Describe(Fields& f) { f("animation", animation)("text", text); }

void Feedback::Play(std::string_view name) {
  if (!main || !SessionInfo::current) return;
  for (const ScoreBonus& bonus : SessionInfo::current->rule->scoreBonus)
    if (bonus.name == name) {
      main->StartRoutine(main->Show(bonus));
      return;
    }
}

Routine<> Feedback::Show(ScoreBonus bonus) {
  if (animation->IsPlaying()) co_return;
  text->SetText(LocalizationAssistant::main ? LocalizationAssistant::main->Item(bonus.text) : bonus.text);
  AudioAssistant::Shot(bonus.clip);
  animation->Play("Praise");
  co_await While([this] { return animation->IsPlaying(); });
}
