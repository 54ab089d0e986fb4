// What comes up by itself when the player comes home: one thing after the other, each after the last one
// was closed. Every feature is asked in turn; most have nothing to show.

#include <algorithm>
#include <any>
#include <string>
#include <utility>

#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendManager.h"
#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/offers/IAPChest.h"
#include "economy/offers/MonthlyPassOffer.h"
#include "economy/offers/SpecialOfferManager.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Templates.h"
#include "events/AnnouncementManager.h"
#include "events/CalendarEventManager.h"
#include "events/FortuneWheel.h"
#include "events/LevelOfTheDay.h"
#include "events/MovesCollector.h"
#include "events/QuestManagerV2.h"
#include "events/SeasonalManager.h"
#include "events/WeeklyEvent.h"
#include "events/daily/DailyReward.h"
#include "events/daily/LoginBonus.h"
#include "events/daily/WBonus.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "services/LocalNotificationManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/ReviewsManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/Settings.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/LevelStar.h"
#include "vaza/prestige/PrestigeManager.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/tasks/TaskManager.h"

namespace {

using Home = DecorSceneController;

Core& Game() { return *Core::Instance(); }
PlayerData& Player() { return SaveManager::playerData(); }
PrivateData& Private() { return Player().privateData; }
int LevelsWon() { return Player().publicData.currentLevelPlayed; }

bool IsWindowOpen() { return Game().windowManager->CurrentActiveWindow() != nullptr; }
// The player is in the room, nobody speaks, no window is open, and neither an ad nor a reward that flies
// blocks all taps.
bool IsQuiet() {
  const Home& home = *Home::Find();
  return home.isRoomThere && !home.transformInProgress && !IsWindowOpen() && !Game().isLoadingScene &&
         !Game().BlockInput() && !Game().dialogueManager->IsShowing() && !FortuneWheel::Instance().IsShowingWindow();
}
Until ItIsQuiet() { return Until(&IsQuiet); }

// One that isn't there yet doesn't come up. Large ones first clear the screen.
enum class Over { Home, EmptyScreen };
bool Open(const std::string& window, std::any data = {}, Over over = Over::Home) {
  if (!Templates::Find("Windows/" + window)) return false;
  if (over == Over::EmptyScreen) Home::Find()->TweenOutAllUI();
  return Game().windowManager->ShowWindow(window, std::move(data));
}

// What came up in this run.
struct Shown {
  bool dailyBonus = false;  // in this visit
  bool specialOffer = false;
  bool removeAds = false;
  bool levelOfTheDay = false;
  bool movesCollector = false;
  std::vector<QuestManagerV2::QuestType> quests;
};
RunState<Shown> shown;

// In the calm plan, offers wait for later visits, and events come up when they are new.
bool IsCalm() { return Setup::Number("home.popups") == 1; }
bool IsVisit(int calm, int otherwise) { return *Home::decorSessionCount >= (IsCalm() ? calm : otherwise); }

// A feature that was unlocked since the last visit; it is new only once.
void NoLongerNew(bool& isNew) {
  isNew = false;
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData({&isNew});
}

// --- News of the player's own

void ShowAccountNotice() {
  int& notice = Player().needToShowLoginInfo;
  if (notice <= 0) return;
  const bool wasLinked = std::exchange(notice, 0) == 2;
  SaveManager::SaveGame();
  wasLinked ? Game().windowManager->ShowAlreadyLinkedSocialAccountWindow()
            : Game().windowManager->ShowLinkedSocialAccountWindow();
}

void ShowSeasonalRoom() {
  const int room = Player().publicData.currentRoom;
  const SeasonalManager& season = *Game().seasonalManager;
  const ClientRoomDataRow* row = ClientRoomData::Instance().Find(room);
  if (row && ClientRoomData::Instance().isSeasonalRoom() && season.isAnySeasonAvailable() &&
      Private().lastEnterSeasonDecorRoom != static_cast<int>(season.currentSeasonType) &&
      Utilities::CheckRequirements(room, row->Requirement))
    Open("Decor/WSeasonalInfo");
}

// --- Presents

void ShowDailyBonus() {
  constexpr int levelToUnlock = 28;
  shown->dailyBonus = outside->isServerTimeKnown() && Days::IsNewSince(Private().lastDailyBonusShowed) &&
                      (Settings::Get().cheatActivate || LevelsWon() >= levelToUnlock) &&
                      Open("Decor/WDailyBonus", {}, Over::EmptyScreen);
}

void ShowDailyReward() {
  if (DailyReward::AnyRewardToClaim()) Open("Decor/WBonus", WBonusData{.tabIdx = 1}, Over::EmptyScreen);
}

void ShowLoginBonus() {
  if (LoginBonus::IsDue()) Open("Decor/WBonus", {}, Over::EmptyScreen);
}

void ShowSocialPage() {
  if (shown->dailyBonus && !Private().hasLikedPage && *Home::decorSessionCount == 2) Open("AllScene/WJoinPage");
}

// --- Offers

void ShowBlackFriday() {
  const DateTime start(2021, 11, 26, 0, 0, 0);
  if (outside->now() >= start && outside->now() < start.AddDays(1)) Open("Decor/WBlackFridayOffer");
}

void ShowSpecialOffer() {
  if (shown->specialOffer || !IsVisit(3, 1)) return;
  SpecialOfferManager& offers = *Game().specialOfferManager;
  if (MonthlyPassOffer::Instance().IsActive())
    shown->specialOffer = Open("Decor/WMonthlyPassOffer", {}, Over::EmptyScreen);
  else if (offers.ShouldShow())
    shown->specialOffer = Open("Decor/WOfferIAP", offers.currentActiveOffer);
}

void ShowAdsRemoval() {
  constexpr int adsToBeTired = 3;
  if (!shown->removeAds && IsVisit(4, 1) && *Home::interstitialAdsShowedCount >= adsToBeTired &&
      !WrapperClass::NoAdsStatus())
    shown->removeAds = Open("Decor/WAdsRemoveOffer");
}

// --- The notification that the game was opened from

void FollowNotification() {
  constexpr int lifeFull = 6, spinWheel = 7;
  const int clicked = std::exchange(Game().localNotificationManager->clickedNotificationID, -1);
  if (clicked == spinWheel) FortuneWheel::Instance().ShowSpinWheel();
  if (clicked == lifeFull) Open("Decor/WMoreLives");
}

// --- Events

void ShowWeekend() {
  bool& isNew = Private().firstTimeUnlockWeeklyEvent;
  const bool isFirstVisit = !IsCalm() && *Home::decorSessionCount == 0;
  if ((isFirstVisit || isNew) && WeeklyEvent::Instance().ShouldShowWindow() &&
      Open("AllScene/WWeeklyEvent", {}, Over::EmptyScreen))
    NoLongerNew(isNew);
}

void ShowLevelOfTheDay() {
  bool& isNew = Private().firstTimeUnlockLOTD;
  const bool isSecondVisit = !IsCalm() && *Home::decorSessionCount == 1;
  if (shown->levelOfTheDay || !(isSecondVisit || isNew) || !outside->isServerTimeKnown()) return;
  if (!LevelOfTheDay::Instance().IsWaiting()) return;
  shown->levelOfTheDay = Open("Decor/WLevelOfTheDay", {}, Over::EmptyScreen);
  if (shown->levelOfTheDay) NoLongerNew(isNew);
}

void ShowMovesCollector() {
  if (!IsCalm() && !shown->movesCollector && outside->isServerTimeKnown() &&
      MovesCollector::Instance().CanPopUpWindow())
    shown->movesCollector = Open("Decor/WMovesCollector", false, Over::EmptyScreen);
}

void ShowQuest(QuestManagerV2::QuestType quest, bool& isNew, const char* window) {
  const bool wasShown = std::count(shown->quests.begin(), shown->quests.end(), quest) > 0;
  if (wasShown || (IsCalm() && !isNew) || !QuestManagerV2::Instance().IsActive(quest) || !Open(window)) return;
  shown->quests.push_back(quest);
  NoLongerNew(isNew);
}
void ShowMidweekQuest() {
  ShowQuest(QuestManagerV2::QuestType::DivevidUzaziruvu, Private().firstTimeUnlockDivevidUzaziruvu,
            "Decor/WDiveviduzaziruvu");
}
void ShowMondayQuest() {
  ShowQuest(QuestManagerV2::QuestType::VivuzuDedidu, Private().firstTimeUnlockVivuzuDedidu, "Decor/WVivuzuDedidu");
}

void ShowCalendar() {
  if (Game().calendarEventManager->ShouldShow()) Open("Decor/WCalendarEvent");
}

// --- Later, when others had their say

void ShowTreasureChest() {
  const IAPChest& chest = IAPChest::Instance();
  if (chest.ShouldPopupWindow && chest.HasActiveOffer() && IsVisit(3, 1)) Open("Decor/WIAPChest");
}

void ShowPrestige() {
  if (Game().prestigeManager->CanClaimReward()) Home::Find()->OnButtonClicked("prestige");
}

void AnnounceSeason() {
  SeasonalManager& season = *Game().seasonalManager;
  if (!season.shouldShowAnnouncement() || !Templates::Find("Windows/Decor/WSeasonalAnnouncement")) return;
  bool& canTellOfEnd = Private().canShowSeasonalEndedAnnouncement;
  canTellOfEnd = !season.hasShowAnnouncement && season.TimeLeft() > 0;
  season.hasShowAnnouncement |= canTellOfEnd;
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData({&canTellOfEnd});
  Open("Decor/WSeasonalAnnouncement");
}

void OfferMoreRooms() {
  constexpr int levelToOffer = 5;
  bool& wasOffered = AssetBundleManager::Instance()->checkAdditionalDataInInit;
  if (wasOffered || !*BackendManager::IsOnline || !*BackendManager::IsInitialized || LevelsWon() < levelToOffer) return;
  wasOffered = true;
  Open("Decor/WDownloadBundle", Callback<>([] { Game().LoadScene(SceneID::TitleScene, nullptr, {}, {}, {}, false); }));
}

// Every hundredth level brings one.
void ShowLuckyDeal() {
  const bool isChallenge = LevelData::Instance()->HasPassedNormalLeveling();
  const int level = isChallenge ? Private().currentChallengingLevel : LevelsWon();
  int& last = isChallenge ? Private().challengeLevelLuckyDeal1LastShow : Private().normalLevelLuckyDeal1LastShow;
  const ShopDataRow* deal = ShopData::Find("100_level_bundle");
  if (!deal || level <= 0 || level % 100 != 0 || last >= level || outside->now() <= Private().luckyDeal1EndDate) return;
  if (!Open("Decor/WLuckyDeal1", deal)) return;
  constexpr double challengeMinutes = 12 * 60;
  Private().luckyDeal1EndDate = outside->now().AddMinutes(isChallenge ? challengeMinutes : deal->Duration);
  last = level;
  SaveManager::SaveGame();
}

// For whoever finished a room. What it sells of free decoration isn't there yet.
void ShowRoomDeal() {
  const auto& rows = ShopData::Rows();
  const auto deal = std::find_if(rows.begin(), rows.end(), [](auto& row) { return row.Has("decor_room_bundle"); });
  if (!*Home::CAN_SHOW_WLUCKYDEAL2 || outside->now() <= Private().luckyDeal2EndDate || deal == rows.end()) return;
  for (const std::string& item : deal->Items)
    if (item.find("free_decor") != item.npos && !FreeDecorData::Instance()) return;
  if (!Open("Decor/WLuckyDeal2", &*deal)) return;
  Private().luckyDeal2EndDate = outside->now().AddMinutes(deal->Duration);
  SaveManager::SaveGame();
  *Home::CAN_SHOW_WLUCKYDEAL2 = false;
}

void ShowLoyaltyIntro() {
  if (Private().hasShowedLoyaltyIntro || !LoyaltyFunctions::LoyaltyEnabled() || !Open("Decor/WLoyaltyIntro")) return;
  Private().hasShowedLoyaltyIntro = true;
  SaveManager::SaveGame();
}

// --- The order

using PopUp = void (*)();
constexpr PopUp first[]{ShowSeasonalRoom, ShowBlackFriday,   ShowAccountNotice,  ShowDailyBonus,   ShowDailyReward,
                        ShowLoginBonus,   ShowSocialPage,    ShowSpecialOffer,   ShowAdsRemoval,   FollowNotification,
                        ShowWeekend,      ShowLevelOfTheDay, ShowMovesCollector, ShowMidweekQuest, ShowMondayQuest};
constexpr PopUp last[]{ShowTreasureChest, ShowPrestige, AnnounceSeason,  OfferMoreRooms,
                       ShowLuckyDeal,     ShowRoomDeal, ShowLoyaltyIntro};

}  // namespace

