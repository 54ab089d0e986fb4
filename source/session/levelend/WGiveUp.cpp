/*
 * Asks whether the player really wants to leave a running level and lists what that would cost.
 * OnFirstFrame builds two texts: the loss named by the level kind, with the quest's loss added,
 * and what was collected for the tournament and the season. Each helper returns an empty string
 * when nothing is at stake, and the texts are put together from that. Cancel resumes the session;
 * confirm removes it, saves and goes home.
 */
#include "session/levelend/WGiveUp.h"

#include "board/GameStatus.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "events/quests/QuestManagerV2.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "session/LevelKind.h"
#include "session/SessionAssistant.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/home/LevelStar.h"

template struct Registered<WGiveUp>;

void WGiveUp::Describe(Fields& f) {
  f("heartImg", heartImg)("descText", descText)("collectedText", collectedText);
  f.Operation<&WGiveUp::OnButtonClicked>("OnButtonClicked", this);
}

namespace {

// The weekday's quest counts the level as lost.
std::string LossOfQuest() {
  using Quest = QuestManagerV2::QuestType;
  // At most one line is returned: progress in the first quest hides the second. The line break in
  // front is there because the caller appends the text to the costs.
  const QuestManagerV2& quests = QuestManagerV2::Instance();
  if (quests.CurrentStep(Quest::DivevidUzaziruvu) > 0)
    return "\n" + outside->translate("give_up_cookies", "Your cookie jar will be empty.");
  if (quests.CurrentStep(Quest::VivuzuDedidu) > 0)
    return "\n" + outside->translate("give_up_jar", "You fall back one booster jar.");
  return {};
}

// Points and moves come with a win only, and the next level is worth as many. What was collected is gone.
std::string LossOfTournament() {
  // Empty when nothing was gathered for a tournament, which gives no text, just like points and
  // moves.
  const std::optional<Status> gathered = Tournaments().GatheredInLevel();
  if (!gathered || gathered == Status::earn_points || gathered == Status::earn_moves) return {};
  return outside->translate("give_up_tournament", "What you collected for the tournament will be lost.");
}

std::string LossOfSeason() {
  // Needs both a season level that has begun and at least one coupon counted in the session.
  if (!Season().hasLevelBegun || GameStatus::Instance().CurrentSessionStatus()[Status::generate_keys] == 0) return {};
  return outside->translate("give_up_coupons", "The coupons from this level will be lost.");
}

}  // namespace

void WGiveUp::OnFirstFrame() {
  const LevelKind::Loss loss = LevelKind::Current().loss();
  heartImg->sprite = Core::Instance()->PictureOf(loss.picture);
  std::string costs = outside->translate(loss.key, loss.fallback), collected;
  // Quest, tournament and season losses are only named in normal levels; others show just the loss
  // of their own kind.
  if (LevelData::Instance()->IsNormal()) {
    costs += LossOfQuest();
    const std::string points = LossOfTournament(), coupons = LossOfSeason();
    // The line break goes in only when both texts are there, so that a single one has no blank
    // line.
    collected = points + (points.empty() || coupons.empty() ? "" : "\n") + coupons;
  }
  descText->SetText(costs);
  collectedText->SetText(collected);
  for (Text* text : {descText.Get(), collectedText.Get()}) Utilities::CheckArabicMultiline(text);
  // With nothing collected, the whole text object is hidden.
  collectedText->object->SetActive(!collected.empty());
}

void WGiveUp::OnButtonClicked(std::string_view btnName) {
  if (btnName == "confirm") return Abandon();
  // Names other than the two buttons do nothing.
  if (btnName != "cancel") return;
  Windows().CloseActiveWindow();
  SessionAssistant::main->Continue();
}

// It counts as no failure: the level was paid when it began.
void WGiveUp::Abandon() {
  SessionAssistant::main->RemoveSession();
  LevelStar::Instance().ResetBonusStar();
  // Set before SaveGame, so that the mark is stored before the scene changes.
  SaveManager::privateData().oneShotFailed = true;
  SaveManager::SaveGame();
  Core::Instance()->LoadScene(SceneID::DecorScene);
}
