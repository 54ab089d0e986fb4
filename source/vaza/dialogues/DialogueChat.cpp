/*
 * Shows a conversation as a growing list of messages, each a copy of the left or right sample row.
 * SetShown opens the view once, Show adds a message for each line, and Leave plays the closing.
 * The messages outlast hiding and stay until Clear removes them.
 */
#include "vaza/dialogues/DialogueChat.h"

#include <cstdio>

#include "engine/Blur.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "shell/language/RightToLeft.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueText.h"

template struct Registered<DialogueChat>;

void DialogueChat::Describe(Fields& f) {
  f("room", room)("ground", ground)("tapToContinue", tapToContinue);
  f("leftMessage", leftMessage)("rightMessage", rightMessage);
}

// Measured before SetShown first narrows the ground to 0, as the full width could not be read from
// it afterwards.
void DialogueChat::OnCreate() { width = ground->Rect()->Size().x; }

void DialogueChat::SetShown(bool shown) {
  // Called again for each line, so without this test every message would restart the opening.
  if (shown == object->IsActive()) return;
  object->SetActive(shown);
  if (!shown) return;
  room->Get<Blur>()->color.a = 0;
  ground->Rect()->sizeDelta.x = 0;
  Open(1, width, 0.8f);
  Tweens::Kill(tapToContinue);
  TweenAlpha(tapToContinue, 0.4f, 1).Loop(true).Id("global");
}

void DialogueChat::Open(float blur, float newWidth, float seconds) {
  // A closing may still run when the view opens again, and two tweens would pull at the same part.
  for (SceneObject* part : {room.Get(), ground.Get()}) Tweens::Kill(part);
  TweenAlpha(room, blur, seconds).Id("global");
  TweenSize(ground, {newWidth, ground->Rect()->Size().y}, seconds).Id("global");
}

void DialogueChat::Show(const DialogueDataRow& line) {
  // A line without a speaker adds no message.
  if (line.Char_1.empty()) return;
  // Case does not matter and a part of the name is enough: Vadiz_Happy also writes at the right.
  const bool isHelper = Utilities::ToLower(line.Char_1).find("vadiz") != std::string::npos;
  SceneObject& message = *CopyRow(isHelper ? *rightMessage : *leftMessage);
  message.PutLast();
  SceneObject* picture = message.FindBelow("Picture");
  picture->Get<Image>()->sprite = DialogueText::PictureOf(line);
  picture->SetLocalScale({line.FlipCharacter ? -1.f : 1.f, 1});
  auto* text = message.FindBelow("Text")->Get<Text>();
  text->SetText(DialogueText::Of(line));
  Utilities::CheckArabicMultiline(text);
  char time[8];
  std::snprintf(time, sizeof time, "%02d:%02d", Clock::LocalNow().Hour() % 24, Clock::LocalNow().Minute() % 60);
  message.FindBelow("Time")->Get<Text>()->SetText(time);
  message.SetActive(true);
}

Routine<> DialogueChat::Leave() {
  // DialogueManager hides the view before it calls this, so it has to be switched on again for the
  // closing to be seen.
  object->SetActive(true);
  Open(0, 0, 0.7f);
  co_await RealSeconds(0.7f);
  object->SetActive(false);
}

void DialogueChat::Clear() {
  for (SceneObject* message : {leftMessage.Get(), rightMessage.Get()}) ClearRows(*message);
}