void DecorSceneController::RemovePopUpCor() { popUp.Stop(); }

Routine<> DecorSceneController::CheckForPopUp() {
  isCheckingPopUp = true;
  co_await ItIsQuiet();
  Game().coinsManager->LetArrive(playButton->Position());
  if (LevelStar::Instance().ShouldShowStarAnim()) co_await ShowEarnedStar();
  if (LevelData::Instance()->HasPassedNormalLeveling()) co_await TweenChangePlayButton();

  Game().dialogueManager->CheckForAvailableTutorial(false);
  CheckUIRequirement();
  co_await ItIsQuiet();

  for (const PopUp show : first) {
    show();
    co_await ItIsQuiet();
  }
  if (!alreadyShowWTask && Game().taskManager->ShouldShowWTask()) {
    OnButtonClicked("task");
    Game().taskManager->UpdateAutoPopupData();
    co_await ItIsQuiet();
  }
  ShowCalendar();
  co_await ItIsQuiet();
  while (!popUpActionList->empty()) {
    const Callback<> show = popUpActionList->front();
    popUpActionList->erase(popUpActionList->begin());
    show();
    co_await ItIsQuiet();
  }
  const std::vector<std::string> owed = Game().iapManager->Owed();
  for (std::size_t i = 0; i < owed.size(); ++i) {
    Game().iapManager->HandleFailedPurchase(owed[i], static_cast<int>(owed.size() - i));
    co_await ItIsQuiet();
  }
  co_await ShowAnnouncements();
  for (const PopUp show : last) {
    show();
    co_await ItIsQuiet();
  }
  Game().reviewsManager->PopUpReviewIfConditionMet();
  isCheckingPopUp = false;
}

// One that can't be fetched waits for the next visit.
Routine<> DecorSceneController::ShowAnnouncements() {
  AnnouncementManager& announcements = *Game().announcementManager;
  while (announcements.ShouldShowAnyAnnouncement()) {
    announcements.ShowCurrentAnnouncement();
    co_await While([&announcements] { return announcements.IsFetching(); });
    if (!IsWindowOpen()) co_return;
    co_await ItIsQuiet();
  }
}
