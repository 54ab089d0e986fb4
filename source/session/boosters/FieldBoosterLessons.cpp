// How a lesson gives the player the first booster of a kind.

#include <algorithm>

#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Screen.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/boosters/BoosterPanel.h"
#include "session/boosters/FieldBoosters.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"

// One row ties together names used elsewhere: the object name of the panel's button, the name of
// the reward and the events sent at the end. Renaming one of them there means changing it here.
struct FieldBoosters::Lesson {
  DialogueID dialogue;
  std::string booster;  // its icon, its reward and the beginning of its events
  std::string button;   // in the panel
  Vector2 bend;         // of the way there, in world units
};

// Gives null for a dialogue without a booster. The table is static, so the delayed callbacks of
// OfferGift can keep a reference to a lesson.
const FieldBoosters::Lesson* FieldBoosters::FindLesson(int dialogue) {
  using enum DialogueID;
  static const Lesson lessons[] = {{Game_Hammer_Tutorial, "hammer", "Hammer", {-6, 0}},
                                   {Game_Saw_Tutorial, "saw", "Saw", {-6, 2}},
                                   {Game_Trawel_Tutorial, "scraper", "Scraper", {-6, -2}},
                                   {Game_Shuffle_Tutorial, "shuffle", "Shuffle", {-6, 0}}};
  const auto* found =
      std::ranges::find(lessons, dialogue, [](const Lesson& lesson) { return static_cast<int>(lesson.dialogue); });
  return found == std::end(lessons) ? nullptr : found;
}

// It comes down from above the screen, and then the lesson can go on.
void FieldBoosters::TutorialBoosterCall(int dialogue) {
  // An item left from an earlier call goes first, even if this dialogue brings none of its own.
  if (tutorialItem) tutorialItem->Destroy();
  const Lesson* lesson = FindLesson(dialogue);
  if (!lesson) return;
  tutorialItem = Templates::Make("Level/TutorialItem", Core::Instance()->overlayCanvas);
  Dialogues().DialogueEnded.Add(this, &FieldBoosters::OnLessonEnded);
  // Half the screen and 100 more above its anchor: a height of 1920 gives 960 + 100 = 1060. From
  // there it falls to -120.
  tutorialItem->Rect()->anchoredPosition = {200, Screen::Size().y / 2 + 100};
  tutorialItem->Find("BoosterIcon")->Get<Image>()->sprite = Core::Instance()->IconSprite(lesson->booster);
  TweenAnchoredY(tutorialItem, -120, 1).Ease(Ease::InOutBack).OnDone(this, [this] {
    Dialogues().SetDialogueTapToNext(true);
    TweenAlpha(tutorialItem->Find("Lightglow"), 1, 0.5f);
  });
}

// Who skips the lesson doesn't get its gift, unless it lies there already.
void FieldBoosters::OnLessonEnded(int) {
  // Once hasTween is set, the gift has been offered and TweenBoosterCor destroys the item at the
  // end of its way.
  if (tutorialItem && !hasTween) tutorialItem->Destroy();
}

// Lets a single call through, so a repeated event can't give the gift twice. OfferGift prepares
// the tap, while TweenBoosterCor waits for TakeGift to set isGiftTaken.
void FieldBoosters::TweenBooster(int dialogue) {
  const Lesson* lesson = FindLesson(dialogue);
  if (hasTween || !lesson || !tutorialItem) return;
  hasTween = true;
  OfferGift(*lesson);
  StartRoutine(TweenBoosterCor(dialogue));
}

// In the middle of the screen, until it is tapped.
void FieldBoosters::OfferGift(const Lesson& lesson) {
  constexpr float seconds = 0.5f;
  AudioManager::PlayEffect("collect_energy");
  SceneObject* backdrop = Windows().ShowBackdrop();
  Core::Instance()->SetUnblockableObject(backdrop);
  tutorialItem->PutLast();
  TweenSize(tutorialItem->Find("BoosterIcon"), {250, 250}, seconds);
  TweenSize(tutorialItem->Find("Lightglow"), {500, 500}, seconds);
  TweenAnchored(tutorialItem, {}, seconds).Ease(Ease::InOutQuart).OnDone(this, [this] {
    TweenAlpha(tutorialItem->FindBelow("Amount"), 1, 0.2f);
  });
  // Taps count from 0.5 + 0.25 = 0.75 seconds on, a quarter of a second after the item has reached
  // the middle. An earlier tap doesn't take the gift.
  After(this, seconds + 0.25f, [this, backdrop = Ref(backdrop), &lesson] {
    auto* button = backdrop->GetOrAdd<Button>();
    button->animated = false;
    button->clicked.Add(this, [this, backdrop, &lesson] { TakeGift(*backdrop, lesson); });
  });
}

