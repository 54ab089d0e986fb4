#include "session/levelend/EarnedCoins.h"

#include <algorithm>

#include "economy/currencies/CoinsManager.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Utilities.h"
#include "session/SessionInfo.h"
#include "shell/AudioAssistant.h"
#include "shell/Core.h"

static const Registered<EarnedCoins> registered;

void EarnedCoins::Describe(Fields& f) { f("from", from)("coin", coin)("text", text); }

void EarnedCoins::OnFirstFrame() {
  const int earned = SessionInfo::current ? SessionInfo::current->bonusCoins : 0;
  const double balance = Core::Instance()->coinsManager->GetValue();
  text->SetText(Utilities::AddCommas(balance - earned));
  StartRoutine(Fly(balance - earned, earned));
}

Routine<> EarnedCoins::Fly(double balance, int earned) {
  constexpr int most = 7;
  constexpr float timeOfStars = 1.3f, pause = 0.07f;
  co_await Seconds(timeOfStars);
  const int coins = std::min(most, earned);
  for (int i = 1; i <= coins; ++i) {
    Send(balance + earned * i / coins);
    co_await Seconds(pause);
  }
}

void EarnedCoins::Send(double balanceThen) {
  SceneObject* flying = coin->Copy(coin->Parent());
  flying->SetActive(true);
  flying->SetPosition(from->Position());
  constexpr float seconds = 0.55f;
  TweenWorldPosition(flying, object->Position(), seconds).Ease(Ease::InQuad).OnDone(this, [this, flying, balanceThen] {
    flying->Destroy();
    text->SetText(Utilities::AddCommas(balanceThen));
    AudioAssistant::Shot("prize_tween");
    object->Get<ClipPlayer>()->Play("Welcome");
  });
}
