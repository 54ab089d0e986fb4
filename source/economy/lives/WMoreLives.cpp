/*
 * The window offered when lives run out: it shows the lives, the wait for the next one and a
 * button that refills them for gems. Show redraws the whole window from LifeManager and the gem
 * balance on each event it listens to, so nothing shown is kept here. A refill pays first, then
 * adds the lives and closes the window.
 */
#include "economy/lives/WMoreLives.h"

#include <algorithm>

#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PriceButton.h"
#include "economy/lives/LifeManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WMoreLives>;

static constexpr const char* friendsWindow = "Decor/WAskLives";

void WMoreLives::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("lifeIcon", lifeIcon)("livesText", livesText)("unlimitedText", unlimitedText)("descText", descText);
  f("refillButton", refillButton)("hearts", hearts);
}

void WMoreLives::OnFirstFrame() {
  LifeManager& lives = LifeManager::Instance();
  const auto show = [this](int, int) { Show(); };
  lives.LivesAdded.Add(this, show);
  lives.LivesReduced.Add(this, show);
  lives.TimeUpdated.Add(this, [this](double) { Show(); });
  // The colour of the refill button depends on the gems, which can change while the window is
  // open.
  Gems().OnValueUpdated.Add(this, &WMoreLives::Show);
  // A button that leads nowhere isn't shown.
  object->FindBelow("Request")->SetActive(Templates::Find(std::string("Windows/") + friendsWindow));
  Show();
}

void WMoreLives::Show() {
  const LifeManager& lives = LifeManager::Instance();
  const bool isEndless = lives.IsInfiniteLife();
  const auto until = [](const char* key, const char* fallback, double seconds) {
    return Utilities::InReadingOrder(
        {outside->translate(key, fallback), " ", CooldownManager::GetCooldownTextFromTimeLeft(seconds)});
  };
  lifeIcon->sprite = Core::Instance()->IconSprite(isEndless ? "infinite_life" : "heart");
  livesText->object->SetActive(!isEndless);
  livesText->SetText(std::to_string(lives.CurrentLives()));
  unlimitedText->object->SetActive(isEndless);
  if (isEndless)
    SetText(*unlimitedText, until("unlimited_lives_end", "Endless hearts for", lives.GetInfiniteLiveTimeLeft()));
  // Endless lives count as full here; their remaining time stands in unlimitedText.
  SetText(*descText, isEndless || lives.IsFull() ? outside->translate("full_live_notif", "All your hearts are back!")
                                                 : until("next_life_in", "Next heart in", lives.GetNextLiveTimeLeft()));
  ShowHearts();

  // There is nothing to sell while lives are endless or full.
  refillButton->object->SetActive(!isEndless && !lives.IsFull());
  SetText(*refillButton->object->GetBelow<Text>(),
          Utilities::InReadingOrder(
              {outside->translate("refill", "Refill"), " ", Utilities::GetIcon("gem"), std::to_string(REFILL_COST)}));
  PriceButton::SetAffordable(*refillButton, Gems().HasAmount(REFILL_COST));
}

void WMoreLives::ShowHearts() {
  const LifeManager& lives = LifeManager::Instance();
  hearts->SetActive(!lives.IsInfiniteLife());
  // The share of the cooldown that has passed: 20 of 30 minutes left gives about 0.33. With full
  // lives the time is -1 and the result is not used.
  const double waited = 1 - lives.GetNextLiveTimeLeft() / LifeManager::LifeCooldown;
  double shown = lives.CurrentLives() + (lives.IsFull() ? 0 : waited);
  for (const SceneObject* place : hearts->Children()) {
    // Each heart takes up to one unit of what is left to show. With 3 lives and a third of the
    // wait over, shown starts at 3.33 and the hearts get 1, 1, 1, 0.33 and 0.
    place->FindBelow("Heart")->Get<Image>()->color.a = static_cast<float>(std::clamp(shown, 0., 1.));
    --shown;
  }
}

void WMoreLives::OnButtonClick(std::string_view name) {
  if (name == "request") Windows().ShowWindow(friendsWindow);
  if (name == "refill") Refill();
}

void WMoreLives::Refill() {
  const SaveManager::Together together;
  // When the gems can't be taken, no lives are given and the window stays open.
  if (!Gems().TrySubtract(REFILL_COST, GemSpending::RefillLives, true, "refill_lives")) return;
  // Asking for the maximum fills up from any count, as LifeManager cuts the surplus: 2 and 5 more
  // makes 5.
  LifeManager::Instance().AddLives(LifeManager::MaxLives);
  CloseWindow();
  WrapperClass::LogEvent("buy_lives");
}
