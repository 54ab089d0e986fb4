/*
 * Decides whether an ad may run, starts it, and books the outcome in the player's data and the
 * reports. ShowAd notes the ad in shown, which the later steps read. A rewarded ad then mutes the
 * game and sets isWatchingAds until a mediation event calls GrantReward, DeclineReward or
 * ReportFailure, which all call EndAd; an interstitial is counted within the same call. Init has
 * to run before the first rewarded ad, since it connects those handlers.
 */
#include "services/WrapperClass.h"

#include <array>
#include <cmath>
#include <cstdint>
#include <limits>
#include <utility>

#include "backend/cloud/BackendManager.h"
#include "board/levels/LevelData.h"
#include "board/levels/LevelSpendingType.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "foundation/BalanceCheck.h"
#include "foundation/DataTexts.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/AdMediation.h"
#include "services/AudioAdFunctions.h"
#include "services/LoyaltyFunctions.h"
#include "services/ReportLog.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

RunState<bool> WrapperClass::disableAllAds;
// BeginAd sets it for rewarded ads; interstitials leave it alone.
RunState<bool> WrapperClass::isWatchingAds;

namespace {

enum class AdsType { MediationNetwork };

// Rewarded ads a day at each place, for players who never paid and for those who did.
struct DailyLimit {
  int others, spenders;
};
constexpr int unlimited = std::numeric_limits<int>::max();
// Indexed by the value of AdsTarget, so the rows must stand in the enum's order. For a target
// beyond the last row, at() throws.
constexpr std::array<DailyLimit, 13> limits{{
    {unlimited, unlimited},  // None
    {30, 10},                // SpinWheel
    {1, 0},                  // LoginBonus
    {20, 3},                 // LevelFailed
    {10, 3},                 // HammerBooster
    {unlimited, unlimited},  // StarBox
    {2, 1},                  // DailyBonus
    {5, 0},                  // LevelOfTheDay
    {10, 0},                 // WeeklyEvent
    {1, 1},                  // CalendarBonus
    {unlimited, unlimited},  // LevelCompleteBonus
    {unlimited, 0},          // BoosterAdsHelper
    {unlimited, unlimited},  // FreeDecorPromo
}};

constexpr double secondsBetweenInterstitials = 3 * 60;

// The ad that was shown last.
struct Shown {
  AdsID id{};
  AdsTarget target = AdsTarget::None;
  bool clicked = false;
};
RunState<Shown> shown;
RunState<Callback<>> onRewardGranted;
RunState<bool> subscribedToEvents;

// Returns a reference into the player's private data, so GrantReward's increment changes the count
// that is saved.
int& CountOf(AdsTarget target) {
  return SaveManager::privateData().limitAdsBonusCounter.at(static_cast<std::size_t>(target));
}

// The status is asked at each call, so the limit can drop during a day: a player who becomes a
// spender after 5 ads at LevelFailed goes from 20 to 3, and AdsAvailableCount gives 3 - 5 = -2.
int LimitOf(AdsTarget target) {
  const DailyLimit& limit = limits.at(static_cast<std::size_t>(target));
  return Core::Instance()->IsSpenderBaseOnStatus() ? limit.spenders : limit.others;
}

// --- Around a rewarded ad

// How loud the game was before the ad. A new run begins at full: the last one may have ended during an ad.
struct Volumes {
  float music = 1, sound = 1;
};
RunState<Volumes> volumesBefore;

void SetVolumes(const Volumes& volumes) {
  AudioManager::Instance()->SetBGMVolume(volumes.music);
  AudioManager::Instance()->SetSFXVolume(volumes.sound);
}

// The volumes are read before they are set to 0. A second call before EndAd would store 0 and
// leave the game mute afterwards; the isWatchingAds check in ShowAd prevents that.
void BeginAd() {
  *volumesBefore = {AudioManager::Instance()->MusicVolume(), AudioManager::Instance()->SoundVolume()};
  SetVolumes({0, 0});
  *WrapperClass::isWatchingAds = true;
}

// Whatever way an ad ended: the game sounds as before, and the next ad may come.
void EndAd() {
  SetVolumes(*volumesBefore);
  *WrapperClass::isWatchingAds = false;
}

void TellPlayer(const std::string& key, const std::string& fallback) {
  Windows().ShowInfo({.message = outside->translate(key, fallback)});
}

// --- Reports

void ReportImpression() {
  const std::string place = shown->target == AdsTarget::None ? "Interstitial" : std::string(EnumName(shown->target));
  LoyaltyFunctions::TrackAction("AD_IMPRESSION", {{"name", place},
                                                  {"clicked", shown->clicked ? "1" : "0"},
                                                  {"provider", std::string(EnumName(AdsType::MediationNetwork))}});
}

// The false keeps LogEvent from telling attribution, which gets the bare event name from the last
// line instead and so hears of the ad once.
void ReportWatched(const char* event, const char* type) {
  WrapperClass::LogEvent(
      event, {{"af_content_id", "ad"}, {"af_content_type", type}, {"af_revenue", "0.01"}, {"af_currency", "USD"}},
      false);
  ReportLog::Add("attribution", event);
}

void OnWeekendLevelCompleted(EventBusData::LevelCompleteData data) {
  WrapperClass::LogEvent("WeeklyEvent Level Complete", {{"af_level", std::to_string(data.af_level)},
                                                        {"fail_count", std::to_string(data.fail_count)},
                                                        {"level_set", std::to_string(data.level_set)},
                                                        {"move_left", std::to_string(data.move_left)}});
}

// Whole numbers reach the backend as such, all else in quotes.
std::string BackendValue(const std::string& value) {
  // The comparison with to_string lets through only the plain spelling of an int: "12" stays 12,
  // while "0.01", "007" and "3000000000" are quoted.
  std::int64_t number = 0;
  const bool isNumber =
      types::ReadNumber(value, number) && std::in_range<int>(number) && std::to_string(number) == value;
  return isNumber ? value : Json::Quote(value);
}

// "WeeklyEvent Level Complete" becomes "weeklyevent_level_complete".
std::string BackendName(std::string_view name) { return Utilities::Replace(Utilities::ToLower(name), " ", "_"); }

}  // namespace

