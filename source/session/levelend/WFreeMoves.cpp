/*
 * Offers a gift of moves, and boosters after repeated losses, for watching a film. GiftFor is the
 * one place that sets the gift: OnFirstFrame uses it to choose the pictures and AdsGranted to hand
 * it out, both from consecutiveFailCount. Watching leads through the ad callback to AdsGranted and
 * back into the level, while quitting leads to GivingUp::Confirm.
 */
#include "session/levelend/WFreeMoves.h"

#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "foundation/BalanceReport.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/SessionAssistant.h"
#include "session/boosters/FieldBoosters.h"
#include "session/levelend/AttemptReport.h"
#include "session/levelend/GivingUp.h"
#include "shell/windows/WindowController.h"

template struct Registered<WFreeMoves>;

void WFreeMoves::Describe(Fields& f) {
  f("plus2MovesBGRT", plus2MovesBGRT)("plus5MovesRT", plus5MovesRT)("plus1RT", plus1RT)("drillBGRT", drillBGRT);
  f("plus2RT", plus2RT)("batteryBGRT", batteryBGRT);
  f.Operation<&WFreeMoves::OnButtonClick>("OnButtonClick", this);
}

// By the attempts lost one after the other, before this one.
WFreeMoves::Gift WFreeMoves::GiftFor(int failures) {
  constexpr int ADS_BONUS_LEVEL_1_FAIL_COUNT = 2, ADS_BONUS_LEVEL_2_FAIL_COUNT = 4, ADS_BONUS_LEVEL_3_FAIL_COUNT = 7;
  constexpr int BONUS_MOVES_1 = 2, BONUS_MOVES_2 = 5;
  Gift gift{failures < ADS_BONUS_LEVEL_3_FAIL_COUNT ? BONUS_MOVES_1 : BONUS_MOVES_2, {}};
  if (failures >= ADS_BONUS_LEVEL_1_FAIL_COUNT) gift.boosters.emplace_back("1 drill");
  if (failures >= ADS_BONUS_LEVEL_2_FAIL_COUNT) gift.boosters.emplace_back("1 battery");
  return gift;
}

void WFreeMoves::OnFirstFrame() {
  const Gift gift = GiftFor(SaveManager::playerData().consecutiveFailCount);
  // These numbers repeat the move constants in GiftFor. If one is changed there alone, neither
  // picture shows.
  plus2MovesBGRT->SetActive(gift.moves == 2);
  plus5MovesRT->SetActive(gift.moves == 5);
  for (const Ref<SceneObject>& part : {plus1RT, drillBGRT}) part->SetActive(!gift.boosters.empty());
  // The battery is only ever added after the drill, so a second booster means both.
  for (const Ref<SceneObject>& part : {plus2RT, batteryBGRT}) part->SetActive(gift.boosters.size() > 1);
}

void WFreeMoves::OnButtonClick(std::string_view name) {
  if (name == "watch") {
    // Set before the ad is shown, so that the reward finds its receiver. It's tied to the session,
    // not to the window.
    WrapperClass::SetOnRewardGranted({SessionAssistant::main.Get(), [] { AdsGranted(); }});
    WrapperClass::ShowAd(AdsID::Helper, AdsTarget::LevelFailed);
  } else if (name == "quit") {
    // What follows opens at once: the level stays dark between the windows.
    object->Get<WindowController>()->CloseWindow();
    GivingUp::Confirm(true);
  }
}

void WFreeMoves::AdsGranted() {
  // All checks come before anything is given, so a missing part means no gift at all, never half
  // of one.
  const FieldAssistant* field = FieldAssistant::main;
  if (!field) return Log::Info("GG FieldAssistant.main is Null");
  if (!field->levelText) return Log::Info("GG FieldAssistant.main.levelText is Null");
  if (!SessionInfo::current) return Log::Info("GG SessionInfo.current is Null");
  AttemptReport::FilmWatched();
  LevelData& level = *LevelData::Instance();
  level.usedBoosterID.clear();
  ++SessionInfo::current->totalWatchAdsForMovesInThisLevel;
  const PlayerData& player = SaveManager::playerData();
  // Worked out again from the saved count, so that count must not change between showing the
  // window and granting.
  const Gift gift = GiftFor(player.consecutiveFailCount);
  SessionInfo::current->AddMoves(gift.moves);
  if (!gift.boosters.empty()) field->boosters->SummonBooster(gift.boosters, {});
  // The session goes on from here, so moves and boosters are handed over first.
  CloseThis();
  level.AddLevelSpendingData(LevelSpendingType::AddMoveAds, 1);
  // Reports count two for each film, also when it gave more.
  BalanceReport{.currency = "moves", .level = player.publicData.currentLevelPlayed, .earned = 2}.SendCollection(
      "ads_reward_Normal_level_failed");
}

void WFreeMoves::CloseThis() {
  // Looked up because the method has no window of its own to close; the session continues even if
  // none is found.
  if (const auto* window = World::Find<WFreeMoves>()) window->object->Get<WindowController>()->CloseWindow();
  SessionAssistant::main->Continue();
}
