/*
 * Drives the views of a level's end through FieldAssistant::main: cheering or missing goals first,
 * then the result, the earnings and the way on. ShowComplete and ShowMissing are routines that a
 * caller can wait for, while the others act at once and leave their tweens running. HideLevel puts
 * up quitBlackBG with its button switched off, and InviteToGoOn switches it on. Most parts are
 * checked for null before use, but the FieldAssistant itself has to exist.
 */
#include "session/levelend/LevelEndScreen.h"

#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/ClipPlayer.h"
#include "engine/Image.h"
#include "engine/LayoutGroup.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "session/FieldAssistant.h"
#include "session/levelend/CustomResult.h"
#include "session/view/Feedback.h"
#include "session/view/TargetCounter.h"
#include "session/view/TargetPanel.h"
#include "shell/AudioManager.h"
#include "shell/TooltipManager.h"
#include "shell/UIAssistant.h"

namespace {

// Takes null for a button that the screen doesn't have.
void SetInteractable(Button* button, bool on) {
  if (button) button->SetInteractable(on);
}

}  // namespace

void LevelEndScreen::PlayOverMusic(std::string_view effect) {
  // The volume stays at a quarter; nothing here raises it again.
  if (AudioManager* audio = AudioManager::Instance()) audio->SetBGMVolume(0.25f);
  AudioManager::PlayEffect(effect);
}

Routine<> LevelEndScreen::ShowComplete(int coins) {
  const FieldAssistant* field = FieldAssistant::main;
  // Held as a Ref because the routine goes on over many frames, in which the animator may go; the
  // wait below then ends as well.
  const Ref<ClipPlayer> cheering = field->levelCompleteAnimator;
  if (cheering) {
    cheering->object->SetActive(true);
    cheering->Play("level complete");
  }
  PlayOverMusic("level_complete");
  // Both containers are needed for the swap. Without coins, the goals stay where they are.
  if (coins > 0 && field->goalContainer && field->coinContainer) {
    TweenAlpha(field->goalContainer->object, 0, 1);
    TweenAlpha(field->coinContainer->object, 1, 1);
    if (Text* text = field->coinContainer->object->GetBelow<Text>(true)) text->SetText(std::to_string(coins));
  }
  co_await While([cheering] { return cheering && cheering->IsPlaying("level complete"); });
  if (cheering) cheering->object->SetActive(false);
}

Routine<> LevelEndScreen::ShowMissing() {
  const TargetPanel* goals = FieldAssistant::main->uiTargetPanel;
  // Without a goal panel, the routine ends at once, without a word or a wait.
  if (!goals) co_return;
  Feedback::Say(outside->translate("lose_title", "Out of moves"));
  for (TargetCounter* counter : goals->counters)
    if (counter) counter->ShowMissing();
  constexpr float timeToSee = 0.9f;
  // A fixed time, not tied to how long the counters really take.
  co_await Seconds(timeToSee);
}

void LevelEndScreen::HideLevel() {
  const FieldAssistant* field = FieldAssistant::main;
  Tooltips().HideTooltipImmediately();
  if (UIAssistant::main) UIAssistant::main->HideAll();
  if (field->quitBlackBG) {
    // Shown but not yet clickable, so that a tap can't skip the result before InviteToGoOn.
    field->quitBlackBG->SetInteractable(false);
    field->quitBlackBG->object->SetActive(true);
  }
  if (field->completeInfoText) field->completeInfoText->object->SetActive(false);
}

// The board goes only now, so that no empty garden flashes up.
void LevelEndScreen::ShowResult(bool isSpecialLevel) {
  FieldAssistant* field = FieldAssistant::main;
  field->HideField();
  if (isSpecialLevel && field->customResult) {
    field->customResult->object->SetActive(true);
    // Builds the rows that StartTweenReward reveals, so it has to come first.
    field->customResult->InitReward();
    field->customResult->PlayCustomResultAnimation();
    field->customResult->StartTweenReward();
  } else if (!isSpecialLevel && field->starAnimation) {
    field->starAnimation->object->SetActive(true);
    field->starAnimation->Play("star result");
  }
}

void LevelEndScreen::ShowEarned(const std::string& icon, int amount) {
  Text* text = FieldAssistant::main->earnedText;
  if (!text) return;
  text->SetText(Utilities::GetIcon(icon) + " " + std::to_string(amount));
  // The field around the text is hidden for an amount of 0 and comes back for a later one above 0.
  text->object->Parent()->SetActive(amount > 0);
}

void LevelEndScreen::ShowCoupons(const std::string& icon, int amount) {
  Text* text = FieldAssistant::main->earnedCouponText;
  // Unlike ShowEarned, an amount of 0 leaves the field as it is instead of hiding it.
  if (!text || amount <= 0) return;
  text->SetText(Utilities::GetIcon(icon) + " " + std::to_string(amount));
  SceneObject* field = text->object->Parent();
  field->SetActive(true);
  constexpr float narrow = 252;  // for three in the place of two
  // The layout sits two levels above the text, and its cell size applies to the neighbouring
  // fields too.
  field->Parent()->Get<LayoutGroup>()->cellSize.x = narrow;
}

void LevelEndScreen::OfferDoubling() {
  const FieldAssistant* field = FieldAssistant::main;
  // Off until InviteToGoOn switches it on.
  SetInteractable(field->watchAdsButton, false);
  if (Image* image = field->quitBlackBG ? field->quitBlackBG->object->Get<Image>() : nullptr)
    image->takesTouches = false;
  if (field->completeInfoText) field->completeInfoText->object->SetLocalScale(0);
  if (field->buttonsContainerRT) field->buttonsContainerRT->SetActive(true);
}

void LevelEndScreen::InviteToGoOn() {
  const FieldAssistant* field = FieldAssistant::main;
  AudioManager::PlayEffect("get_star");
  SetInteractable(field->watchAdsButton, true);
  SetInteractable(field->quitBlackBG, true);
  Text* text = field->completeInfoText;
  if (!text) return;
  // Starts invisible, so that activating the text doesn't make it flash up before the fade.
  text->color = {1, 1, 1, 0};
  text->object->SetActive(true);
  // Fades in once over a second; only then does the looping fade start, from full opacity.
  TweenAlpha(text->object, 1, 1).OnDone(text, [text] { TweenAlpha(text->object, 0, 1).Loop(true); });
}
