/*
 * Picks the level that is due, hands it to the session, and leads home when either step fails.
 * OnFirstFrame drives this: ChooseLevel returns a design or throws, StartSession runs it, and an
 * exception from either ends in GiveUpLevel. That one undoes the entry through LevelKind and
 * starts GoHome, which asks for the next scene once the present load has ended. The chosen design
 * stays in LevelDesign::selected, from which SessionAssistant can start a session again.
 */
#include "session/ProfileAssistant.h"

#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Log.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "session/LevelKind.h"
#include "session/SessionAssistant.h"
#include "session/levelend/GivingUp.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TimeManager.h"
#include "shell/UIAssistant.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<ProfileAssistant>;

namespace {

using Kind = BuildConfig::LevelType;

void Report(const std::string& event, int level) {
  const Core* core = Core::Instance();
  // Without a core or a time manager the event still goes out, with zero days.
  const int days = core && core->timeManager ? core->timeManager->GetTotalDaysPlayed() : 0;
  WrapperClass::LogEvent(event, {{"af_level", std::to_string(level)}, {"days_played", std::to_string(days)}});
}

}  // namespace

std::shared_ptr<LevelDesign> ProfileAssistant::ChooseLevel(bool isReported) {
  const LevelData& data = *LevelData::Instance();
  const PlayerData& player = SaveManager::playerData();
  // The suffix is added here, so normal level 12 is reported as "Level Start" with af_level 12.
  // With isReported false the choice is the same but silent.
  const auto report = [isReported](const std::string& event, int level) {
    if (isReported) Report(event + " Start", level);
  };
  switch (data.CurrentLevelType) {
    case Kind::Normal: {
      // One flag picks both the counter that gives the number and the way LoadLevel reads it, so
      // the two can't disagree.
      const bool isChallenge = data.HasPassedNormalLeveling();
      const int level = isChallenge ? player.privateData.currentChallengingLevel : player.publicData.currentLevelPlayed;
      report(isChallenge ? "Challenge Level" : "Level", level);
      return data.LoadLevel(level, isChallenge);
    }
    case Kind::WeeklyEvent: {
      const WeeklyEvent::Event* event = WeeklyEvent::Instance().currentActiveEvent();
      if (!event) throw std::runtime_error("the weekend is over");
      report("WeeklyEvent Level", event->CurrentLevel());
      return event->GetCurrentLevelDesign();
    }
    case Kind::LevelOfTheDay: {
      auto design = LevelOfTheDay::Instance().GetCurrentDesign();
      report("LevelOfTheDay Level", design->number);
      return design;
    }
  }
  throw std::runtime_error("no such kind of level");
}

void ProfileAssistant::OnFirstFrame() {
  if (UIAssistant::main) UIAssistant::main->HideAll();
  *SessionAssistant::fieldCreated = false;
  // Choosing and starting share one block, so a design that loads but can't be started takes the
  // same way home as one that can't be read.
  try {
    LevelDesign::selected = ChooseLevel(true);
    SessionAssistant::main->StartSession(*LevelDesign::selected.Share());
  } catch (const std::exception& error) {
    GiveUpLevel(error.what());
  }
}

void ProfileAssistant::GiveUpLevel(const std::string& reason) {
  Log::Error("[ProfileAssistant] The level can't be played: " + reason);
  LevelKind::Undo();
  // The scene's change waits for the field before it ends.
  *SessionAssistant::fieldCreated = true;
  StartRoutine(GoHome());
}

Routine<> ProfileAssistant::GoHome() {
  Core* core = Core::Instance();
  // A level can fail on the scene's first frame, while its own load is still under way.
  co_await While([core] { return core->isLoadingScene; });
  if (GivingUp::GoHomeWithoutAnother()) co_return;  // its weekend has just ended, which is said there
  // Runs after the home scene has loaded, so it holds only core and nothing of this assistant.
  const auto tellWhy = [core] {
    core->windowManager->ShowInfo({.title = outside->translate("error", "Error"),
                                   .message = outside->translate("level_error", "This level can't be played now.")});
  };
  core->LoadScene(SceneID::DecorScene, {.then = {core, tellWhy}});
}
