/*
 * Takes one booster from its template to its payment in a single routine. Run makes a live copy,
 * shows the banner, waits for the booster's Logic, charges unless it was canceled, and cleans up
 * so that the level can go on. Cancel arrives from outside during that wait and merely asks the
 * booster to stop; Run learns the outcome when Logic returns.
 */
#include "session/boosters/BoosterAssistant.h"

#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/boosters/ItemCounter.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/Utils.h"
#include "services/WrapperClass.h"
#include "session/boosters/BoosterUI.h"
#include "session/boosters/IMultipleUseBooster.h"
#include "session/rules/LevelRule.h"
#include "shell/UIAssistant.h"

template struct Registered<BoosterAssistant>;

Routine<> BoosterAssistant::Run(Ref<IBooster> booster) {
  const AmuletsManager& owned = Amulets();
  const int id = static_cast<int>(booster->itemID);
  if (owned.GetCurrentAmuletOwned(id) < 1) co_return;

  // Cleared before the booster exists, so that Cancel is open from its start until the flag is
  // raised.
  logicIsPlaying = false;
  currentLogic = Content::Emit(booster);
  Utils::Reset(currentLogic->object);
  const Ref<BoosterUI> banner = BoosterUI::main.Get();
  if (banner) banner->SetMessage(owned.GetUsageInfo(id));
  // Advances even if the booster is canceled later, while moveDate advances only in Charge.
  ++SessionInfo::current->rule->matchDate;
  if (banner) co_await banner->Show();

  co_await currentLogic->Logic();
  // Cleared for the booster, so its mode can't outlast its work while the banner is still leaving.
  boosterMode.reset();
  const auto* cancelable = currentLogic->As<IMultipleUseBooster>();
  // A booster without the multiple use interface has no way to be canceled, so it is charged
  // whenever its Logic ends.
  if (!cancelable || !cancelable->IsCanceled()) Charge(*currentLogic);
  if (banner) co_await banner->Hide();
  CleanUp();
}

void BoosterAssistant::Charge(const IBooster& booster) {
  ++SessionInfo::current->rule->moveDate;
  LevelData& level = *LevelData::Instance();
  const std::string reason = "booster_activation_" + std::string(EnumName(level.CurrentLevelType));
  Amulets().DecreaseCurrentAmuletOwned(static_cast<int>(booster.itemID), reason);
  ItemCounter::RefreshAll();
  const int played = SaveManager::publicData().currentLevelPlayed;
  WrapperClass::LogEvent("Use Boosters",
                         {{"Boosters", std::string(EnumName(booster.itemID))}, {"af_level", std::to_string(played)}});
  level.AddLevelSpendingData(LevelSpendingType::Booster, 1);
}

void BoosterAssistant::CleanUp() {
  // Killed at the very end, because Run and Charge read the live copy until then.
  currentLogic->Kill();
  SessionInfo::current->mBooster = nullptr;
  SessionInfo::current->boosterSelected = false;
  if (BoosterUI::main) BoosterUI::main->ResetCancelBtn();
  logicIsPlaying = false;
  if (UIAssistant::main) UIAssistant::main->ShowPage("Field");
}

void BoosterAssistant::Cancel() const {
  // Once the flag is up the booster can't be taken back. Before that, one of single use is still
  // left alone, as the cast gives null.
  if (logicIsPlaying || !currentLogic) return;
  if (auto* cancelable = currentLogic->As<IMultipleUseBooster>()) cancelable->Cancel();
}

std::vector<std::vector<std::string>> BoosterAssistant::RequriedLocalizationKeys() {
  std::vector<std::vector<std::string>> keys;
  // Asks the templates, so no booster has to be running.
  for (const IBooster* booster : Content::GetTemplateList<IBooster>())
    keys.push_back(booster->RequriedLocalizationKeys());
  return keys;
}
