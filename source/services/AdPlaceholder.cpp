/*
 * Shows a page that counts down in place of an ad. Without a reward it closes itself at the end;
 * with one it calls watched and stays until the player closes it. Closing calls closed, also when
 * it happens before the countdown is over.
 */
#include "services/AdPlaceholder.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/windows/SystemDialog.h"

template struct Registered<AdPlaceholder>;

AdPlaceholder* AdPlaceholder::Open(bool paysReward) {
  SceneObject* page = SystemDialog::Open("AllScene/Ad Placeholder");
  if (!page) return nullptr;
  auto* ad = page->Get<AdPlaceholder>();
  ad->StartRoutine(ad->CountDown(paysReward));
  return ad;
}

void AdPlaceholder::Describe(Fields& f) {
  f("countdown", countdown);
  f.Operation<&AdPlaceholder::Close>("Close", this);
}

void AdPlaceholder::OnCreate() { object->Get<SystemDialog>()->back.Add(this, &AdPlaceholder::Close); }

Routine<> AdPlaceholder::CountDown(bool paysReward) {
  for (int left = Setup::Number("ads.seconds"); left > 0; --left) {
    ShowSeconds(left, paysReward);
    co_await RealSeconds(1);
  }
  if (!paysReward) co_return Close();
  ShowSeconds(0, paysReward);
  // Emptied before it is called, so the reward can't be given twice.
  std::exchange(watched, {})();
}

void AdPlaceholder::ShowSeconds(int left, bool paysReward) {
  const std::string text = left == 0    ? outside->translate("ad_ended", "Thank you! You can go on now.")
                           : paysReward ? outside->translate("ad_reward_in", "Your reward comes in (x)")
                                        : outside->translate("ad_ends_in", "The game goes on in (x)");
  countdown->SetText(Utilities::Replace(text, "(x)", std::to_string(left)));
}

void AdPlaceholder::Close() {
  // The button, the way back and the countdown all lead here; only the first to come destroys the
  // page and calls closed.
  if (object->IsDoomed()) return;
  object->Destroy();
  std::exchange(closed, {})();
}
