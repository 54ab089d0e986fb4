#include "session/levelend/WGiveUp.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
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

void WGiveUp::OnFirstFrame() {
  const LevelKind::Loss loss = LevelKind::Current().loss();
  heartImg->sprite = Core::Instance()->PictureOf(loss.picture);
  descText->SetText(outside->translate(loss.key, loss.fallback));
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
