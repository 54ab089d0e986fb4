#include "engine/Engine.h"

#include <chrono>
#include <thread>

#include "engine/ClipPlayer.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Input.h"
#include "engine/LayoutGroup.h"
#include "engine/Log.h"
#include "engine/MainThread.h"
#include "engine/Mixer.h"
#include "engine/ParticleSystem.h"
#include "engine/Preferences.h"
#include "engine/Renderer.h"
#include "engine/Routines.h"
#include "engine/RunState.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "engine/WhileHidden.h"
#include "engine/World.h"

namespace {
struct State {
  bool wantsToQuit = false;
  bool isQuitting = false;
  bool isPaused = false;
  bool draws = false;
};
RunState<State> state;
}  // namespace

void Engine::Start(const Options& options) {
  RunStateBase::ResetAll();
  Files::SetData(options.dataFolder);
  Preferences::Reload();
  std::string error;
  if ((options.window || options.drawing) && !Renderer::Open(options.window, options.width, options.height, error))
    Log::Error("[Engine] There is no display: " + error);
  state->draws = Renderer::IsOpen();
  if (!options.window) Screen::SetPixels(options.width, options.height);
  Mixer::Open(!options.sound);
}

void Engine::Frame(float seconds, bool simulated) {
  Clock::Advance(seconds, simulated);
  Input::Sample();
  MainThread::Run();
  World::RunFirstFrames();
  World::RunFrames();
  Routines::StepAll();
  Tweens::StepAll();
  ClipPlayer::StepAll();
  ParticleSystem::StepAll();
  World::RunLateFrames();
  LayoutGroup::LayOutAll();
  Mixer::Update();
  if (state->draws) Renderer::DrawFrame();
  Routines::StepEndOfFrame();
  World::RunRemovals();
  Preferences::Flush();
  Scenes::SwitchIfDue();
}

void Engine::RunUntilQuit() {
  using Steady = std::chrono::steady_clock;
  for (auto last = Steady::now(); !state->wantsToQuit;) {
    // Where the screen doesn't hold the game back, this does. While nothing changes it waits for the player.
    if (!state->isPaused && Renderer::IsStill())
      Renderer::WaitForEvents(0.05);
    else
      std::this_thread::sleep_until(last + std::chrono::milliseconds(state->isPaused ? 50 : 16));
    if (!Renderer::PollEvents()) return;
    const auto now = Steady::now();
    const float seconds = std::chrono::duration<float>(now - last).count();
    last = now;
    if (state->isPaused) {
      WhileHidden::RunAll();
      continue;
    }
    Frame(seconds, false);
    Renderer::Show();
  }
}

void Engine::Stop() {
  Pause(true);
  World::ForEachComponent([](Component& component) { component.OnQuit(); });
  state->isQuitting = true;
  Scenes::Clear();
  World::Clear(true);
  Routines::Clear();
  Tweens::Clear();
  MainThread::Clear();
  World::RunRemovals();
  Templates::Clear();
  Preferences::Flush();
  Mixer::Close();
  Renderer::Close();
}

void Engine::Quit() { state->wantsToQuit = true; }
bool Engine::WantsToQuit() { return state->wantsToQuit; }
bool Engine::IsQuitting() { return state->isQuitting; }

void Engine::Pause(bool paused) {
  if (paused == state->isPaused) return;
  state->isPaused = paused;
  Mixer::Pause(paused);
  World::ForEachComponent([paused](Component& component) { component.OnPause(paused); });
}

void Engine::Focus(bool focused) {
  World::ForEachComponent([focused](Component& component) { component.OnFocus(focused); });
}
