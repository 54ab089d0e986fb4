#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "events/daily/DailyCards.h"
#include "shell/windows/WindowBase.h"

class Button;
class Text;

// Once a day: a row of cards, of which one may be turned. A film buys another one, and a third for whoever
// spends nothing. The claim gives all that was won and ends the day's bonus.
class WDailyBonus final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  void OnCardClick(std::size_t index);
  void AdsGranted();

  std::vector<Ref<SceneObject>> cardItems;
  Ref<Text> infoText;
  Ref<SceneObject> adsButton;
  Ref<SceneObject> claimButton;

 private:
  void ShakeAllCards();
  void ShowCard(SceneObject& card, const std::string& prize);
  void ShowButtons();
  void HideButtons();
  bool CanWatchAd() const;
  void ClaimPrizes();
  Routine<> RevealAllCardAndClose();

  std::optional<DailyCards> cards;
  std::vector<std::string> itemGotString;  // by card, in the order of their turns
  std::vector<std::size_t> revealedCardIdx;
  int clickCount = 1;  // cards that may still be turned
  int totalAdsWatched = 0;
  DateTime dealt;
  bool prizeClaimed = false;
};
