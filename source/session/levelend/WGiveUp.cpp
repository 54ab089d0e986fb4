#include "session/levelend/WGiveUp.h"

#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "events/quests/QuestManagerV2.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "session/LevelKind.h"
#include "session/SessionAssistant.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/LevelStar.h"

template struct Registered<WGiveUp>;

void WGiveUp::Describe(Fields& f) {
  f("heartImg", heartImg)("descText", descText);
  f.Operation<&WGiveUp::OnButtonClicked>("OnButtonClicked", this);
}

// The weekday's quest counts the level as lost, too.
static std::string QuestLoss() {
  using Quest = QuestManagerV2::QuestType;
  const QuestManagerV2& quests = QuestManagerV2::Instance();
  if (!LevelData::Instance()->IsNormal()) return {};
  if (quests.CurrentStep(Quest::DivevidUzaziruvu) > 0)
    return "\n" + outside->translate("give_up_cookies", "Your cookie jar will be empty.");
  if (quests.CurrentStep(Quest::VivuzuDedidu) > 0)
    return "\n" + outside->translate("give_up_jar", "You fall back one booster jar.");
  return {};
}

void WGiveUp::OnFirstFrame() {
  const LevelKind::Loss loss = LevelKind::Current().loss();
  heartImg->sprite = Core::Instance()->PictureOf(loss.picture);
  descText->SetText(outside->translate(loss.key, loss.fallback) + QuestLoss());
  Utilities::CheckArabicMultiline(descText);
}

void WGiveUp::OnButtonClicked(std::string_view btnName) {
  if (btnName == "confirm") return Abandon();
  if (btnName != "cancel") return;
  Windows().CloseActiveWindow();
  SessionAssistant::main->Continue();
}

// It counts as no failure: the level was paid when it began.
void WGiveUp::Abandon() {
  SessionAssistant::main->RemoveSession();
  LevelStar::Instance().ResetBonusStar();
  SaveManager::privateData().oneShotFailed = true;
  SaveManager::SaveGame();
  Core::Instance()->LoadScene(SceneID::DecorScene);
}
