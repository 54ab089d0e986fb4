/*
 * Stages a talk on two places, left and right, and remembers who stands on which from line to
 * line. Show() finds the speaker's place, brings that person to the front, dims the other one and
 * fills the speech. Leave() moves people and bars out but keeps the names; Clear() has to forget
 * them before the next talk, or nobody would be moved back in.
 */
#include "vaza/dialogues/DialogueTalk.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "shell/language/RightToLeft.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueText.h"

template struct Registered<DialogueTalk>;

void DialogueTalk::Describe(Fields& f) {
  f("leftPerson", left.person)("rightPerson", right.person)("leftSpeech", left.speech)("rightSpeech", right.speech);
  f("veil", veil)("upperBar", upperBar)("lowerBar", lowerBar)("tapToContinue", tapToContinue);
}

// Taken before anything moves or flips: Enter() and Leave() reckon from this place, and Show()
// from this scale.
void DialogueTalk::OnCreate() {
  for (Side* side : {&left, &right}) {
    side->place = side->person->object->Rect()->anchoredPosition.x;
    side->scale = side->person->object->LocalScale();
  }
}

void DialogueTalk::SetShown(bool shown) {
  // Repeated calls with the same value change nothing, so the bars don't grow anew with further
  // lines of a talk.
  if (shown == object->IsActive()) return;
  object->SetActive(shown);
  if (!shown) return;
  for (SceneObject* bar : {upperBar.Get(), lowerBar.Get()}) {
    bar->SetLocalScale({1, 0});
    TweenScale(bar, 1, 0.8f).Id("global");
  }
  Tweens::Kill(tapToContinue);
  TweenAlpha(tapToContinue, 0.4f, 1).Loop(true).Id("global");
}

// --- Who stands where

// People keep their place. A third one takes that of whoever spoke longer ago.
DialogueTalk::Side& DialogueTalk::SideFor(const std::string& character) {
  if (left.character.empty() || left.character == character) return left;
  if (right.character.empty() || right.character == character) return right;
  // With A on the left and B on the right, C takes the right when A spoke last, and the left when
  // B did.
  return left.character == lastSpeaker ? right : left;
}

void DialogueTalk::Enter(Side& side) {
  side.person->object->Rect()->anchoredPosition.x = side.place - 420;
  TweenAnchoredX(side.person->object, side.place, 0.5f).Id("global");
}

void DialogueTalk::Show(const DialogueDataRow& line) {
  // A line without a speaker uses the left speech, with its name hidden, and leaves the people as
  // they are but for their colours.
  Side& speaker = line.Char_1.empty() ? left : SideFor(line.Char_1);
  Side& listener = &speaker == &left ? right : left;
  if (!line.Char_1.empty()) {
    // Asked before the name is overwritten: who comes to a free place slides in, who replaces
    // somebody just appears there.
    if (speaker.character.empty()) Enter(speaker);
    speaker.character = lastSpeaker = line.Char_1;
    speaker.person->sprite = DialogueText::PictureOf(line);
    speaker.person->SetNativeSize();
    // Reckoned from the stored scale, so that two flipped lines in a row don't cancel each other.
    speaker.person->object->SetLocalScale(speaker.scale * Vector2{line.FlipCharacter ? -1.f : 1.f, 1});
  }
  speaker.person->color = {1, 1, 1, 1};
  listener.person->color = Color::Parse("#787878", {});
  veil->PutFirst();
  // Put first after the veil, so it ends up behind it, while the speaker stays in front of both.
  listener.person->object->PutFirst();
  for (Side* side : {&left, &right}) side->person->object->SetActive(!side->character.empty());

  const std::string text = DialogueText::Of(line);
  speaker.speech->SetActive(!text.empty());
  listener.speech->SetActive(false);
  speaker.speech->Find("Name")->SetActive(!line.Char_1.empty());
  speaker.speech->Find("Name")->GetBelow<Text>()->SetText(DialogueText::NameOf(line));
  auto* shownText = speaker.speech->Find("Text")->Get<Text>();
  shownText->SetText(text);
  Utilities::CheckArabicMultiline(shownText);
}

// --- The end

Routine<> DialogueTalk::Leave() {
  // The last line may have hidden the talk; it has to be active for its way out to be seen.
  object->SetActive(true);
  for (Side* side : {&left, &right}) {
    side->speech->SetActive(false);
    TweenAnchoredX(side->person->object, side->place + (side == &left ? -750.f : 750.f), 0.65f).Id("global");
  }
  for (SceneObject* bar : {upperBar.Get(), lowerBar.Get()}) TweenScale(bar, {1, 0}, 0.7f).Id("global");
  // As long as the bars take; the people are gone after 0.65 seconds.
  co_await RealSeconds(0.7f);
  object->SetActive(false);
}

void DialogueTalk::Clear() {
  for (Side* side : {&left, &right}) side->character.clear();
  lastSpeaker.clear();
}
