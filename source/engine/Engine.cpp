#include "engine/Engine.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>
#include <utility>

#include "engine/ClipPlayer.h"
#include "engine/Clock.h"
#include "engine/DiskWriter.h"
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
  float lastFrame = 0;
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

namespace {

// A single long frame is no slow screen: before the work goes on, the picture shall be seen.
int StepsOf(float seconds) {
  constexpr float stepsASecond = 60, most = 6;
  const float usual = std::min(seconds, std::exchange(engine->lastFrame, seconds));
  return static_cast<int>(std::lround(std::clamp(usual * stepsASecond, 1.f, most)));
}

// Only the last one is drawn.
void Step(float seconds, bool simulated, int left) {
  Clock::Advance(seconds, simulated);
  Input::Sample(left);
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
  if (engine->draws && left == 1) Renderer::DrawFrame();
  Routines::StepEndOfFrame();
  World::RunRemovals();
  Preferences::FlushAside();
  DiskWriter::Run();
  Scenes::SwitchIfDue();
}

}  // namespace

// What takes a frame for each of its steps, or looks at the finger in each, is as quick on a slow screen as on others.
void Engine::Frame(float seconds, bool simulated) {
  const int steps = StepsOf(seconds);
  for (int left = steps; left > 0; --left) Step(seconds / static_cast<float>(steps), simulated, left);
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
  if (paused) Preferences::Flush();  // the system may end the game now
}

void Engine::Focus(bool focused) {
  World::ForEachComponent([focused](Component& component) { component.OnFocus(focused); });
}
