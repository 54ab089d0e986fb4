/*
 * Runs a game of cards: a tap on a card draws a prize, an ad allows one more tap, and the claim
 * hands out all prizes at once. clickCount is the gate between the steps: while it is above zero
 * cards can be turned, and at zero the buttons for ad and claim take over. A granted ad raises it
 * again and hides the buttons. After the claim the cards left over are turned for show and the
 * window closes itself.
 */
#include "events/daily/WDailyBonus.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<WDailyBonus>;

void WDailyBonus::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("cardItems", cardItems)("infoText", infoText)("adsButton", adsButton)("claimButton", claimButton);
}

void WDailyBonus::OnFirstFrame() {
  cards.emplace();
  // The claim stores this moment rather than its own, so a window left open past midnight uses up
  // the day on which it was dealt.
  dealt = outside->now();
  for (std::size_t i = 0; i < cardItems.size(); ++i)
    cardItems[i]->Get<Button>()->clicked.Add(this, [this, i] { OnCardClick(i); });
  HideButtons();
  WrapperClass::LogEvent("Show DailyLogin Window");
}

// At the first time somebody explains the cards.
void WDailyBonus::OnWindowOpen() {
  DialogueManager& dialogues = Dialogues();
  // While the explanation hasn't been shown, the window only asks for it and leaves out the
  // shaking.
  if (!dialogues.IsDialogueShown(DialogueID::DailyLogin_Tutorial))
    return dialogues.ShowDialogueIfMetRequirement(DialogueID::DailyLogin_Tutorial);
  PunchRotation(infoText->object, 5, 0.8f, 5);
  ShakeAllCards();
}

void WDailyBonus::ShakeAllCards() {
  // Each card starts 0.3 seconds after the one before it, at 0, 0.3 and 0.6 seconds for three
  // cards, so the shake runs along the row.
  for (std::size_t i = 0; i < cardItems.size(); ++i)
    PunchRotation(cardItems[i]->Find("Card"), 5, 0.8f, 5).Delay(0.3f * static_cast<float>(i));
}

// --- A card

void WDailyBonus::OnCardClick(std::size_t index) {
  // Ignores a tap when no turn is left, and a tap on a card that is already open, which would
  // otherwise use up a turn and draw a second prize for it.
  if (clickCount <= 0 || std::ranges::count(revealedCardIdx, index)) return;
  --clickCount;
  revealedCardIdx.push_back(index);
  itemGotString.push_back(cards->Draw());
  ShowCard(*cardItems[index], itemGotString.back());
  cardItems[index]->Find("Glow")->SetActive(true);
  constexpr const char* cardNames[] = {"First", "Second", "Third"};
  // The number of films watched so far names the card: 0 is the first, 1 the second, 2 the third.
  WrapperClass::LogEvent(std::string("Click DailyLogin ") + cardNames[totalAdsWatched] + "Card");
  ShowButtons();
}

void WDailyBonus::ShowCard(SceneObject& card, const std::string& prize) {
  // A prize text has to hold at least one reward, as at(0) throws on an empty list. Only the first
  // reward of it is shown, and ClaimPrizes likewise gives only the first.
  const RegularData reward = Utilities::ParseRegular(prize).at(0);
  auto* icon = card.FindBelow("Icon")->Get<Image>();
  icon->sprite = Core::Instance()->IconSprite(reward.texture);
  // A single item shows no number, so its icon moves to the height where it would stand alone.
  if (reward.amount == 1) icon->object->Rect()->anchoredPosition.y = 0;
  auto* amount = card.FindBelow("Amount Text")->Get<Text>();
  amount->SetText(reward.amountString);
  amount->object->SetActive(reward.amount > 1);
  AudioManager::PlayEffect("card_open");
  card.Get<ClipPlayer>()->Play("CardTurns");
}

// --- Buttons

