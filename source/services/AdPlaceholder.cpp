#include "services/AdPlaceholder.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/Setup.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/Core.h"

static const Registered<AdPlaceholder> registered;

AdPlaceholder* AdPlaceholder::Open(bool paysReward) {
  const Core* core = Core::Instance();
  if (!core || !core->topLayerCanvasGO) return nullptr;
  auto* ad = Templates::Make("AllScene/Ad Placeholder", core->topLayerCanvasGO)->Get<AdPlaceholder>();
  ad->Begin(paysReward);
  return ad;
}

void AdPlaceholder::Describe(Fields& f) {
  f("countdown", countdown);
  f.Operation<&AdPlaceholder::Close>("Close", this);
}

// Only what lies on the ad takes taps, as on a phone, where an ad covers the whole game.
void AdPlaceholder::Begin(bool paysReward) {
  wasInputBlocked = Core::Instance()->BlockInput();
  Core::Instance()->SetBlockInput(true);
  StartRoutine(CountDown(paysReward));
}

Routine<> AdPlaceholder::CountDown(bool paysReward) {
  for (int left = Setup::Number("ads.seconds"); left > 0; --left) {
    ShowSeconds(left, paysReward);
    co_await RealSeconds(1);
  }
  ShowSeconds(0, paysReward);
  if (paysReward) std::exchange(watched, {})();
}

void AdPlaceholder::ShowSeconds(int left, bool paysReward) {
  const std::string text = left == 0    ? outside->translate("ad_ended", "Thank you! You can go on now.")
                           : paysReward ? outside->translate("ad_reward_in", "Your reward comes in (x)")
                                        : outside->translate("ad_ends_in", "The game goes on in (x)");
  countdown->SetText(Utilities::Replace(text, "(x)", std::to_string(left)));
}

void AdPlaceholder::OnFrame() {
  if (Input::ClaimEscape()) Close();
}

void AdPlaceholder::Close() {
  if (object->IsDoomed()) return;
  object->Destroy();
  std::exchange(closed, {})();
}

void AdPlaceholder::OnDestroy() {
  if (!*Core::isQuitting) Core::Instance()->SetBlockInput(wasInputBlocked);
}
