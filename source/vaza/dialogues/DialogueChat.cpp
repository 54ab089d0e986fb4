#include "vaza/dialogues/DialogueChat.h"

#include <cstdio>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Image.h"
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
  f("ground", ground)("leftMessage", leftMessage)("rightMessage", rightMessage);
}

void DialogueChat::OnEnable() {
  ground->SetLocalScale({0, 1});
  TweenScale(ground, 1, 0.8f).Id("global");
}

void DialogueChat::Show(const DialogueDataRow& line) {
  if (line.Char_1.empty()) return;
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

void DialogueChat::Clear() {
  for (SceneObject* message : {leftMessage.Get(), rightMessage.Get()}) ClearRows(*message);
}
