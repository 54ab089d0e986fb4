/*
 * Shows the price of a lost attempt and lets the player pick boosters for another. The first frame
 * fills it all once: the quest's jars beside the window, the picker, the texts, and the lost life
 * or the day's chances. The first press on a button is the last one taken, since blockClick isn't
 * lowered again; it leads home or, with the picker's boosters, to a restart.
 */
#include "session/levelend/WRetryLevel.h"

#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/quests/QuestWidget.h"
#include "foundation/Outside.h"
#include "session/LevelKind.h"
#include "session/LevelTitle.h"
#include "session/SessionAssistant.h"
#include "session/boosters/BoosterPicker.h"
#include "session/levelend/GivingUp.h"
#include "session/levelend/WLevelFailed.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"

template struct Registered<WRetryLevel>;

using Kind = BuildConfig::LevelType;

void WRetryLevel::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("messageText", messageText)("picker", picker)("lifeIcon", lifeIcon)("loseIconTempleteLOTD",
                                                                                                loseIconTempleteLOTD);
}

void WRetryLevel::OnFirstFrame() {
  AnimateJar();
  // The list may already hold a booster, such as the one that WUseBoosterOffer entered. The picker
  // gets it before it's asked for its invitation.
  picker->Begin(LevelData::Instance()->usedBoosterID);
  LevelTitle::Show(*titleText);
  const std::string comfort =
      *WLevelFailed::wasClose ? outside->translate("almost_had_it", "You almost had it!") + "\n" : "";
  SetText(*messageText, comfort + picker->Invitation(outside->translate("who_helps", "Who helps you this time?")));
  ShowLoss();
}

// --- What the attempt cost

void WRetryLevel::ShowLoss() {
  const LevelKind::Loss loss = LevelKind::Current().loss();
  lifeIcon->sprite = Core::Instance()->PictureOf(loss.picture);
  lifeIcon->object->Find("Amount")->SetActive(!loss.isFree);
  // The template itself stays hidden; ShowChances switches on its copies.
  loseIconTempleteLOTD->SetActive(false);
  if (LevelData::Instance()->CurrentLevelType != Kind::LevelOfTheDay) return;
  lifeIcon->object->SetActive(false);
  ShowChances();
}

// Three a day. The one that has just gone breaks before the player's eyes.
void WRetryLevel::ShowChances() {
  constexpr int chances = 3;
  const int lost = LevelOfTheDay::Instance().GetLevelLoseCount();
  // With 2 lost, the first icon is broken from the start, the second begins whole and is broken by
  // LoseAnim, and the third stays whole. With 0 lost nothing moves.
  for (int i = 0; i < chances; ++i) {
    SceneObject* chance = CopyRow(*loseIconTempleteLOTD);
    chance->SetActive(true);
    chance->Find("Image")->Get<Image>()->sprite =
        Core::Instance()->PictureOf(i < lost - 1 ? "lose_icon" : "lose_empty_icon");
    if (i == lost - 1) StartRoutine(LoseAnim(chance));
  }
}

// Takes its Ref by value, because the routine runs on long after the loop that started it.
Routine<> WRetryLevel::LoseAnim(Ref<SceneObject> chance) {
  const Ref<SceneObject> falling = chance->Find("ImageAnim");
  co_await Seconds(0.8f);
  falling->SetActive(true);
  falling->SetLocalScale(1.6f);
  // Clear before the fade begins, or the large picture would flash up at full strength.
  falling->Get<Image>()->color.a = 0;
  co_await TweenAlpha(falling, 1, 0.5f);
  co_await Seconds(0.4f);
  co_await TweenScale(falling, 1, 0.5f).Ease(Ease::OutBounce);
  // The picture beneath changes just before the falling one goes, so the broken icon stays in
  // view.
  chance->Find("Image")->Get<Image>()->sprite = Core::Instance()->PictureOf("lose_icon");
  falling->SetActive(false);
}

// The booster jars lose a step, beside the window.
void WRetryLevel::AnimateJar() {
  constexpr auto quest = QuestManagerV2::QuestType::VivuzuDedidu;
  if (!LevelData::Instance()->IsNormal() || QuestManagerV2::Instance().CurrentStep(quest) < 1) return;
  jars = QuestWidget::Make(quest, object->Parent());
  jars->object->SetSiblingIndex(object->SiblingIndex());
  jars->Show(false);
  jars->StartRoutine(jars->Move(false));
  // Makes room for the jars beside the window.
  object->Rect()->anchoredPosition.x -= 90;
}

// --- Its buttons

void WRetryLevel::OnButtonClick(std::string_view name) {
  if (blockClick) return;
  blockClick = true;
  // The jars hang on the window's parent, so closing the window wouldn't take them along.
  if (jars) jars->CloseThis();
  if (name == "quit") return SessionAssistant::main->Quit();
  // A time of endless lives may have ended meanwhile.
  if (GivingUp::GoHomeWithoutAnother()) return;
  // The picked boosters have to be taken over before the level starts again.
  picker->TakeAlong();
  CloseWindow();
  SessionAssistant::main->RestartLevel();
}

void WRetryLevel::OnWindowClosed() { Tooltips().HideTooltipImmediately(); }
