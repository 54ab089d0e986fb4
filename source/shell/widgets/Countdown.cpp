/*
 * Writes the time left into a text once a second until none is left, then calls back. Show stops
 * the running routine before it starts another, so two never write to the same text in turns.
 */
#include "shell/widgets/Countdown.h"

#include "engine/Classes.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"

template struct Registered<Countdown>;

Countdown& Countdown::On(Text& text) { return *text.object->GetOrAdd<Countdown>(); }

void Countdown::Show(std::function<double()> secondsLeft, Callback<> onOver, std::string words) {
  running.Stop();
  running = StartRoutine(Run(std::move(secondsLeft), std::move(onOver), std::move(words)));
}

// The lambda reads the clock at each call, so the remaining time follows the clock itself.
void Countdown::ShowUntil(DateTime end, Callback<> onOver, std::string words) {
  Show([end] { return end - outside->now(); }, std::move(onOver), std::move(words));
}

Routine<> Countdown::Run(std::function<double()> secondsLeft, Callback<> onOver, std::string words) {
  auto* text = object->Get<Text>();
  // Asking anew each round keeps small delays from adding up. If the first answer is 0 or less,
  // the text isn't touched and onOver comes at once.
  for (double left = secondsLeft(); left > 0; left = secondsLeft()) {
    const std::string time = CooldownManager::GetCooldownTextFromTimeLeft(left);
    text->SetText(words.empty() ? time : Utilities::InReadingOrder({words, " ", time}));
    Utilities::CheckArabicMultiline(text);
    co_await RealSeconds(1);
  }
  onOver();
}
