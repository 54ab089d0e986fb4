/*
 * Places boosters on the board as power-up chips, both those chosen before the level and those
 * gained in it. AddHeadStartBooster and Summon each make one BoosterPlacement and pass it on to
 * Place and Finish, so no slot is taken twice in a run and its effects vanish together. Both hold
 * isAddingHeadStartBooster while they work. The chosen boosters come from LevelData's
 * usedBoosterID, which is emptied at the end, and firstInit keeps jars and spending records to the
 * first placing.
 */
#include "session/boosters/FieldBoosters.h"

#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/levels/LevelData.h"
#include "developer/TestingManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Templates.h"
#include "events/quests/QuestManagerV2.h"
#include "foundation/DataTexts.h"
#include "services/AudioAdFunctions.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/boosters/BoosterPlacement.h"
#include "session/boosters/QuestJar.h"
#include "session/rules/LevelRule.h"

template struct Registered<FieldBoosters>;

void FieldBoosters::Describe(Fields& f) {
  f("uiBonusStar", uiBonusStar)("lvlCompleteDoubleStarText", lvlCompleteDoubleStarText);
  f.Operation<&FieldBoosters::WatchBoosterAd>("WatchBoosterAd", this);
}

void FieldBoosters::OnEnable() { AudioAdFunctions::BindRewardedEvent({this, &FieldBoosters::OnAudioAdRewardedEvent}); }
void FieldBoosters::OnDisable() {
  AudioAdFunctions::UnbindRewardedEvent({this, &FieldBoosters::OnAudioAdRewardedEvent});
}

// --- Chosen before the level

Routine<> FieldBoosters::AddHeadStartBooster() {
  FieldAssistant::main->isAddingHeadStartBooster = true;
  const Run run = std::make_shared<BoosterPlacement>();
  LevelData& level = *LevelData::Instance();
  // The jars open first and share the run, so the boosters placed after them get other slots.
  if (firstInit && level.IsNormal() && !TestingManager::TESTING_BUILD()) co_await OpenJars(run);
  // A copy, because the loop below waits between chips and the level's list could change
  // meanwhile.
  const std::vector<BoosterDataRow> rows = level.usedBoosterID;
  GameStatus::Instance().Add(Status::use_boosters, static_cast<int>(rows.size()));
  std::string names;
  for (const BoosterDataRow& row : rows) {
    // Gives a list like "Double_Drill,Double_Bomb" for the log. Names without a kind are listed
    // too, though nothing is placed for them.
    names += (names.empty() ? "" : ",") + row.Name;
    const BoosterPlacement::Kind* kind = BoosterPlacement::Find(row.Name);
    if (!kind) continue;
    constexpr int each = 2;
    // Recorded before placing, so a row counts as two even if fewer plain chips are left.
    if (firstInit) level.AddLevelSpendingData(kind->headStart, each);
    // The chip is chosen once per row, so both chips of a double drill point the same way.
    co_await Place(run, BoosterPlacement::ChipOf(*kind), each, "Effects/SpawnBoosters");
  }
  // Cleared only here, since the jars and each turn of the loop still ask for it.
  firstInit = false;
  co_await Finish(run);
  if (!names.empty()) WrapperClass::LogEvent("Use Boosters", {{"Boosters", names}});
  level.usedBoosterID.clear();
  FieldAssistant::main->isAddingHeadStartBooster = false;
}

// The jars of the weekdays' quests, in the first placing of a normal level.
Routine<> FieldBoosters::OpenJars(Run run) {
  using Quest = QuestManagerV2::QuestType;
  struct Jar {
    Quest quest;
    const char* look;
    const char* event;
  };
  static constexpr Jar jars[] = {{Quest::VivuzuDedidu, "Level/BoosterJar", "Activate Rivovar Arav"},
                                 {Quest::DivevidUzaziruvu, "Level/CookieJar", "Activate Zivere Ridu"}};
  for (const Jar& jar : jars) {
    const int step = QuestManagerV2::Instance().CurrentStep(jar.quest);
    // Steps count from 1 and rewards from 0: step 1 opens the reward at index 0, and below 1 the
    // jar is left out.
    if (step < 1) continue;
    auto* shown = Templates::Make(jar.look)->Get<QuestJar>();
    co_await shown->Open(QuestManagerV2::Instance().Rewards(jar.quest).at(static_cast<std::size_t>(step - 1)), run);
    WrapperClass::LogEvent(jar.event, {{"step", std::to_string(step)}});
  }
  co_await Seconds(0.5f);
}

// Where no plain chip is left, nothing is placed.
Routine<> FieldBoosters::Place(Run run, std::string chip, int count, std::string effect) {
  // Each chip takes half a second, so a count of 2 lasts one second. Zero or less places nothing.
  // The parameters are copies, because they have to outlast the waits.
  for (; count > 0; --count) {
    const Ref<Slot> slot = run->TakeSlot();
    if (!slot) co_return;
    run->Announce(*slot, effect);
    co_await Seconds(0.5f);
    BoosterPlacement::Put(*slot, chip);
  }
}

Routine<> FieldBoosters::Finish(Run run) {
  // Without effects there is nothing to wait for, so a run that placed nothing ends at once.
  if (!run->HasEffects()) co_return;
  co_await Seconds(0.6f);
  run->RemoveEffects();
}

// --- Gained in the level

void FieldBoosters::SummonBooster(std::vector<std::string> requests, Callback<> onComplete) {
  StartRoutine(Summon(std::move(requests), std::move(onComplete)));
}

Routine<> FieldBoosters::Summon(std::vector<std::string> requests, Callback<> onComplete) {
  FieldAssistant::main->isAddingHeadStartBooster = true;
  const Run run = std::make_shared<BoosterPlacement>();
  for (const std::string& request : requests) {
    // The first word is the number and the last one the kind: "2 drill" places two drills. A
    // request with an unknown kind is passed over.
    const std::vector<std::string> parts = Utilities::Split(request, " ");
    if (const BoosterPlacement::Kind* kind = BoosterPlacement::Find(parts.back()))
      co_await Place(run, BoosterPlacement::ChipOf(*kind), Utilities::ParseNumber(parts.front()),
                     "Effects/SummonBoosters");
    co_await NextFrame();
  }
  co_await Finish(run);
  // Called while isAddingHeadStartBooster is still set, so the callback runs before the placing
  // counts as finished.
  onComplete();
  FieldAssistant::main->isAddingHeadStartBooster = false;
  SessionInfo::current->rule->SetMode(PlayingMode::Matching, false);  // groups show anew what they make
}
