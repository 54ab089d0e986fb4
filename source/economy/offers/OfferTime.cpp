/*
 * Writes the remaining time into a label once a second, then calls back.
 */
#include "economy/offers/OfferTime.h"

#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "shell/language/RightToLeft.h"

Routine<> OfferTime::CountDown(Ref<Text> text, std::string words, std::function<double()> timeLeft, Callback<> onOver) {
  // The time is asked anew each round; with none left at the start, onOver comes at once.
  for (double left = timeLeft(); left > 0; left = timeLeft()) {
    const std::string time = CooldownManager::GetCooldownTextFromTimeLeft(left);
    text->SetText(words.empty() ? time : Utilities::InReadingOrder({words, " ", time}));
    Utilities::CheckArabicMultiline(text);
    co_await RealSeconds(1);
  }
  onOver();
}
