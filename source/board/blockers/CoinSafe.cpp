/*
 * Turns a safe from open to closed and back, with a sound and a door clip, and lets matches beside
 * it do damage only while it is open. The level gives the first state, and OnGameMovesChanged
 * flips it from then on.
 */
#include "board/blockers/CoinSafe.h"

#include "board/levels/SlotSettings.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "shell/AudioAssistant.h"

template struct Registered<CoinSafe>;
static const ReactionKind<CoinSafeReaction> coinSafeKind;

void CoinSafe::Describe(Fields& f) {
  OneHitBlocker::Describe(f);
  f("anim", anim);
}

void CoinSafe::Serialize(XmlElement element) const { element.Set("open", isOpen ? "true" : "false"); }
void CoinSafe::Deserialize(XmlElement element, SlotContent& setting) {
  // Any text other than "true" loads as closed.
  setting["open"].SetBool(element.Get<std::string>("open") == "true");
}

void CoinSafe::OnSetupByContentInfo(Slot*, SlotContent& info) { SetOpen(info["open"].Bool()); }

Routine<> CoinSafe::OnGameMovesChanged(int) {
  // Picks the sound from the state before the flip, so it has to come before SetOpen.
  AudioAssistant::Shot(isOpen ? "coinsafe_close" : "coinsafe_open");
  SetOpen(!isOpen);
  co_return;
}

void CoinSafe::SetOpen(bool open) {
  // The state changes even without a door to animate, since the rules depend on it.
  isOpen = open;
  if (anim) anim->Play(open ? "OpenCoinSafe" : "CloseCoinSafe");
}

bool CoinSafe::IsDamagedBy(ISlotContent& matched) const { return isOpen && DamagedBeside::IsDamagedBy(matched); }
