#include "session/levelend/WGiveUp.h"

#include "board/levels/LevelData.h"
#include "economy/lives/LifeManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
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

void WGiveUp::OnFirstFrame() {
  switch (LevelData::Instance()->CurrentLevelType) {
    case BuildConfig::LevelType::Normal:
      return LifeManager::Instance().HasLevelCostLife()
                 ? ShowLoss("broken_heart", "give_up_desc", "You will lose a heart")
                 : ShowLoss("infinite_life", "give_up_free_desc", "Hearts are endless right now: you lose none.");
    case BuildConfig::LevelType::WeeklyEvent:
      return ShowLoss("broken_bypass", "giveup_event_desc", "You will lose a ticket");
    case BuildConfig::LevelType::LevelOfTheDay:
      return ShowLoss("lose_icon", "giveup_leveloftheday_desc", "You will lose one chance");
  }
}

void WGiveUp::ShowLoss(const char* picture, const char* key, const char* fallback) {
  heartImg->sprite = Core::Instance()->PictureOf(picture);
  descText->SetText(outside->translate(key, fallback));
  Utilities::CheckArabicMultiline(descText);
}

void WGiveUp::OnButtonClicked(std::string_view btnName) {
  if (btnName == "confirm") return Abandon();
  if (btnName != "cancel") return;
  Core::Instance()->windowManager->CloseActiveWindow();
  SessionAssistant::main->Continue();
}

// It counts as no failure: the level was paid when it began.
void WGiveUp::Abandon() {
  SessionAssistant::main->RemoveSession();
  LevelStar::Instance().ResetBonusStar();
  SaveManager::playerData().privateData.oneShotFailed = true;
  SaveManager::SaveGame();
  Core::Instance()->LoadScene(SceneID::DecorScene);
}