void WrapperClass::Init() {
  Listen();
  EndAd();
  // Listen clears its events before it adds to them, so Init may run again. The bus subscription
  // isn't cleared, and this flag keeps a won level from being reported twice.
  if (*subscribedToEvents) return Log::Warning("[WrapperClass] It hears of won weekend levels already");
  EventBus::Instance().Subscribe<&OnWeekendLevelCompleted>(EventBusType::WEEKEND_LEVEL_COMPLETE);
  *subscribedToEvents = true;
}

void WrapperClass::SetConsent(bool value) { AdMediation::Instance()->SetConsent(value); }

void WrapperClass::LogEvent(std::string_view eventName, const std::map<std::string, std::string>& eventData,
                            bool passToAttribution) {
  // A flagged balance silences all receivers, just as testing does.
  if (Settings::IsForTesting() || BalanceCheck::IsFlagged()) return;
  ReportLog::Add("analytics", eventName, eventData);
  if (passToAttribution) ReportLog::Add("attribution", eventName, eventData);
  // The backend comes last because it alone has to be initialized; the services above are told
  // either way.
  if (!*BackendManager::IsInitialized) return;
  ReportLog::Data data;
  for (const auto& [key, value] : eventData) data[BackendName(key)] = BackendValue(value);
  ReportLog::Add("backend", BackendName(eventName), data);
}

bool WrapperClass::NoAdsStatus() {
  // A temporary time without ads runs out by itself once now reaches the end date, so nothing has
  // to reset it.
  return SaveManager::privateData().noAdsStatus || SaveManager::privateData().temporaryNoAdsEndDate > outside->now();
}

// --- The gate

int WrapperClass::AdsAvailableCount(AdsTarget target) { return LimitOf(target) - CountOf(target); }

bool WrapperClass::IsAdReady(AdsID id, AdsTarget target) {
  if (*disableAllAds) return false;
  // At a limit of 20 the 20th ad passes, with a count of 19, and the next is refused; a limit of 0
  // refuses the first. ShowAd doesn't look at this count, so callers ask here beforehand.
  if (target != AdsTarget::None && CountOf(target) >= LimitOf(target)) {
    Log::Debug("[WrapperClass] Ads passed limit!");
    return false;
  }
  const AdMediation& ads = *AdMediation::Instance();
  return id == AdsID::Interstitial ? ads.IsInterstitialAdReady() : ads.IsRewardedAdReady();
}

void WrapperClass::SetOnRewardGranted(Callback<> onGranted) { *onRewardGranted = std::move(onGranted); }