bool WDailyBonus::CanWatchAd() const {
  // The first film is open to everybody, the second only to players who don't count as spenders.
  // After two there is no more, which makes three cards at most for the one group and two for the
  // other.
  return totalAdsWatched == 0 || (totalAdsWatched == 1 && !Core::Instance()->IsSpenderBaseOnStatus());
}

void WDailyBonus::ShowButtons() {
  infoText->object->SetActive(false);
  adsButton->SetActive(CanWatchAd());
  claimButton->SetActive(true);
  // Both buttons grow from nothing, even if the one for the ad was just switched off; its scale
  // does no harm while it is hidden.
  for (SceneObject* button : {adsButton.Get(), claimButton.Get()}) {
    button->SetLocalScale(0);
    TweenScale(button, 1, 0.5f).Ease(Ease::OutBounce);
  }
}

void WDailyBonus::HideButtons() {
  // The hint comes back when a film has bought another turn, but not after the claim, when there
  // is nothing left to turn.
  infoText->object->SetActive(!prizeClaimed);
  adsButton->SetActive(false);
  claimButton->SetActive(false);
}

void WDailyBonus::OnButtonClick(std::string_view name) {
  // A claim needs every turn to be used up, and works once.
  if (name == "claim" && clickCount <= 0 && !prizeClaimed) ClaimPrizes();
  // A film is refused while a turn is still open, so turns have to be used before the next one is
  // earned.
  if (name != "ads" || !CanWatchAd() || clickCount > 0) return;
  // The callback is set before the ad starts. The new turn comes from AdsGranted, not from the tap
  // on the button.
  WrapperClass::SetOnRewardGranted({this, &WDailyBonus::AdsGranted});
  WrapperClass::ShowAd(AdsID::Neutral, AdsTarget::DailyBonus);
  WrapperClass::LogEvent("Watch DailyLogin Ads");
}

void WDailyBonus::AdsGranted() {
  ++clickCount;
  ++totalAdsWatched;
  HideButtons();
  WrapperClass::LogEvent("Complete DailyLogin Video");
}

// --- The end

// All prizes are saved together with the day.
void WDailyBonus::ClaimPrizes() {
  // Set before anything is given: it turns away a second claim, and keeps HideButtons below from
  // showing the hint again.
  prizeClaimed = true;
  AudioManager::PlayEffect("win_prize");
  std::vector<RegularData> won;
  for (const std::string& prize : itemGotString) won.push_back(Utilities::ParseRegular(prize).at(0));
  DateTime& lastClaim = SaveManager::privateData().lastDailyBonusShowed;
  {
    const SaveManager::Together together;
    Utilities::AddRegular(won, true, infoText->object->Position(),
                          totalAdsWatched == 0 ? Utilities::RewardTags{"daily_bonus_reward"}
                                               : Utilities::RewardTags{"daily_bonus_ads_reward", {1, 2}});
    lastClaim = dealt;  // those of a new day come, too
    SaveManager::SaveGame();
  }
  WrapperClass::LogEvent("Claim DailyLogin");
  // The last argument lists the prizes from the second on, those that films paid for. With three
  // prizes it holds two, with one it is empty. There is always a first one, as clickCount starts
  // at 1 and falls only when a card is drawn.
  LoyaltyFunctions::TrackBonus("daily_bonus", won, {won.begin() + 1, won.end()});
  HideButtons();
  StartRoutine(RevealAllCardAndClose());
}

// The others show what they held, and stand back behind those that were won.
Routine<> WDailyBonus::RevealAllCardAndClose() {
  for (std::size_t i = 0; i < cardItems.size(); ++i) {
    // Cards that were won are open already and keep their colours.
    if (std::ranges::count(revealedCardIdx, i)) continue;
    ShowCard(*cardItems[i], cards->DrawLost());
    const Color inShade = Color::Parse("#B9A9C6", {});
    for (Image* image : cardItems[i]->GetAllBelow<Image>(true)) image->color = inShade;
    // One card is turned per frame, which spreads the work over several frames.
    co_await NextFrame();
  }
  co_await Seconds(3);
  CloseWindow();
}
