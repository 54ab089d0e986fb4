#include "engine/Engine.h"

#include <algorithm>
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
#include "engine/Window.h"
#include "engine/World.h"

namespace {
struct EngineState {
  bool wantsToQuit = false;
  bool isQuitting = false;
  bool isPaused = false;
  bool draws = false;
};
RunState<EngineState> engine;
}  // namespace

std::string Engine::Start(const Options& options) {
  RunStateBase::ResetAll();
  Files::SetData(options.dataFolder);
  Preferences::Reload();
  std::string error;
  if ((options.window || options.drawing) && !Renderer::Open(options.window, options.width, options.height, error))
    Log::Error("[Engine] " + error);
  engine->draws = Renderer::IsOpen();
  if (!options.window) Screen::SetPixels(options.width, options.height);
  Mixer::Open(!options.sound);
  return error;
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
  if (engine->draws) Renderer::DrawFrame();
  Routines::StepEndOfFrame();
  World::RunRemovals();
  Preferences::FlushAside();
  Scenes::SwitchIfDue();
}

void Engine::RunUntilQuit() {
  using Steady = std::chrono::steady_clock;
  for (auto last = Steady::now(), next = last; !engine->wantsToQuit;) {
    // While nothing changes it waits for the player.
    if (!engine->isPaused && Renderer::IsStill())
      Window::WaitForEvents(0.05);
    else
      std::this_thread::sleep_until(next);
    if (!Window::PollEvents()) return;
    const auto now = Steady::now();
    // The screen holds the game back. Where it doesn't, this does: a little quicker than the screen, and not at once, so
    // that the two never get in each other's way.
    const auto frame = std::chrono::duration_cast<Steady::duration>(
        std::chrono::duration<double>(engine->isPaused ? 0.05 : 0.97 * Window::FrameTime()));
    next = std::max(next + frame, now - frame / 2);
    const float seconds = std::chrono::duration<float>(now - last).count();
    last = now;
    if (engine->isPaused) {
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
  engine->isQuitting = true;
  Scenes::Clear();
  World::Clear(true);
  Routines::Clear();
  Tweens::Clear();
  MainThread::Clear();
  World::RunRemovals();
  Templates::Clear();
  Mixer::Close();
  Renderer::Close();
  Preferences::Flush();
}

void Engine::Quit() { engine->wantsToQuit = true; }
bool Engine::WantsToQuit() { return engine->wantsToQuit; }
bool Engine::IsQuitting() { return engine->isQuitting; }

void Engine::Pause(bool paused) {
  if (paused == engine->isPaused) return;
  engine->isPaused = paused;
  Mixer::Pause(paused);
  World::ForEachComponent([paused](Component& component) { component.OnPause(paused); });
}

void Engine::Focus(bool focused) {
  World::ForEachComponent([focused](Component& component) { component.OnFocus(focused); });
}
