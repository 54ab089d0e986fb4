// Which buttons the home shows, and what its counters say.

#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "economy/shop/ShopPromoCountdownController.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/daily/DailyReward.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/TooltipManager.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/LevelStar.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/tasks/TaskManager.h"

namespace {

int LevelsWon() { return SaveManager::playerData().publicData.currentLevelPlayed; }
bool IsUnlocked(int levelsWon) { return Settings::Get().cheatActivate || LevelsWon() >= levelsWon; }
bool HasMail() { return Settings::Get().targetPlatform != TargetPlatform::Amazon; }

// Buttons that come with time, by the name of their object and what a tap does.
struct SideButton {
  const char* object;
  const char* name;
  bool (*isWanted)();
};
constexpr SideButton sideButtons[]{
    {"Shop", "shop", [] { return true; }},
    {"Rooms", "changeroom", [] { return true; }},
    {"Comfort", "prestige", [] { return true; }},
    {"Bonus", "login bonus", [] { return IsUnlocked(5); }},
    {"Friends", "mail", HasMail},
    {"Ranking", "leaderboard", [] { return HasMail() && LevelsWon() >= 19; }},
};

}  // namespace

// The house is seen from outside until the player has entered the first room.
bool DecorSceneController::IsRoomOpen() const {
  if (!isRoomThere) return false;
  const DialogueManager& dialogues = *Core::Instance()->dialogueManager;
  constexpr int lineInside = 4;
  return DialogueEventData::Instance().Rows.empty() || dialogues.IsDialogueShown(DialogueID::Game_Opening) ||
         (dialogues.IsDialogueShowing(DialogueID::Game_Opening) && dialogues.currentDialogueCounter >= lineInside);
}

// A button whose window isn't there would open nothing.
void DecorSceneController::CheckUIRequirement() {
  for (const SideButton& button : sideButtons)
    object->FindBelow(button.object)->SetActive(Opens(button.name) && button.isWanted());
  SceneObject* ranking = object->FindBelow("Ranking");
  LevelsWon() < 29 ? Utilities::AddGrayScaleToAllChild(ranking) : Utilities::RemoveGrayScaleToAllChild(ranking);
  const bool wasOpen = decorShopManager->object->IsActive();
  decorController->object->SetActive(IsRoomOpen());
  decorShopManager->object->SetActive(IsRoomOpen());
  background->SetActive(!IsRoomOpen());
  if (!wasOpen && IsRoomOpen()) ShowFurnitureMarks(true);
  CheckTaskUI();
}

void DecorSceneController::UpdateView() {
  levelText->SetText(LevelData::Instance()->Title(BuildConfig::LevelType::Normal));
  ShowStarBox();
  if (LevelsWon() == 1) CheckPlayButtonArrow();
}

// Who lives here looks out of the button that leads to the others.
void DecorSceneController::ShowClient() {
  const ClientRoomData& rooms = ClientRoomData::Instance();
  const ClientRoomDataRow* room = ClientRoomData::Instance().Find(SaveManager::playerData().publicData.currentRoom);
  if (const Sprite* client = room ? rooms.ClientSprite(room->ClientSprite) : nullptr)
    selectRoomButton->FindBelow("Icon")->Get<Image>()->sprite = client;
}

// --- Buttons that tell something

namespace {

void Wobble(SceneObject& icon, bool isOn) {
  Tweens::Kill(&icon);
  icon.SetLocalRotation(0);
  if (isOn) PunchRotation(&icon, 5, 0.8f, 5).Loop(true);
}

// Green and restless when something can be had.
void ShowLabel(const SceneObject& button, const std::string& text, bool isReady) {
  auto* plate = button.FindBelow("Plate")->Get<Image>();
  plate->sprite = Core::Instance()->WindowSprite(isReady ? "green_bg" : "text_bg");
  plate->object->SetLocalScale(1);
  Tweens::Kill(plate->object);
  if (isReady) Utilities::TweenPunchScaleButton(plate->object);
  button.FindBelow("Label")->GetBelow<Text>()->SetText(text);
  Wobble(*button.FindBelow("Icon"), isReady);
}

}  // namespace

void DecorSceneController::ShowStarBox() {
  const LevelStar& stars = LevelStar::Instance();
  const int shown = stars.ShouldShowStarAnim() ? stars.PreviousAmount() : stars.BoxProgress();
  const bool isFull = shown >= stars.BoxTarget();
  ShowLabel(
      *starBoxIcon,
      isFull ? outside->translate("open", "Open") : std::to_string(shown) + "/" + std::to_string(stars.BoxTarget()),
      isFull);
}

void DecorSceneController::CheckTaskUI() {
  TaskManager& tasks = *Core::Instance()->taskManager;
  taskButton->SetActive(Opens("task") && tasks.Available());
  SceneObject &done = *taskButton->FindBelow("Done"), &reward = *taskButton->FindBelow("Badge");
  done.SetActive(tasks.anyTaskCompleted);
  reward.SetActive(tasks.AnyRewardCanClaim());
  Tweens::Kill(&reward);
  reward.SetLocalScale(1);
  if (reward.IsActive()) Utilities::TweenPunchScaleButton(&reward);
  Wobble(*taskButton->FindBelow("Icon"), done.IsActive() || reward.IsActive());
}

void DecorSceneController::CheckBonusUI() {
  const SceneObject& button = *object->FindBelow("Bonus");
  const bool isDue = DailyReward::AnyRewardToClaim();
  button.FindBelow("Badge")->SetActive(isDue);
  Wobble(*button.FindBelow("Icon"), isDue);
}

void DecorSceneController::UpdateLoyaltyButton() {
  SceneObject* button = object->FindBelow("Loyalty");
  button->SetActive(LoyaltyFunctions::LoyaltyEnabled());
  if (!button->IsActive()) return;
  LoyaltyFunctions::TrackLoyaltyImpression();
  constexpr int visitsBetweenHints = 5;
  if (SaveManager::playerData().privateData.hasShowedLoyaltyIntro && *decorSessionCount % visitsBetweenHints == 0)
    After(this, 1, [this] { ExplainAbove("Loyalty", "", "Tap here to claim prizes!"); });
}

void DecorSceneController::UpdateCooldownText() { shopPromoCountdownController->UpdateView(); }

// Red for levels that are harder than usual.
Routine<> DecorSceneController::TweenChangePlayButton() {
  co_await TweenScale(playButton, 0, 0.5f).Ease(Ease::InBack);
  auto* face = playButton->FindBelow("Face")->Get<Image>();
  face->sprite = Core::Instance()->WindowSprite("hard_button_on");
  playButton->Get<Button>()->pressedSprite = Core::Instance()->WindowSprite("hard_button_off");
  co_await TweenScale(playButton, 1, 0.5f).Ease(Ease::OutBack);
}

double DecorSceneController::CurrencyGetValue() const {
  const Core& core = *Core::Instance();
  return ClientRoomData::Instance().isSeasonalRoom() ? core.seasonalCurrencyManager->GetValue()
                                                     : core.coinsManager->GetValue();
}
