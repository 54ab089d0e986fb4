/*
 * Fills the hooks of outside, through which lower modules ask for language, time, saving, rooms,
 * season and ads without depending on what answers. Hooks that need a manager of Core look it up
 * at each call, so they can be set before it exists and give a fallback while it is missing. Give
 * sets them all in one go and then wakes the LifeManager.
 */
#include "shell/Answers.h"

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/GlobalPanelController.h"
#include "economy/lives/LifeManager.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/EnumNames.h"
#include "engine/SceneObject.h"
#include "engine/TextInput.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "services/WrapperClass.h"
#include "shell/ButtonSound.h"
#include "shell/Core.h"
#include "shell/TimeManager.h"
#include "shell/TooltipManager.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// None before the start has come so far, and while the game quits.
template <class Manager>
Manager* Find(Ref<Manager> Core::* manager) {
  // Quitting is checked first, so that Core::Instance is not called during it.
  const Core* core = *Core::isQuitting ? nullptr : Core::Instance();
  return core ? (core->*manager).Get() : nullptr;
}

// One that comes from nowhere would hide the middle of the room: it rises to the counters instead.
Vector2 PlaceOfGain(const std::string& text, Vector2 worldPosition) {
  constexpr float rise = 1, line = 0.86f;
  const GemsManager* gems = Find(&Core::gemsManager);
  const GlobalPanelController* counter = gems ? gems->Panel() : nullptr;
  const SceneObject* window = Windows().CurrentActiveWindow();
  // A window that is still moving counts as leaving the home in sight.
  const bool isHomeSeen = !window || window->Get<WindowController>()->IsTweening();
  // A zero position means that no place was given. Each line break lowers the text by half a line:
  // with two breaks the distance from the counter's place is 1 + 0.43 * 2 = 1.86.
  if (worldPosition == Vector2() && isHomeSeen && counter && counter->IsActiveAndEnabled())
    return counter->PlaceOfTexts() - Vector2{0, rise + line / 2 * static_cast<float>(std::ranges::count(text, '\n'))};
  return Camera::OnCanvas(worldPosition);
}

void AnswerQuestions() {
  TextInput::shape = &Utilities::ShapeTyped;
  // GetOrAdd keeps a button at one ButtonSound, however often it is equipped.
  Button::equip = [](Button& button) { button.object->GetOrAdd<ButtonSound>(); };
  outside->translate = [](const std::string& key, const std::string& fallback) {
    return Utilities::GetTranslationText(key, fallback);
  };
  outside->now = [] {
    const TimeManager* time = Find(&Core::timeManager);
    // There is a time to give even without the manager; isServerTimeKnown tells whether the
    // server's is available.
    return time ? time->GetCurrentTime() : Clock::UtcNow();
  };
  outside->isServerTimeKnown = [] {
    const TimeManager* time = Find(&Core::timeManager);
    return time && time->IsServerTimeAvailable();
  };
  outside->showGain = [](const std::string& text, Vector2 worldPosition) {
    TooltipManager* tooltips = Find(&Core::tooltipManager);
    // Without the tooltips the text is dropped, and the caller is not told.
    if (!tooltips) return;
    tooltips->ShowGotSomethingText(text, PlaceOfGain(text, worldPosition), Color::Parse("#5CC03C", {}), 72, 4);
  };
  outside->userId = &BackendManager::TryGetBackendUserId;
  outside->canSave = [] {
    const DialogueManager* dialogues = Find(&Core::dialogueManager);
    // Saving waits until the start is done and no dialogue shows. A missing DialogueManager does
    // not hold it up.
    return *Core::alreadyInit && !(dialogues && dialogues->IsShowing());
  };
  outside->report = [](const std::string& event) { WrapperClass::LogEvent(event); };

  outside->roomIndex = [](const std::string& room) { return ClientRoomData::Instance().IndexOf(room); };
  outside->hasFurniture = [](int room) { return DecorData::Instance().Data.contains(room); };
  outside->categoryIndex = [](int room, const std::string& category) {
    return DecorData::Instance().CategoryIndexOf(room, category);
  };
  outside->boughtVariants = [](int room, int category) { return DecorManager().GetBoughtDecorCount(room, category); };
  outside->ownedCategories = [](int room) { return DecorManager().GetCategoryDecorBoughtCount(room); };

  outside->seasonType = [] {
    const SeasonalManager* season = Find(&Core::seasonalManager);
    // The season goes out as a plain number, so that the asking side needs no knowledge of the
    // enum; 0 also stands for a missing manager.
    return season ? static_cast<int>(season->currentSeasonType) : 0;
  };
  outside->isAdReady = [](int kind) { return WrapperClass::IsAdReady(static_cast<AdsID>(kind)); };
  outside->boardMode = [] { return std::string(EnumName(*Core::M3GameMode)); };
}

}  // namespace

void Answers::Give() {
  // The hooks come before the LifeManager, so that they have answers if it asks while being
  // created.
  AnswerQuestions();
  LifeManager::Instance();  // takes the rewards of lives from now on
}
