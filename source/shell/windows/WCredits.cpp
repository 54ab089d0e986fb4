#include "shell/windows/WCredits.h"

#include <algorithm>

#include "backend/config/GameConfig.h"
#include "developer/CheatMode.h"
#include "developer/Tester.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "shell/Core.h"

template struct Registered<WCredits>;

RunState<Event<>> WCredits::CheatActivated;

void WCredits::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("versionText", versionText)("commitIdText", commitIdText)("scrollRect", scrollRect);
  f.Operation<&WCredits::OnLogoCheatTouch>("OnLogoCheatTouch", this);
}

void WCredits::OnFirstFrame() {
  versionText->SetText(Device::ProductName() + " v " + Device::Version());
  commitIdText->SetText("Build-" + Core::Instance()->gameConfig->localBuildConfig.commitID.substr(0, 6));
}

// There is time to read the first lines.
void WCredits::OnWindowOpen() {
  After(this, 3, [this] { isRolling = true; }).RealTime();
}

void WCredits::OnFrame() {
  constexpr float wholeWay = 10;  // seconds
  if (Input::IsDown() && Input::IsOver(*scrollRect->object)) {
    isRolling = true;
    return;
  }
  const float place = isRolling ? scrollRect->NormalizedPosition().y - Clock::FrameTime() / wholeWay : 1;
  scrollRect->SetNormalizedPosition({0, std::max(place, 0.f)});
}

// --- For testers

void WCredits::OnLogoCheatTouch() {
  constexpr int taps = 5;
  if (!Tester::HasMarker() || ++cheatTouchCount < taps) return;
  cheatTouchCount = 0;
  if (!Tester::HasDevice()) return Log::Warning("[WCredits] Who has a tester's name here has no tester's device");
  CheatMode::Activate();
  (*CheatActivated)();
  ReachLevelOfName();
  CloseWindow();
}

void WCredits::ReachLevelOfName() {
  const std::string number = Tester::AfterMarker();
  std::int64_t level = 0;
  if (number.empty()) return;
  if (!types::ReadNumber(number, level) || level <= 0)
    return Log::Warning("[WCredits] No level behind the tester's name: " + number);
  CheatMode::ReachLevel(level);
}