Text* FieldBoosters::CounterOf(const Lesson& lesson) {
  // Looked up anew each time, because the panel destroys and remakes its buttons whenever it is
  // enabled, and a kept pointer could outlive its text.
  return FieldAssistant::main->boosterPanel->object->Find(lesson.button)->FindBelow("Counter")->Get<Text>();
}

// It is the player's at once, but counted only when it arrives.
void FieldBoosters::TakeGift(SceneObject& backdrop, const Lesson& lesson) {
  // Only the first tap gets past this; a second one must not add the reward again.
  if (std::exchange(isGiftTaken, true)) return;
  backdrop.Get<Button>()->Destroy();
  Core::Instance()->RemoveUnblockableObject(&backdrop);
  Windows().HideBackdrop();
  // Read before the reward is added, since that may already change the counter. The old text is
  // put back afterwards, and CountUp raises it when the item arrives.
  const std::string countBefore = CounterOf(lesson)->text;
  // The text reads like "1 hammer": one piece of the lesson's booster.
  Utilities::AddRegular(Utilities::ParseRegular("1 " + lesson.booster), false, {},
                        {.freeCollectionType = "dialogue_reward"});
  CounterOf(lesson)->SetText(countBefore);
  TweenAlpha(tutorialItem->Find("Lightglow"), 0, 0.5f);
  TweenAlpha(tutorialItem->FindBelow("Amount"), 0, 0.2f);
}

// Along a bent way to the booster's button.
Routine<> FieldBoosters::TweenBoosterCor(int dialogue) {
  constexpr float duration = 0.5f;
  const Lesson& lesson = *FindLesson(dialogue);
  // The flight begins only with the tap, so the start point below is read where the item then
  // lies.
  co_await Until([this] { return isGiftTaken; });
  const Ref<SceneObject> button = FieldAssistant::main->boosterPanel->object->Find(lesson.button);
  const Vector2 from = tutorialItem->Position(), to = button->Position(), middle = to + lesson.bend;
  TweenSize(tutorialItem->Find("BoosterIcon"), {180, 180}, duration).Ease(Ease::Linear);
  for (float time = 0; time < duration; time += Clock::FrameTime()) {
    const float part = time / duration;
    // A quadratic curve that is drawn towards middle without reaching it. From (0, 0) to (4, -8)
    // with a bend of (-6, 0), middle is (-2, -8), and halfway the item is at (0, -6).
    tutorialItem->SetPosition(Lerp(Lerp(from, middle, part), Lerp(middle, to, part), part));
    co_await NextFrame();
  }
  // The loop ends without a step at part 1, so the item is set exactly on the button here.
  tutorialItem->SetPosition(to);
  co_await NextFrame();

  // The item stays on the button until the number has risen, and is destroyed after that.
  co_await CountUp(CounterOf(lesson));
  tutorialItem->Destroy();
  co_await Seconds(0.25f);
  WrapperClass::LogEvent(lesson.booster + "_highlighted");
  // For the hammer this is "hammer_tweened", sent after the item is gone and the counter is right.
  Dialogues().DialogueEvent(lesson.booster + "_tweened");
}

Tween FieldBoosters::CountUp(Text* counter) {
  const int shown = std::atoi(counter->text.c_str());  // "+" is none
  // Cutting to a whole number keeps the old count for most of the time: from 3 to 4, a value of
  // 3.9 still shows 3.
  return TweenValue(counter, static_cast<float>(shown), static_cast<float>(shown + 1), 0.3f,
                    [counter](float value) { counter->SetText(std::to_string(static_cast<int>(value))); });
}