namespace {

bool MayShowInterstitial() {
  if (WrapperClass::NoAdsStatus()) return false;
  const PlayerData& player = SaveManager::playerData();
  const int firstLevel = Core::Instance()->organicPlayer ? WrapperClass::ADS_ORGANIC_STARTING_LEVEL
                                                         : WrapperClass::ADS_NONORGANIC_STARTING_LEVEL;
  // The absolute value matters when the clock was set back: with the last ad at 10000 and now at
  // 5000, the distance is 5000 and an ad may come. A signed difference would block ads until the
  // clock had caught up.
  return player.publicData.currentLevelPlayed >= firstLevel &&
         std::abs(outside->now() - player.lastShowInterstitial) >= secondsBetweenInterstitials;
}

void CountInterstitial() {
  PlayerData& player = SaveManager::playerData();
  ++player.privateData.adsViewed;
  const int total = ++player.privateData.totalAdsViewed;
  player.lastShowInterstitial = outside->now();
  ++*DecorSceneController::interstitialAdsShowedCount;
  LevelData::Instance()->AddLevelSpendingData(LevelSpendingType::InterstitialAds, 1);
  // Equality rather than "at least" sends each milestone as the total reaches it, and not again
  // with every later ad.
  if (total == 10 || total == 20 || total == 30) WrapperClass::LogEvent("ads_watched_" + std::to_string(total));
  ReportWatched("ad_interstitial_watched", "interstitial");
}

void ShowInterstitial() {
  AdMediation& ads = *AdMediation::Instance();
  // Readiness is read before the call, since showing may use up the loaded ad. Only a loaded one
  // is counted and restarts the three-minute wait.
  const bool isLoaded = ads.IsInterstitialAdReady();
  ads.ShowInterstitial();
  ReportImpression();
  if (isLoaded) CountInterstitial();
}

}  // namespace

void WrapperClass::ShowAd(AdsID id, AdsTarget target) {
  if (*disableAllAds || AudioAdFunctions::IsPlaying()) return;
  if (id == AdsID::Interstitial && !MayShowInterstitial()) return;
  if (*isWatchingAds) return Log::Debug("[WrapperClass] Is watching ads!");
  Log::Debug("[WrapperClass] Show Ad: " + std::string(EnumName(id)));
  *shown = {id, target};
  LogEvent("Show " + std::string(EnumName(AdsType::MediationNetwork)));
  if (id == AdsID::Interstitial) return ShowInterstitial();
  // This has to come before the mediation call. If the result arrived during that call, EndAd
  // would run first, and BeginAd would then leave the game mute and marked as watching.
  BeginAd();
  AdMediation::Instance()->ShowRewardedAd();
}

void WrapperClass::OfferAd(AdsTarget target, const std::string& title, const std::string& question, Component* asker,
                           Callback<> onGranted) {
  // Runs when the player says yes, after OfferAd has returned, hence the captured copies. Setting
  // the reward here and not earlier means that a refused offer replaces no other reward.
  const auto watch = [target, onGranted] {
    SetOnRewardGranted(onGranted);
    ShowAd(AdsID::Neutral, target);
  };
  Windows().ShowWindow("AllScene/WAdsConfirmation",
                       WConfirmationData{.title = title, .description = question, .confirmAction = {asker, watch}});
}

// --- The end of a rewarded ad

namespace {

// Nobody who has just watched an ad has to watch another one at once.
void GrantReward() {
  // The target comes from shown, as the mediation event carries no data. Ads without a place
  // aren't counted.
  if (shown->target != AdsTarget::None) ++CountOf(shown->target);
  SaveManager::playerData().lastShowInterstitial = outside->now();
  SaveManager::SaveGame();
  ReportWatched("ad_rewarded_video_complete", "reward_video");
  EndAd();
  ReportImpression();
  // The slot is emptied before the reward runs, so the same reward can't be given twice, and a
  // reward that sets the next one doesn't have it wiped. EndAd came earlier, so the reward may
  // also start another ad.
  std::exchange(*onRewardGranted, {})();
}

void DeclineReward() {
  Log::Debug("[WrapperClass] Reward declined");
  EndAd();
  TellPlayer("wait_ads_until_complete", "Watch the film to the end to get the reward.");
}

void ReportFailure() {
  WrapperClass::LogEvent("ad_rewarded_show_failed");
  EndAd();
  TellPlayer("dependency_failed_info", "Failed connecting to our server");
}

}  // namespace

void WrapperClass::Listen() {
  AdMediation* ads = AdMediation::Instance();
  // Without the clearing, a second Init would add GrantReward again, and one watched ad would
  // count twice against the daily limit.
  for (Event<>* end : {&ads->RewardedAdComplete, &ads->RewardedAdDeclined, &ads->RewardedAdFailed}) end->Clear();
  ads->RewardedAdComplete.Add(ads, &GrantReward);
  ads->RewardedAdDeclined.Add(ads, &DeclineReward);
  ads->RewardedAdFailed.Add(ads, &ReportFailure);
}
