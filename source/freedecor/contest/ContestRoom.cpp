#include "freedecor/contest/ContestRoom.h"

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SpriteRenderer.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/contest/VotingService.h"
#include "shell/PanelController.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WUpdateApp.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<ContestRoom>;

void ContestRoom::Describe(Fields& f) {
  f("title", title)("timeLeft", timeLeft)("requirements", requirements);
  f.Operation<&ContestRoom::OnButtonClick>("OnButtonClick", this);
}

void ContestRoom::OnButtonClick(std::string_view) { Windows().ShowWindow("Decor/WDesignContestHelp"); }

RunState<bool> ContestRoom::wasLeft;

bool ContestRoom::IsOver() {
  const VotingService& service = *VotingService::Instance();
  return service.IsInitialized() && !SaveManager::privateData().currentVotingId.empty() &&
         (!service.Own() || service.Own()->PhaseNow() == Phase::ENDED);
}

// Without a network nothing is known of contests: then all of it stays in the room, and the player is at the client's
// where they were before. A bare room in which nothing can be placed any more is no home either.
void ContestRoom::LeaveWhenOver() {
  PlayerData& player = SaveManager::playerData();
  const VotingSetting* contest = VotingService::Instance()->Own();
  const bool isOver = IsOver();
  if (isOver) FreeDecorData::StoreAllContestDecorItem();
  if (!player.privateData.isFreeDecorRoom || player.publicData.currentRoomFreeDecor < 1) return;
  const bool isHome = contest && !WUpdateApp::IsNewer(contest->androidVersion) &&
                      (contest->PhaseNow() == Phase::SUBMISSION || FreeDecorData::CountPlaced(1) > 0);
  if (!isOver && isHome && FreeDecorData::Instance()->decorBGSpriteDict.contains(contest->bgName)) return;
  player.publicData.currentRoomFreeDecor = 0;
  player.privateData.isFreeDecorRoom = false;
  SaveManager::SaveGame();
  *wasLeft = isOver;
}

void ContestRoom::Show(SceneObject& room) {
  const VotingSetting* contest = VotingService::Instance()->Own();
  if (!contest) return;
  object->SetActive(true);
  const auto tellName = [this] {
    if (const VotingSetting* shown = VotingService::Instance()->Own()) title->SetText(shown->ShownName());
  };
  tellName();
  LocalizationTable::Instance()->changed.Add(this, tellName);
  room.FindBelow("Own Walls")->SetActive(false);
  SceneObject* walls = room.Find("Contest Walls");
  walls->SetActive(true);
  walls->Get<SpriteRenderer>()->sprite = FreeDecorData::Instance()->decorBGSpriteDict[contest->bgName];
  FollowPhase();
  Repeat(this, 1, 1, [this] { FollowPhase(); }).RealTime();
}

// Designs are furnished as long as they are taken. What was moved until then stays so, and nobody buys more for them.
void ContestRoom::FollowPhase() {
  const VotingSetting* contest = VotingService::Instance()->Own();
  const bool isOpen = contest && contest->PhaseNow() == Phase::SUBMISSION;
  FreeDecorSceneController& editor = *object->GetAbove<DecorSceneController>()->freeDecorSceneController;
  if (!isOpen) editor.OnButtonClick("confirm_customize_decor");
  if (!isOpen && Windows().IsWindowCurrentlyActive("WFreeDecorShop")) Windows().CloseActiveWindow();
  editor.blockEditFreeDecor = !isOpen;
  requirements->SetActive(isOpen);
  timeLeft->SetActive(isOpen);
  if (isOpen) timeLeft->GetBelow<Text>()->SetText(contest->TimeLeft());
}

// It comes and goes with the home's panels. Of the buttons behind the wishes none looks out at their edges.
void ContestRoom::OnFrame() {
  auto* panel = object->Get<PanelController>();
  const DecorSceneController& home = *object->GetAbove<DecorSceneController>();
  const bool isWanted = home.topPanel->IsIn();
  if (!panel->IsTweening() && isWanted != panel->IsIn()) isWanted ? panel->TweenIn() : panel->TweenOut();
  const bool coversButtons = requirements->IsActive() && requirements->Find("Drawer")->Rect()->anchoredPosition.x == 0;
  home.leftPanel->object->Get<CanvasGroup>()->alpha = coversButtons ? 0 : 1;
}
