// How the core leads from one scene to another.

#include <algorithm>

#include "engine/Breakdown.h"
#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/SoundClip.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/VotingService.h"
#include "session/SessionAssistant.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TooltipManager.h"
#include "shell/title/LoadingController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/prestige/PrestigeManager.h"

namespace {

// Spares what the two global lists name. The two ids are then killed by name.
void KillTweensOfScene() {
  std::vector<const Object*> targets(Core::globalTweenTargets->begin(), Core::globalTweenTargets->end());
  Tweens::KillAllBut(*Core::globalTweens, targets);
  for (const char* id : {"votingButton", "submitdecor"}) Tweens::Kill(id);
}

// The room of a design contest may have its own, named like the room's package.
const SoundClip* ContestMusic() {
  // Null means that there is no music of its own: outside a contest room, without a contest, or
  // when no clip has that name. PlaySceneMusic then takes the menu's.
  const PlayerData& player = SaveManager::playerData();
  if (!player.privateData.isFreeDecorRoom || player.publicData.currentRoomFreeDecor < 1) return nullptr;
  const VotingSetting* contest = VotingService::Instance()->Own();
  return contest ? SoundClip::Find(contest->bgName) : nullptr;
}

void PlaySceneMusic(int scene) {
  if (scene == SceneID::InitScene) return;
  AudioManager* audio = AudioManager::Instance();
  const SoundClip* own = scene == SceneID::DecorScene ? ContestMusic() : nullptr;
  audio->GoOverTo(own ? own : audio->LoadClip(SceneID::IsLevel(scene) ? "Sounds/BGM_Game" : "Sounds/BGM_Menu"), 0.6f);
}

}  // namespace

void Core::OnCreate() { Scenes::loaded.Add(this, &Core::OnSceneLoaded); }

// A request during another load is dropped, not queued, and its callbacks never run. The flag is
// set here and not in the routine, so that a second call in the same frame is refused too.
void Core::LoadScene(int scene, SceneChange change) {
  if (isLoadingScene) return;
  isLoadingScene = true;
  KillTweensOfScene();
  if (windowManager) windowManager->CloseAllWindow();
  if (tooltipManager) tooltipManager->HideTooltipImmediately();
  if (prestigeManager) prestigeManager->InitReward();
  StartRoutine(AsynchronousLoad(scene, std::move(change)));
}

// The change is taken by value because the routine goes on long after LoadScene has returned; a
// reference would point to nothing after the first wait.
Routine<> Core::AsynchronousLoad(int scene, SceneChange change) {
  const auto showLoadingScreen = [this] {
    loadingScreen->SetActive(true);
    loadingController->playAnimIn();
  };
  // Whoever holds the change back has something to show meanwhile.
  const bool showsFirst = change.canProceed != nullptr;
  if (change.withLoadingScreen && !showsFirst) {
    showLoadingScreen();
    co_await NextFrame();
  }
  // Cleared before the load begins, or the success of the last load would pass for that of this
  // one.
  hasNewScene = false;
  Scenes::Prepare(scene);
  while (Scenes::IsLoading()) {
    // Loading ends at 0.9 until the switch is allowed, so that counts as full: 0.45 is told as 0.5
    // and 0.9 as 1.
    change.onProgress(std::clamp(Scenes::Progress() / 0.9f, 0.f, 1.f));
    if (Scenes::Progress() == 0.9f) {
      // Asked again in each frame, with the progress held at 1, until the caller lets the change
      // go on.
      while (showsFirst && !change.canProceed()) {
        change.onProgress(1);
        co_await NextFrame();
      }
      if (change.withLoadingScreen && showsFirst) showLoadingScreen();
      co_await NextFrame();
      // The old scene stays until the loading screen has finished coming in, so that the switch
      // happens behind it.
      co_await While([this] { return loadingController->IsAnimating(); });
      Scenes::AllowSwitch();
    }
    co_await NextFrame();
  }
  if (!hasNewScene && scene == SceneID::TitleScene)
    Breakdown::Tell("the title's scene is damaged, the log says where.");
  if (hasNewScene) {
    // A level's music waits until its board has been created.
    if (SceneID::IsLevel(scene)) co_await Until([] { return *SessionAssistant::fieldCreated; });
    PlaySceneMusic(scene);
    // Its pictures come while something covers it. Frames with a fixed step have waited for them.
    if (!Clock::IsSimulated()) {
      co_await NextFrame();
      co_await While(&Renderer::IsLoading);
    }
  }
  // This also runs when no new scene came, so that the loading screen doesn't stay over the old
  // one.
  if (change.withLoadingScreen) {
    loadingController->playAnimOut();
    co_await NextFrame();
  }
  if (hasNewScene) {
    // Keeps the flag as it is, but fetches the main camera if there is none and tells Input the
    // value again.
    SetBlockInput(blockInput);
    // The load still counts as running here, so a LoadScene called directly from this callback or
    // from the dialogue event would be dropped.
    change.then();
    if (dialogueManager) dialogueManager->DialogueEvent("scene_loaded");
  }
  if (change.withLoadingScreen) {
    co_await While([this] { return loadingController->IsAnimating(); });
    loadingScreen->SetActive(false);
  }
  isLoadingScene = false;
}

void Core::ReturnToTitle() { StartRoutine(LoadTitle()); }

// Whoever holds taps back, as the way into a level does, also gives them free again.
Routine<> Core::LoadTitle() {
  // All three have to be free at the same moment. LoadScene would drop the request during another
  // load, and that load may change the scene, so the active one is read only afterwards.
  co_await While([this] { return isLoadingScene || blockInput || dialogueManager->IsShowing(); });
  const int scene = Scenes::ActiveIndex();
  if (scene == SceneID::DecorScene || SceneID::IsLevel(scene)) LoadScene(SceneID::TitleScene);
}

void Core::SetBlockInput(bool blocked) {
  blockInput = blocked;
  if (!cameraMain) cameraMain = Camera::Main();
  Input::Block(blocked);
}

void Core::SetUnblockableObject(SceneObject* target) {
  target->layer = "Unblockable";
  unblockableObjects.push_back(target);
}

// An object that isn't in the list keeps its layer. One that was added twice is removed entirely
// by one call.
void Core::RemoveUnblockableObject(SceneObject* target) {
  if (std::erase(unblockableObjects, target)) target->layer = "Default";
}

void Core::ClearUnblockableObjects() {
  // An object may be gone by now; its empty reference is passed over.
  for (const Ref<SceneObject>& target : unblockableObjects)
    if (target) target->layer = "Default";
  unblockableObjects.clear();
}
